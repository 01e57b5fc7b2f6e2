/*
 * Checks the rewards of activities as the server tells them, the texts made from times, and the
 * sign-in reminder. JSON texts serve as messages, and the CHANGED notifications are recorded so
 * that their order can be compared at the end.
 */
#include "engine/data/Json.h"
#include "src/base/NotifyMgr.h"
#include "src/state/service/ActiveMgr.h"
#include "src/state/service/LevelGift.h"
#include "src/state/service/Reminders.h"
#include "tests/state/Played.h"

namespace game {
namespace {

class ActivitiesTest : public Played {
protected:
    void tell(int message, const char* json) { push(message, engine::readJson(json).value()); }
    ActiveMgr& activities = the<ActiveMgr>();
    std::vector<Value> changes;

public:
    // Public because a test body is a derived class, and C++ does not let it form a pointer to a
    // protected member through the name of the base.
    void onChange(const NotifyEvent& event) {
        changes.push_back(event.data["changeActivityTypes"]);
    }
};

TEST_F(ActivitiesTest, AListReplacesAllAndAChangeOnlyItsOwn) {
    the<NotifyMgr>().reg(ActiveMgr::CHANGED,
                         engine::callback<&ActivitiesTest::onChange, ActivitiesTest>(this));
    tell(protocolno::CONTACT_ACTIVE_REWARD_LIST,
         R"({"1": [{"reward_status": {"1": 1, "2": "1", "3": 2, "4": 0}}], "2": {}})");
    tell(protocolno::ACTIVE_REWARD_STATUS_CHANGE,
         R"({"3": [{"reward_status": {"9": 1}}], "2": 5})");
    // An empty list is ignored and pushes no change. Activity 1 has two rewards of status 1, one
    // of them sent as text, and activity 3 adds one: 2 + 1 = 3.
    push(protocolno::CONTACT_ACTIVE_REWARD_LIST, {});
    EXPECT_EQ(activities.getReceiveCount(1), 2);
    EXPECT_EQ(activities.getAllReceiveCount(), 3);

    // Activity 1 is missing here and so is gone; status 2 does not count as ready, which brings
    // the total to 0.
    tell(protocolno::CONTACT_ACTIVE_REWARD_LIST, R"({"3": [{"reward_status": {"9": 2}}]})");
    EXPECT_EQ(activities.getStatus(1), nullptr);
    EXPECT_FALSE(LevelGift::isShowLevelGiftIcon());
    // Claiming an unknown reward adds no entry.
    activities.noteClaimed(77);
    EXPECT_EQ(activities.getStatus(3)->reward_status.size(), 1u);
    EXPECT_EQ(activities.getAllReceiveCount(), 0);
    EXPECT_EQ(changes, (std::vector{Value::list({1, 2}), Value::list({2, 3}), Value::list({3})}));
}

TEST_F(ActivitiesTest, TellsTimesAndTheFirstGift) {
    // 86399 seconds are 23:59:59, and the odd seconds are dropped. A negative rest gives 0.
    EXPECT_EQ(ActiveMgr::getRemainDayHourMin(86399).minutes, 59);
    EXPECT_EQ(ActiveMgr::getRemainDayHourMin(-5).minutes, 0);
    EXPECT_EQ(ActiveMgr::getTimeString(localTime({2016, 3, 5, 9, 7})),
              (std::array<std::string, 2>{"2016年03月05日", "05天09小时07分钟"}));
    EXPECT_EQ(ActiveMgr::firstRechargeRewardId(), 25);
}

TEST_F(ActivitiesTest, TheSignInReminderBelongsToTheRoleThatWasTold) {
    the<Reminders>().clearRemindFlag();
    push(protocolno::SIGN_CAN_SIGN, {}, msgno::FAILED);
    EXPECT_FALSE(the<Reminders>().remindFlag());
    push(protocolno::SIGN_CAN_SIGN, {});
    EXPECT_TRUE(the<Reminders>().remindFlag());
    // Only the id changes and the flag is down, so it is tied to the role.
    ++the<DTRole>().mPlayerID;
    EXPECT_FALSE(the<Reminders>().remindFlag());
}

}  // namespace
}  // namespace game

/*
 * Checks what halos, mounts, hero books and equipment do to a role's attributes and power, and
 * which notices and events their messages bring. The tests drive the managers from outside: push
 * delivers data unasked, while answer replies to the request that a send method has made just
 * before. The fixture listens from its constructor on and collects what it hears in one list,
 * which timesTold searches by event name. A test that checks the size of that list has to clear it
 * first.
 */
#include "src/base/NotifyMgr.h"
#include "src/rules/fight/FightingPower.h"
#include "src/rules/fight/Passives.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/bag/Workshop.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/state/growth/UIHaloMgr.h"
#include "src/state/growth/UIMountMgr.h"
#include "tests/state/Played.h"

namespace game {

namespace {

using Texts = std::vector<std::string>;

class GrowthTest : public Played {
protected:
    // Subscribing in the constructor means that even the first push of a test body is heard.
    GrowthTest() {
        for (const char* event :
             {UIHaloMgr::UPDATED, UIMountMgr::UPDATED, HeroBookMgr::ACTIVATED, HeroBookMgr::TRAINED,
              DTRole::POWER_CHANGED, UIMountMgr::SADDLED}) {
            the<NotifyMgr>().reg(event, engine::callback<&GrowthTest::hear>(this));
        }
    }

    static Value mount(int id, int star) {
        return Value::table({{"mount_id", id}, {"star", star}});
    }

    auto timesTold(const char* event) const {
        return std::ranges::count(events, event, &NotifyEvent::name);
    }

    std::vector<NotifyEvent> events;

private:
    void hear(const NotifyEvent& event) { events.push_back(event); }
};

}  // namespace

TEST_F(GrowthTest, HaloMountsAndBooksRaiseTheOwnAttackButNotTheNextRoles) {
    const auto attack = [] { return getCurrentPlayerStaticAttribute()[Attr::physicalAttack]; };
    const double plain = attack();
    push(protocolno::HALO_UPDATE, Value::table({{"step", 0}, {"lev", 2}, {"cur_halo_id", 11}}));
    const double withHalo = attack();
    push(protocolno::MOUNT_UPDATE_MOUNT, mount(1, 1));
    const double withMount = attack();
    // Book 1 comes with experience 0 and must still raise the attack, so owning a book is enough.
    push(protocolno::TPROMOTE_QUERY_LIST, Value::table({{"1", 0}}));
    EXPECT_GT(withHalo, plain);
    EXPECT_GT(withMount, withHalo);
    EXPECT_GT(attack(), withMount);
    EXPECT_EQ(the<UIHaloMgr>().haloData.cur_halo_id, 11);
    // The pushed mount carries no cur_mount_id: he owns it but does not ride it.
    EXPECT_EQ(timesTold(UIMountMgr::SADDLED), 0);

    logIn("阿青");
    // The attack is worked out anew at each call, so equality with the first value shows that
    // halo, mount and book of the former role have all left the sum.
    EXPECT_EQ(attack(), plain);
}

TEST_F(GrowthTest, TheFigureHearsOfMountsOnlyWhenTheSaddleChanges) {
    const auto all = [](int ridden) {
        return Value::table(
            {{"cur_mount_id", ridden}, {"all_mount", Value::table({{"1", mount(1, 2)}})}});
    };
    push(protocolno::MOUNT_ALL_MOUNT, all(1));
    push(protocolno::MOUNT_ALL_MOUNT, all(1));
    push(protocolno::MOUNT_UPDATE_MOUNT, mount(1, 3));
    EXPECT_EQ(the<UIMountMgr>().mountData.all_mount.at(1).star, 3);
    // Two lists and one single mount make three updates, but only the first list changes the
    // ridden mount, from 0 to 1.
    EXPECT_EQ(timesTold(UIMountMgr::UPDATED), 3);
    EXPECT_EQ(timesTold(UIMountMgr::SADDLED), 1);

    the<UIMountMgr>().sendMountRest(1);
    answer(protocolno::MOUNT_REST_MOUNT, Value::table({{"cur_mount_id", 0}}));
    EXPECT_EQ(tips->notices, Texts{"坐骑已休息"});
    the<UIMountMgr>().sendMountUse(1);
    answer(protocolno::MOUNT_USE_MOUNT, Value::table({{"cur_mount_id", 1}}), msgno::FAILED);
    EXPECT_EQ(the<UIMountMgr>().mountData.cur_mount_id, 0);
    // Resting took the id from 1 to 0, which is the second change. The refused ride carries
    // cur_mount_id 1, yet neither the id nor the count may move.
    EXPECT_EQ(timesTold(UIMountMgr::SADDLED), 2);
}

TEST_F(GrowthTest, TrainingTellsWhatItBrought) {
    the<UIHaloMgr>().sendUpLevel();
    answer(protocolno::HALO_UP, Value::table({{"times", 2}, {"exp", 20}}));
    // The factor 2 is named before the gain; with the factor 1 further down that part is left out.
    EXPECT_EQ(tips->notices, Texts{"2倍暴击，恭喜获得20斗气经验"});
    push(protocolno::HALO_UPDATE, Value::table());
    the<UIHaloMgr>().sendUpLevel();
    answer(protocolno::HALO_UP, Value::table({{"times", 1}, {"exp", 10}}));
    EXPECT_EQ(tips->notices, Texts{"恭喜获得10斗气经验"});
    EXPECT_EQ(the<UIHaloMgr>().haloData.exp, 0) << "that comes with a push";

    // Cleared so that the size checked below counts nothing from the halo.
    events.clear();
    auto& books = the<HeroBookMgr>();
    books.sendActiveTpromote(1);
    answer(protocolno::ACTIVE_TPROMOTE, Value::table({{"tid", 1}}), msgno::TPROMOTE_ACTIVE_SUC);
    for (const auto& [exp, code] : {std::pair<int, int>{10, msgno::TPROMOTE_UP_SUC},
                                    {40, msgno::TPROMOTE_UP_SUC},
                                    {99, msgno::FAILED}}) {
        books.sendTpromoteUp(1);
        answer(protocolno::TPROMOTE_UP, Value::table({{"tid", 1}, {"exp", exp}, {"crit", 2}}),
               code);
    }
    EXPECT_EQ(books.expList, (HeroBookExp{{1, 40}}));
    ASSERT_EQ(events.size(), 3u);
    // Answers carry the total experience and the event carries the gain: 40 after 10 gives addExp
    // 30. The refused 99 brings no event, which leaves one activation and two trainings.
    EXPECT_EQ(events.back().data, Value::table({{"addExp", 30}, {"tid", 1}, {"crit", 2}}));
}

TEST_F(GrowthTest, WhoIsRefusedHearsWhyAndHasGainedNothing) {
    const Texts why = {msgno::get_content(msgno::FAILED)};
    the<UIHaloMgr>().sendUpLevel();
    answer(protocolno::HALO_UP, Value::table({{"times", 2}, {"exp", 20}}), msgno::FAILED);
    EXPECT_EQ(tips->notices, why);
    the<UIHaloMgr>().sendUseHalo(11, true);
    answer(protocolno::HALO_USE_HALO, Value::table({{"show", 1}}), msgno::FAILED);
    EXPECT_EQ(tips->notices, why);
    the<HeroBookMgr>().sendActiveTpromote(1);
    answer(protocolno::ACTIVE_TPROMOTE, Value::table({{"tid", 1}}), msgno::FAILED);
    EXPECT_EQ(tips->notices, why);
    EXPECT_EQ(the<HeroBookMgr>().expList, HeroBookExp());
    // Kept from before the request, because the refusal still carries a payload with next_lev 9
    // that must not get into the data.
    const Value slots = the<DTRole>().equip_up_data;
    the<Workshop>().sendStrengthenEquip(1, [](const Value&) {});
    answer(protocolno::EQUIP_UP_LEV, Value::table({{"idx", 1}, {"next_lev", 9}}), msgno::FAILED);
    EXPECT_EQ(the<DTRole>().equip_up_data, slots);
}

TEST_F(GrowthTest, AChangeOfPowerIsToldOnce) {
    const auto become = [](double attack) {
        updateCurrentFighting({.numbers = {{Attr::physicalAttack, {attack}}}});
    };
    become(600);
    become(725);
    become(725);
    // Attack is the only number given, and 2 × 725 = 1450. The second 725 leaves the power as it
    // was, so three calls bring two events.
    EXPECT_EQ(the<DTRole>().mFight, 1450);
    EXPECT_EQ(timesTold(DTRole::POWER_CHANGED), 2);
}

TEST_F(GrowthTest, APieceGivesItsSkillsWhenItIsStrengthenedEnough) {
    constexpr int boots = 15091005;
    const auto& skills = the<Tables>().TB_equipment.find(boots)->skill_id_list;
    ASSERT_EQ(skills.size(), 2u);
    // One level below the threshold gives nothing and the exact level gives the first skill, while
    // the second still stays out.
    EXPECT_EQ(getPassiveSkill(the<Tables>(), {},
                              {{6, {.itemID = boots, .itemStr = skills[0].level - 1}}}),
              Texts{});
    EXPECT_EQ(
        getPassiveSkill(the<Tables>(), {}, {{6, {.itemID = boots, .itemStr = skills[0].level}}}),
        Texts{skills[0].skill});
}

TEST_F(GrowthTest, AnotherPlayersSheetShowsThePowerThatHeSeesHimself) {
    const Value halo = Value::table({{"step", 0}, {"lev", 5}});
    // Both steps are needed: the push feeds the own client's sum, and the truth is what the other
    // player's sheet is answered from.
    setTruth("halo", halo);
    push(protocolno::HALO_UPDATE, halo);
    const std::int64_t first = playerId;
    const FinalAttributeMap own = getCurrentPlayerStaticAttribute();
    const std::int64_t power = getCurrentFighting();

    logIn("阿青");
    the<DTRole>().sendGetOtherRole(first);
    settle();
    EXPECT_EQ(the<DTRole>().mOtherPlayer->attribute, own);
    EXPECT_EQ(the<DTRole>().mOtherPlayer->fighting, power);
    // The viewer has no such halo, so a sheet filled with his own power by mistake could not pass
    // the check above.
    EXPECT_GT(power, getCurrentFighting());
}

}  // namespace game

/*
 * Keeps the state of the server's activities by type, counts their rewards in the state ISRECEIVE
 * and decides when the level gift pops up. A full list replaces everything held, whereas a status
 * change overwrites only the types it names; both end in CHANGED with those types. A rise in level
 * during a fight is merely remembered, and checkWhetherToOpenLevelGift() catches up on it when it
 * is called outside a fight.
 */
#include "src/state/service/ActiveMgr.h"

#include <algorithm>

#include "engine/file/Storage.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/rules/items/ActivityRewards.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/role/DTRole.h"
#include "src/state/service/LevelGift.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* LevelGiftDayKey = "lastPopLevelGiftDay";

/// Stands for this role on this day.
std::string levelGiftDayMark() {
    // Two digits for the day keep id and day apart: player 4 on the 25th gives "player425" and
    // player 42 on the 5th gives "player4205", where a bare 5 would make them equal.
    return "player" + std::to_string(the<DTRole>().mPlayerID) + twoDigits(localDate().day);
}

// Every scene type above the town's counts as a fight; having no scene does not.
bool isRoleInFight() {
    const auto* scene = follower<RunningScene>();
    return scene != nullptr && scene->getSceneType() > SCENE_TYPE_TOWN;
}

}  // namespace

ActivityStatus ActivityStatus::of(const Value& record) {
    const Value& instance = record[1];
    ActivityStatus status{.reward_status = {},
                          .start_time = instance["start_time"].whole(),
                          .end_time = instance["end_time"].whole(NoEnd),
                          .instance_id = instance["instance_id"].whole()};
    for (const auto& [id, state] : instance["reward_status"].entries()) {
        // A state outside the range from NOTRECEIVE to HASRECEIVE is stored as NOTRECEIVE, so the
        // cast can't produce a value beyond these bounds.
        status.reward_status[whole(id)] =
            static_cast<RewardState>(wholeIn(state, NOTRECEIVE, HASRECEIVE).value_or(NOTRECEIVE));
    }
    return status;
}

// A reward that the server hasn't listed reads as NOTRECEIVE, the same answer that
// getRewardState() gives for an unknown activity.
ActivityStatus::RewardState ActivityStatus::stateOf(int rewardId) const {
    const auto found = reward_status.find(rewardId);
    return found == reward_status.end() ? NOTRECEIVE : found->second;
}

void ActiveMgr::registerMsg() {
    auto& line = the<GnetMgr>();
    line.reg(protocolno::CONTACT_ACTIVE_REWARD_LIST, callback<&ActiveMgr::setActiveData>(this));
    line.reg(protocolno::ACTIVE_REWARD_STATUS_CHANGE,
             callback<&ActiveMgr::setActiveDataWithMonocase>(this));
    // Drops the registrations of an earlier call first; otherwise one rise in level could run
    // onLevelUp() twice.
    the<NotifyMgr>().unregWithObj(this);
    the<NotifyMgr>().reg(DTRole::LEVEL_UP, callback<&ActiveMgr::onLevelUp>(this));
}

void ActiveMgr::destroy() {
    ativeOriginal.clear();
    the<NotifyMgr>().unregWithObj(this);
}

void ActiveMgr::setActiveData(const Value& message) {
    // Checked here as well as in setActiveDataWithMonocase(), because the list would otherwise be
    // cleared before the message is turned down.
    if (!message["p"].isTable()) return;
    ativeOriginal.clear();
    setActiveDataWithMonocase(message);
}

void ActiveMgr::setActiveDataWithMonocase(const Value& message) {
    if (!message["p"].isTable()) return;
    the<NotifyMgr>().push(CHANGED, Value::table({{"changeActivityTypes", take(message["p"])}}));
}

Value ActiveMgr::take(const Value& activities) {
    Value types = Value::list({});
    for (const auto& [type, record] : activities.entries()) {
        // The whole status of a type is replaced, so rewards missing from the new record are gone.
        ativeOriginal[whole(type)] = ActivityStatus::of(record);
        types.append(whole(type));
    }
    return types;
}

const ActivityStatus* ActiveMgr::getStatus(int type) const {
    const auto found = ativeOriginal.find(type);
    return found == ativeOriginal.end() ? nullptr : &found->second;
}

ActivityStatus::RewardState ActiveMgr::getRewardState(int type, int rewardId) const {
    const ActivityStatus* status = getStatus(type);
    return status != nullptr ? status->stateOf(rewardId) : ActivityStatus::NOTRECEIVE;
}

// The caller names no activity, so all of them are searched. A reward that isn't listed is not
// added, and one that was ISRECEIVE drops out of getReceiveCount() from here on.
void ActiveMgr::noteClaimed(int rewardId) {
    for (auto& [type, status] : ativeOriginal) {
        const auto reward = status.reward_status.find(rewardId);
        if (reward != status.reward_status.end()) reward->second = ActivityStatus::HASRECEIVE;
    }
}

int ActiveMgr::getReceiveCount(int type) const {
    const ActivityStatus* status = getStatus(type);
    if (status == nullptr) return 0;
    return static_cast<int>(std::ranges::count_if(status->reward_status, [](const auto& reward) {
        return reward.second == ActivityStatus::ISRECEIVE;
    }));
}

int ActiveMgr::getAllReceiveCount() const {
    int count = 0;
    for (const auto& [type, status] : ativeOriginal) count += getReceiveCount(type);
    return count;
}

int ActiveMgr::firstRechargeRewardId() {
    const auto* row = the<Tables>().TB_activity.find(ACTIVITY_TYPE::FIRST_RECHARGE);
    // 0 stands for a table without a row for the first recharge.
    return row != nullptr ? firstRewardOf(*row) : 0;
}

void ActiveMgr::rechargeFun() {
    the<NotifyMgr>().push(RECHARGE);
}

void ActiveMgr::openLevelGift() {
    // The day is marked and flushed before the event, so a check made while listeners run already
    // finds the gift shown.
    the<Storage>().set(LevelGiftDayKey, levelGiftDayMark());
    the<Storage>().flush();
    the<NotifyMgr>().push(LEVEL_GIFT);
}

void ActiveMgr::onLevelUp() {
    if (!isLevelGiftPopUpOn) return;
    if (isRoleInFight()) {
        isHaveCacheLevelUp = true;
    } else if (LevelGift::getCurLevelGiftLevel() == the<DTRole>().mLevel) {
        openLevelGift();
    }
}

void ActiveMgr::checkWhetherToOpenLevelGift() {
    if (!isLevelGiftPopUpOn || isRoleInFight()) return;
    // Taking the flag also clears it, so a remembered rise is acted on once. The daily reminder
    // below is skipped in that call, even if onLevelUp() opens nothing.
    if (std::exchange(isHaveCacheLevelUp, false)) return onLevelUp();
    if (LevelGift::isCurLevelGiftHaveBought()) return;
    // The stored mark differs for another role or another day, and the gift then opens again; the
    // same role sees this reminder once a day.
    if (the<Storage>().text(LevelGiftDayKey) != levelGiftDayMark()) openLevelGift();
}

Duration ActiveMgr::getRemainDayHourMin(std::int64_t seconds) {
    // A time that has already run out is shown as 0 and not as a negative duration.
    return formatTime(std::max<std::int64_t>(seconds, 0));
}

std::array<std::string, 2> ActiveMgr::getTimeString(Time time) {
    const DateTime date = localDate(time);
    // The second text takes day, hour and minute from the calendar date, not from a time left:
    // 09:30 on the 5th gives "05天09小时30分钟".
    return {sSec2DateTimeCn(time, true), twoDigits(date.day) + "天" + twoDigits(date.hour) +
                                             "小时" + twoDigits(date.min) + "分钟"};
}

}  // namespace game

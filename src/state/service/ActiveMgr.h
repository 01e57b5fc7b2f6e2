#pragma once

#include <array>
#include <map>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/base/TimeHelpers.h"

namespace game {

/// The keys of `TB_activity`.
namespace ACTIVITY_TYPE {
enum : int { LOGIN = 1, RECHARGE, LEVEL, POWER, STRONG, SOCIETY, FIRST_RECHARGE, LEVEL_GIFT };
}

/// How one activity stands for the role.
struct ActivityStatus {
    /// Not earned yet, to be claimed, claimed.
    enum RewardState : int { NOTRECEIVE = 0, ISRECEIVE = 1, HASRECEIVE = 2 };
    static constexpr Time NoEnd = -1;

    /// By the ids of `TB_activityreward`.
    std::map<int, RewardState> reward_status;
    Time start_time = 0;
    Time end_time = NoEnd;
    std::int64_t instance_id = 0;

    static ActivityStatus of(const engine::Value& record);
    /// A reward that is not listed is not earned.
    RewardState stateOf(int rewardId) const;
};

/// Keeps what the server says of the activities, which it tells unasked: all at the login, later
/// those that have changed. The screens send the claims.
class ActiveMgr : public engine::Owner {
public:
    /// Its data is {changeActivityTypes: [type ...]}.
    static constexpr const char* CHANGED = "onActivityDataChange";
    /// The events when the player wants to recharge, and when the level gift shall be seen.
    static constexpr const char* RECHARGE = "onRechargeWanted";
    static constexpr const char* LEVEL_GIFT = "onLevelGiftDue";

    void registerMsg();
    void destroy();

    /// None for an activity that the server has not named.
    const ActivityStatus* getStatus(int type) const;
    /// Not earned, where the server has not named the activity or the reward.
    ActivityStatus::RewardState getRewardState(int type, int rewardId) const;
    /// After a good answer, for the news of it may take a while.
    void noteClaimed(int rewardId);
    /// How many rewards can be claimed.
    int getReceiveCount(int type) const;
    int getAllReceiveCount() const;
    /// The reward that the first recharge brings; 0 when the tables have none.
    static int firstRechargeRewardId();

    /// What every recharge button does.
    static void rechargeFun();
    /// Notes on the device that the role has seen it today.
    static void openLevelGift();
    /// Whether the level gift opens by itself outside fights: when its level is reached, and once a
    /// day until it is bought. The game leaves this off.
    bool isLevelGiftPopUpOn = false;
    /// After each scene is built.
    void checkWhetherToOpenLevelGift();

    /// All 0 once the time is over.
    static Duration getRemainDayHourMin(std::int64_t seconds);
    /// "2016年03月05日" and "05天09小时07分钟".
    static std::array<std::string, 2> getTimeString(Time time);

private:
    void onLevelUp();
    void setActiveData(const engine::Value& message);
    void setActiveDataWithMonocase(const engine::Value& message);
    /// Gives the list of their types.
    engine::Value take(const engine::Value& activities);

    std::map<int, ActivityStatus> ativeOriginal;
    /// A level was reached in a fight, and its gift waits for the town.
    bool isHaveCacheLevelUp = false;
};

}  // namespace game

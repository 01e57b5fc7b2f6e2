#pragma once

#include <string>
#include <vector>

#include "engine/widget/Button.h"
#include "src/net/Requests.h"
#include "src/rules/quests/QuestRules.h"
#include "src/state/service/ActiveMgr.h"

namespace game {

/// Makes a button claim a reward of an activity. Success greys it and changes nothing else: what
/// the client knows of the activities waits for the server's push.
class ClaimButton : public engine::Owner {
public:
    /// Lives as long as `button`. Without a title the button's words are left alone.
    explicit ClaimButton(engine::Button& button, std::string title = "领取");
    ClaimButton(const ClaimButton&) = delete;

    /// What a tap claims from now on, and what flies into the hero then.
    void offer(int rewardId, std::vector<RewardPair> flying = {});
    void setBtnState(ActivityStatus::RewardState state);

private:
    void claim();

    engine::Button& mButton;
    const std::string mTitle;
    int mRewardId = 0;
    std::vector<RewardPair> itemNewsPool;
    Requests mRequests;
};

}  // namespace game

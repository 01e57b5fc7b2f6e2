/*
 * Turns taps on a button into requests for the reward that was last offered. Callers use offer to
 * say what is claimed and setBtnState to say whether it can be; a successful answer is noted in
 * ActiveMgr and shown on the button.
 */
#include "src/ui/activities/rows/ClaimButton.h"

#include "src/base/NodeHelpers.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/hud/town/UITaskAni.h"

namespace game {

using namespace engine;

ClaimButton::ClaimButton(Button& button, std::string title)
    : mButton(button), mTitle(std::move(title)) {
    addCallBackToGUIButton(&mButton, callback<&ClaimButton::claim>(this));
}

void ClaimButton::offer(int rewardId, std::vector<RewardPair> flying) {
    mRewardId = rewardId;
    itemNewsPool = std::move(flying);
}

void ClaimButton::setBtnState(ActivityStatus::RewardState state) {
    // The qualifier is needed, as the member of the same name hides the free function.
    if (mTitle.empty()) return game::setBtnState(&mButton, state == ActivityStatus::ISRECEIVE);
    showClaim(mButton, claimOf(state), mTitle);
}

void ClaimButton::claim() {
    // The id and the pictures are copied at the tap, because offer may replace both before the
    // answer comes.
    mRequests.send(protocolno::ACTIVE_GET_REWARD,
                   Value::table({{"instance_id", 0}, {"activity_id", mRewardId}}),
                   [this, claimed = mRewardId, flying = itemNewsPool](const Value& answer) {
                       if (!isCallbackSuccess(answer)) return;
                       the<ActiveMgr>().noteClaimed(claimed);
                       // A button that has since been offered another reward keeps that one's
                       // state.
                       if (claimed == mRewardId) setBtnState(ActivityStatus::HASRECEIVE);
                       showRedNotice("领取成功");
                       UITaskAni::playEffectObtainTaskItem(flying);
                   });
}

}  // namespace game

#include "src/ui/copies/SweepResults.h"

#include <utility>

#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/ui/common/Notices.h"
#include "src/ui/copies/UISwap.h"
#include "src/ui/copies/UITollgate.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

void SweepResults::registerMsg() {
    mAwaited.clear();
    mRequests.clear();
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_MOPUP_RESULT,
                       callback<&SweepResults::swapCallBack>(this));
}

bool SweepResults::sweep(int copyId, int runs, Requests::Answer answered) {
    const auto onAnswer = [this, answered = std::move(answered)](const Value& answer) {
        // One that was not answered may have been done all the same.
        const bool isRefused = !isCallbackSuccess(answer) && !isUnanswered(answer);
        if (isRefused && !mAwaited.empty()) mAwaited.pop_back();
        answered(answer);
    };
    const bool isSent =
        mRequests.send(protocolno::COMMON_SCENE_MOPUP,
                       Value::table({{"chapter_id", copyId}, {"num", runs}}), onAnswer);
    if (isSent) mAwaited.emplace_back();
    return isSent;
}

void SweepResults::swapCallBack(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    UIMgr& screens = the<UIMgr>();
    const Value& runs = message["p"];
    if (runs.size() == 0) {
        if (auto* copies = screens.get<UITollgate>()) copies->endSweep();
        return;
    }
    // Each is told of once.
    if (mAwaited.empty()) return;
    const bool isStillHere = mAwaited.front().isStill();
    mAwaited.pop_front();
    if (auto* shown = screens.get<UISwap>()) {
        shown->showAfterwards(runs);
    } else if (isStillHere) {
        screens.open<UISwap>(runs);
    } else {
        showNotice("扫荡完了，所得已收下", LongTip);
    }
}

}  // namespace game

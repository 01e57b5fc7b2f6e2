/*
 * Receives the result of a sweep and picks the way to show it from its runs, the present scene and
 * the open screens. Failed results go no further.
 */
#include "src/ui/copies/SweepResults.h"

#include "src/base/Tips.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/ui/common/Notices.h"
#include "src/ui/copies/UISwap.h"
#include "src/ui/copies/UITollgate.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

void SweepResults::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_MOPUP_RESULT,
                       callback<&SweepResults::swapCallBack>(this));
}

void SweepResults::swapCallBack(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    UIMgr& screens = the<UIMgr>();
    const Value& runs = message["p"];
    // Without runs there is nothing to list; the copies screen, if open, only ends its sweep.
    if (runs.size() == 0) {
        if (auto* copies = screens.get<UITollgate>()) copies->endSweep();
    } else if (!isSceneOfType(SCENE_TYPE_TOWN)) {
        showNotice("扫荡完了，所得已收下", LongTip);
    } else if (auto* shown = screens.get<UISwap>()) {
        // An open results screen takes the new runs, so no second one is opened.
        shown->showAfterwards(runs);
    } else {
        screens.open<UISwap>(runs);
    }
}

}  // namespace game

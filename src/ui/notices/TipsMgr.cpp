/*
 * Passes notices on to the stacks in the running scene's UITips layer, which UIMgr makes through
 * the maker set in init. The layer is looked up for each notice, so nothing here outlives a change
 * of scene.
 */
#include "src/ui/notices/TipsMgr.h"

#include "engine/base/Services.h"
#include "src/ui/notices/UITips.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

void TipsMgr::init() {
    the<UIMgr>().setTipsMaker([](int type) { return make<UITips>(type); });
    Services::lend<Tips>(*this);
}

UITips* TipsMgr::getTipsLayer() const {
    const GameScene* scene = the<SceneMgr>().getScene();
    return scene ? dynamic_cast<UITips*>(scene->tipsLayer.get()) : nullptr;
}

void TipsMgr::showRoleTips(const std::vector<TipLine>& notice, double seconds) {
    UITips* layer = getTipsLayer();
    if (layer == nullptr || layer->roleTips == nullptr) return;
    // Places the stack for the screens open now, before the line appears, without waiting for the
    // layer's next update.
    layer->place();
    layer->roleTips->setRoleTips(notice, seconds);
}

void TipsMgr::showObtainItemTips(const std::vector<TipLine>& notice, double seconds) {
    const UITips* layer = getTipsLayer();
    if (layer == nullptr || layer->obtainItemTips == nullptr) return;
    // Repeated for each notice because a new scene brings a new stack.
    layer->obtainItemTips->setObtainItemMode();
    layer->obtainItemTips->setRoleTips(notice, seconds);
}

void TipsMgr::showPressTip(const std::string& reason) {
    if (UITips* layer = getTipsLayer()) layer->showPressTip(reason);
}

}  // namespace game

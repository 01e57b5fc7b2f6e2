/*
 * Puts the arena's countdown, the rival's bar and the result on the screen. The first two go
 * through the HUD and do nothing while their part of it is absent; the result hangs on the scene
 * itself and needs one to be there.
 */
#include "src/ui/arena/ArenaDisplay.h"

#include "engine/draw/TextureCache.h"
#include "src/ui/arena/ArenaSettlement.h"
#include "src/ui/hud/UIMain.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/fight/UIFightPremise.h"
#include "src/ui/hud/fight/UIHpMpBar.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

void ArenaDisplay::startCountdown(std::optional<int> seconds) {
    if (auto* premise = the<UIMainMgr>().getFightDesc()) premise->updateFightPremiseData(seconds);
}

void ArenaDisplay::addRivalHpMpBar(const std::string& entityId) {
    if (UIMain* hud = the<UIMainMgr>().getUIMain()) hud->add(make<UIHpMpBar>(entityId))->flipX();
}

void ArenaDisplay::createSettlementUI(const ArenaResult& result) {
    // Has to outlive the making of the settlement below.
    const TextureFormatScope fullColour;
    the<SceneMgr>().getScene()->addChild(make<ArenaSettlement>(result), UIMgr::HudZ + 1);
}

}  // namespace game

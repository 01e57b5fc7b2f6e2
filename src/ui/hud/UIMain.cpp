/*
 * Builds the pieces of the display for one scene and puts them in place. The controller and the
 * marquee strip come first, then either the town set or the fight set, each of which also places
 * the buff icons at its own spot. Pointers to pieces of the other set stay null, which callers
 * have to check. Once the scene has entered, SceneMgr is told through addUICallback.
 */
#include "src/ui/hud/UIMain.h"

#include "src/state/role/DTRole.h"
#include "src/ui/hud/UIBuffIcon.h"
#include "src/ui/hud/UIMarqueeMsgShow.h"
#include "src/ui/hud/barrage/UIBarrage.h"
#include "src/ui/hud/controls/UIController.h"
#include "src/ui/hud/fight/UIBossHpBar.h"
#include "src/ui/hud/fight/UICombo.h"
#include "src/ui/hud/fight/UIFightPremise.h"
#include "src/ui/hud/fight/UIHpMpBar.h"
#include "src/ui/hud/fight/UIHurtRank.h"
#include "src/ui/hud/menu/UIMainMenu.h"
#include "src/ui/hud/town/UIChatShow.h"
#include "src/ui/hud/town/UIExpBar.h"
#include "src/ui/hud/town/UIHelperSprite.h"
#include "src/ui/hud/town/UIMajorIcon.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

UIMain::UIMain(SceneType type) : HudPanel("res/ui/UIMain/UIMain.json"), sceneType(type) {
    constexpr int AboveAllPieces = 10;
    // The other pieces take order 1 or the default, so 10 keeps the controller on top although it
    // is added first.
    controller = add(make<UIController>(sceneType), AboveAllPieces);
    controller->setPosition(widget("pointController")->position());
    // The strip is told it is in a fight for every type but the town, the same test that picks the
    // pieces below.
    marqueeMsgShow = add(make<UIMarqueeMsgShow>(sceneType != SCENE_TYPE_TOWN));
    if (sceneType == SCENE_TYPE_TOWN) {
        addTownPieces();
    } else {
        addFightPieces();
    }
}

void UIMain::onEnterFinished() {
    the<SceneMgr>().addUICallback();
}

void UIMain::addFightPieces() {
    bossHpBar = add(make<UIBossHpBar>());
    fightPremise = add(make<UIFightPremise>());
    combo = add(make<UICombo>());
    // The bar is tied to the entity id of the player's own role, worked out once, here.
    curPlayerHpMpBar =
        add(make<UIHpMpBar>(entityIdOf(ENTITYTYPE::PLAYER, the<DTRole>().mPlayerID)));
    addBuffIcon({138, 615});
    hurtRank = add(make<UIHurtRank>(sceneType));
    barrge = add(make<UIBarrage>());
}

void UIMain::addTownPieces() {
    chatShow = add(make<UIChatShow>());
    // The menu takes the chat piece by reference, so chatShow must be made first.
    mainMenu = add(make<UIMainMenu>(*chatShow));
    mainMenu->setPosition(widget("pointMainMenu")->position());
    majorIcon = add(make<UIMajorIcon>(), 1);
    majorIcon->setPosition(widget("pointMajorIcon")->position());
    the<DTRole>().reSetHitCombo();
    expBar = add(make<UIExpBar>());
    addBuffIcon({148, 623});
    helperSprite = add(make<UIHelperSprite>());
    helperSprite->setPosition(widget("pointHelperSprite")->position());
}

void UIMain::addBuffIcon(Point place) {
    buffIcon = add(make<UIBuffIcon>(), 1);
    buffIcon->setPosition(place);
}

}  // namespace game

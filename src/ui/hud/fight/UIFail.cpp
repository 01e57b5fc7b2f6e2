/*
 * Shows the defeat panel: a hold on the minds, a black fade, a centred figure if one can be made,
 * and a button that closes the panel and asks for the scene change.
 */
#include "src/ui/hud/fight/UIFail.h"

#include "engine/draw/ColorBox.h"
#include "engine/scene/Director.h"
#include "src/base/global.h"
#include "src/world/resources/Figures.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

void UIFail::onEnter() {
    UIBase::onEnter();
    // Kept in a member so that the hold outlasts this call and stays with the panel.
    mQuiet = the<AiMgr>().hold();
    const Size screen = Director::DesignSize;
    constexpr double DarkeningSeconds = 1.5;
    add(make<ColorBox>(colors::Black, 0, screen))->runAction(act::fadeIn(DarkeningSeconds));
    if (const auto figure = createArmature("26000020")) {
        figure->setPosition({screen.width / 2, screen.height / 2});
        add(figure)->play("action");
    }
    const auto back = make<Button>("res/pieces/plain_N.png");
    back->setName("btnBack");
    back->setTitle("回城");
    back->setTitleSize(30);
    back->setPosition({screen.width / 2, screen.height / 5});
    back->setTouchEnabled(true);
    addCallBackToGUIButton(back.get(), callback<&UIFail::onBackBtn>(this));
    addChild(back);
}

void UIFail::onBackBtn() {
    close();
    // A hero already in town has nowhere to go, so closing is enough there.
    if (the<SceneMgr>().getScene()->sceneType != SCENE_TYPE_TOWN)
        send(protocolno::COMMON_SCENE_CHANGE);
}

}  // namespace game

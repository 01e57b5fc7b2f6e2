/*
 * Fills the result panel of an arena fight from an `ArenaResult` and sets it in motion. The
 * constructor puts in pictures, numbers and the button first and starts the slide after that; a
 * win also queues a call to `ring` for the moment at which the stamp appears.
 */
#include "src/ui/arena/ArenaSettlement.h"

#include "engine/scene/Director.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/world/arena/PVPMgr.h"

namespace game {

using namespace engine;

namespace {

// Seconds until the stamp appears. The stamp and `ring` both wait for it, so they stay together
// when it is changed.
constexpr double BeforeStamp = 0.8;

}  // namespace

ArenaSettlement::ArenaSettlement(const ArenaResult& result)
    : HudPanel("res/ui/UIPVPFight_fight_end.json") {
    const int profession = the<DTRole>().profession;
    setPicture(root, "role_icon", DTRole::getProfessionPortrait(profession))->setScaleX(-1);
    if (!result.win) {
        setPicture(root, "victory_or_fail_icon", "res/ui/UIPVPFight/label_fail.png");
        setPicture(root, "role_icon",
                   "res/ui/roleIcon/pvp_icon_fail_" + std::to_string(profession) + ".png");
    }
    setText(root, "get_skill_point_label", result.arena_point);
    setText(root, "get_ext_label", result.exp);
    addCallBackToGUIButton(widget("confirm_btn"),
                           [](Widget&) { the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE); });
    slideIn();
    if (result.win) runAction(act::sequence(act::wait(BeforeStamp), act::call(ring)));
}

void ArenaSettlement::slideIn() {
    constexpr float Width = Director::DesignSize.width;
    Widget* const banner = widget("baseBg");
    const Point home = banner->position();
    banner->setX(home.x - Width);
    // The jolt is the stamp's.
    banner->runAction(act::sequence(act::moveTo(0.4, home), act::wait(0.5),
                                    act::moveBy(0.05, {0, -20}),
                                    act::easeElasticOut(act::moveTo(0.2, home))));

    Widget* const gains = widget("Panel_get");
    // The target is read from the panel's place before the next line moves it off to the right.
    // The other way round, it would slide to where it starts.
    gains->runAction(act::moveTo(0.4, gains->position()));
    gains->setX(Width);

    Widget* const stamp = widget("victory_or_fail_icon");
    stamp->setVisible(false);
    stamp->setScale(2);
    // It shrinks from double size between 0.8 and 1.0 seconds. The banner arrives at 0.4, rests
    // for 0.5 and so drops at 0.9, while the stamp is landing.
    stamp->runAction(act::sequence(act::wait(BeforeStamp), act::show(),
                                   act::easeBounceOut(act::scaleTo(0.2, 1))));
}

}  // namespace game

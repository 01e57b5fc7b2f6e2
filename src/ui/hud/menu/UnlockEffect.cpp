/*
 * Runs the celebration of one key as a chain of timed actions. The constructor starts awaitTurn,
 * which asks every 0.2 seconds whether a UITaskAni is playing and goes on to play when none is.
 * play darkens the scene, shows the picture and sends it to the target, then removes the effect
 * and calls mEnded.
 */
#include "src/ui/hud/menu/UnlockEffect.h"

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/Picture.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/stack/Dusk.h"

namespace game {

using namespace engine;

namespace {

constexpr int Dark = 150;
constexpr Point Middle{Director::DesignSize.width / 2, Director::DesignSize.height / 2};

}  // namespace

UnlockEffect::UnlockEffect(std::string picture, Node* target, bool isNext,
                           std::function<void()> ended)
    : UIScreenLock({0, 0, 0}, isNext ? Dark : 0),
      mPicture(std::move(picture)),
      mTarget(target),
      mEnded(std::move(ended)) {
    awaitTurn(true);
}

void UnlockEffect::awaitTurn(bool isAlone) {
    // By then it is seen what else the same deed has brought.
    constexpr double Beat = 0.2;
    runAction(act::sequence(act::wait(Beat), act::call([this, isAlone] {
                                // Having waited once, the effect passes false from then on and so
                                // gets the shorter times.
                                if (UITaskAni::isAnyPlaying()) return awaitTurn(false);
                                play(isAlone);
                            })));
}

void UnlockEffect::play(bool isAlone) {
    constexpr float Large = 1.5f;
    constexpr double FadeIn = 0.3;
    constexpr double Flight = 0.6;
    // After others have come first nobody is held up for long.
    const double shown = isAlone ? 1.5 : 0.6;
    // From the picture's first showing to the end this makes 0.3 + 1.5 + 0.6 + 1 = 3.4 seconds
    // alone, and 1.6 after others.
    const double arrived = isAlone ? 1 : 0.1;

    Dusk::endAll(*parent());
    setOpacity(Dark);
    ring();
    Flourish{.figure = "13070005", .place = Middle - Point{10, 0}, .z = 1}.playOn(*this);
    const auto fly = [target = mTarget](Node& icon) {
        // The target is held weakly and may have gone; the picture then stays in the middle for
        // the same time.
        if (!target) return;
        const Point place = target->parent()->toWorld(target->position());
        icon.runAction(act::together(act::moveTo(Flight, place), act::scaleTo(Flight, 1)));
    };
    // Holds its own copy of the callback, so no member is read after the effect has been removed.
    const auto finish = [this, ended = mEnded] {
        removeFromParent();
        ended();
    };
    Node* icon = add(createImage(mPicture), 2);
    icon->setPosition(Middle);
    icon->setScale(Large);
    icon->setOpacity(0);
    icon->runAction(act::sequence(act::fadeIn(FadeIn), act::wait(shown), act::callWithNode(fly),
                                  act::wait(Flight + arrived), act::call(finish)));
}

}  // namespace game

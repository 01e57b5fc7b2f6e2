#include "src/ui/hud/menu/UnlockEffect.h"

#include <algorithm>

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/Picture.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/common/motion/Flourish.h"

namespace game {

using namespace engine;

namespace {

constexpr Point Middle{Director::DesignSize.width / 2, Director::DesignSize.height / 2};

}  // namespace

UnlockEffect::UnlockEffect(std::string picture, Node* target, std::function<void()> ended)
    : UIScreenLock({0, 0, 0}, 150),
      mPicture(std::move(picture)),
      mTarget(target),
      mEnded(std::move(ended)) {
    // By then it is seen what else the same deed has brought.
    constexpr double Beat = 0.2;
    runAction(act::sequence(act::wait(Beat), act::call([this] {
                                const bool isAlone = std::ranges::none_of(
                                    parent()->children(), [](const auto& other) {
                                        return other->zOrder() == ZOrder + 1;
                                    });
                                play(isAlone ? 0 : SecondsOfOthers);
                            })));
}

void UnlockEffect::play(double delay) {
    constexpr float Large = 1.5f;
    constexpr double FadeIn = 0.3;
    constexpr double Flight = 0.6;
    // Nobody is held up longer because others come first.
    const double shown = 1.5 - delay / 2;
    const double arrived = 1 - delay / 2;

    const auto burst = [this] {
        Flourish{.figure = "13070005", .place = Middle - Point{10, 0}, .z = 1}.playOn(*this);
    };
    const auto fly = [target = mTarget](Node& icon) {
        if (!target) return;
        const Point place = target->parent()->toWorld(target->position());
        icon.runAction(act::together(act::moveTo(Flight, place), act::scaleTo(Flight, 1)));
    };
    const auto finish = [this, ended = mEnded] {
        removeFromParent();
        ended();
    };
    Node* icon = add(createImage(mPicture), 2);
    icon->setPosition(Middle);
    icon->setScale(Large);
    icon->setOpacity(0);
    icon->runAction(act::sequence(act::wait(delay), act::call(burst), act::fadeIn(FadeIn),
                                  act::wait(shown), act::callWithNode(fly),
                                  act::wait(Flight + arrived), act::call(finish)));
}

}  // namespace game

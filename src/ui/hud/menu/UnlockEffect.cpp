#include "src/ui/hud/menu/UnlockEffect.h"

#include <algorithm>

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/Picture.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/common/motion/Flourish.h"

namespace game {

using namespace engine;

UnlockEffect::UnlockEffect(std::string picture, Node* target, std::function<void()> ended)
    : mPicture(std::move(picture)), mTarget(target), mEnded(std::move(ended)) {}

void UnlockEffect::waitForTurn(double waited) {
    constexpr double LookAgain = 0.1;
    constexpr double Longest = 5;
    const bool isFree = std::ranges::none_of(
        parent()->children(), [](const auto& other) { return other->zOrder() == ZOrder - 1; });
    if (isFree || waited >= Longest) return play();
    runAction(act::sequence(act::wait(LookAgain),
                            act::call([this, waited] { waitForTurn(waited + LookAgain); })));
}

void UnlockEffect::play() {
    constexpr int Darkness = 150;
    constexpr Point Middle{Director::DesignSize.width / 2, Director::DesignSize.height / 2};
    constexpr float Large = 1.5f;
    constexpr double FadeIn = 0.5;
    constexpr double Shown = 1.5;
    constexpr double Flight = 0.6;
    constexpr double Arrived = 1;
    setOpacity(Darkness);
    Flourish{.figure = "13070005", .place = Middle - Point{10, 0}, .z = 1}.playOn(*this);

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
    icon->runAction(act::sequence(act::fadeIn(FadeIn), act::wait(Shown), act::callWithNode(fly),
                                  act::wait(Flight + Arrived), act::call(finish)));
}

}  // namespace game

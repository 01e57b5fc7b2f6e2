#include "src/ui/hud/menu/UnlockEffect.h"

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/Picture.h"
#include "src/base/NodeHelpers.h"
#include "src/ui/common/motion/Flourish.h"

namespace game {

using namespace engine;

UnlockEffect::UnlockEffect(const std::string& picture, Node* target, std::function<void()> ended)
    : UIScreenLock({0, 0, 0}, 150) {
    constexpr Point Middle{Director::DesignSize.width / 2, Director::DesignSize.height / 2};
    constexpr float Large = 1.5f;
    constexpr double FadeIn = 0.5;
    constexpr double Shown = 1.5;
    constexpr double Flight = 0.6;
    constexpr double Arrived = 1;
    Flourish{.figure = "13070005", .place = Middle - Point{10, 0}, .z = 1}.playOn(*this);

    const auto fly = [target = Weak<Node>(target)](Node& icon) {
        if (!target) return;
        const Point place = target->parent()->toWorld(target->position());
        icon.runAction(act::together(act::moveTo(Flight, place), act::scaleTo(Flight, 1)));
    };
    const auto finish = [this, ended = std::move(ended)] {
        removeFromParent();
        ended();
    };
    Node* icon = add(createImage(picture), 2);
    icon->setPosition(Middle);
    icon->setScale(Large);
    icon->setOpacity(0);
    icon->runAction(act::sequence(act::fadeIn(FadeIn), act::wait(Shown), act::callWithNode(fly),
                                  act::wait(Flight + Arrived), act::call(finish)));
}

}  // namespace game

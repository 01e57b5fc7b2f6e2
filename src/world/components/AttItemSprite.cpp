/*
 * Stacks armatures in one node that stays hidden until the first of them reports the start of its
 * movement, and hides again when that movement completes. PlayerAction starts them together, and
 * onMovement turns the first one's events into visibility and the callback.
 */
#include "src/world/components/AttItemSprite.h"

#include "src/world/entity/Element.h"
#include "src/world/resources/Figures.h"

namespace game {

using engine::MovementEvent;

AttItemSprite::AttItemSprite(const Element& role, const std::vector<std::string>& armatureIds,
                             Kind kind, std::function<void()> showEffectOver)
    : mKind(kind), mShowEffectOver(std::move(showEffectOver)) {
    Node::setVisible(false);
    for (const std::string& armatureId : armatureIds) {
        const auto armature = createArmature(armatureId);
        if (!armature) continue;
        armature->setScaleX(role.facingSign());
        mArmatures.push_back(add(armature));
    }
    // Counts what could be created: two ids of which one fails leave one armature, and then no
    // handler is set.
    if (mArmatures.size() < 2) return;
    mArmatures.front()->setMovementHandler(
        [this](auto&, MovementEvent event, const auto&) { onMovement(event); });
}

void AttItemSprite::PlayerAction() {
    for (engine::Armature* armature : mArmatures) armature->play(0);
}

void AttItemSprite::onMovement(MovementEvent event) {
    setVisible(event != MovementEvent::Complete);
    if (event != MovementEvent::Start && mKind == ITEMSPRITE_SKILL && mShowEffectOver) {
        mShowEffectOver();
    }
}

}  // namespace game

/*
 * Shows an armature as a child node; its completion event calls the stored callback and then takes
 * the node away.
 */
#include "src/ui/common/UIEffect.h"

#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

std::shared_ptr<UIEffect> UIEffect::create(const std::string& armatureId) {
    auto figure = createArmature(armatureId);
    return figure ? make<UIEffect>(std::move(figure)) : nullptr;
}

UIEffect::UIEffect(std::shared_ptr<Armature> figure) : armature(add(std::move(figure))) {
    armature->setMovementHandler([this](Armature&, MovementEvent event, const std::string&) {
        if (event != MovementEvent::Complete) return;
        // Runs a copy, so that a `done` which calls `playerAction`, and so replaces `mDone`, does
        // not destroy the function being run.
        if (const auto done = mDone) done();
        stopAndRemoveSelf();
    });
}

void UIEffect::playerAction(std::function<void()> done, const std::string& movement) {
    mDone = std::move(done);
    armature->play(movement);
}

void UIEffect::stopAndRemoveSelf() {
    armature->stopAllActions();
    removeSelf();
}

void UIEffect::removeSelf() {
    removeNextStep();
}

}  // namespace game

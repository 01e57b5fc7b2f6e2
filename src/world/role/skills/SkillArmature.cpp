/*
 * Shows a separate armature in place of the actor's body while it plays a movement. A new figure
 * takes the old one's place, gets its handlers, starts to play, and then the body is hidden. Its
 * frame events go to the actor and its completed movements to stateEventInstance.
 */
#include "src/world/role/skills/SkillArmature.h"

#include "src/world/resources/Figures.h"
#include "src/world/role/Actor.h"

using engine::Armature;
using engine::MovementEvent;

namespace game {

bool SkillArmature::createArmature(const std::string& armatureId, const std::string& movement) {
    destroyArmature();
    const auto figure = game::createArmature(armatureId);
    if (!figure || !figure->hasMovement(movement)) {
        showBody(true);
        return false;
    }
    const engine::Node& body = mActor.display();
    figure->setColor(mActor.armatureColor);
    figure->setScaleX(body.scaleX());
    figure->setScaleY(body.scaleY());
    mArmatureRes = armatureId;
    mActor.skillArmature = mActor.add(figure);
    // The handlers must be there before play, or the Start event that fills mAction could be
    // missed.
    initAnimationEvent();
    figure->play(movement);
    showBody(false);
    return true;
}

void SkillArmature::initAnimationEvent() {
    mActor.skillArmature->setMovementHandler(
        [this](Armature&, MovementEvent event, const std::string& movement) {
            if (event == MovementEvent::Start) mAction = movement;
            if (event == MovementEvent::Complete) mActor.stateEventInstance.movementComplete(false);
        });
    mActor.skillArmature->setFrameHandler(
        [this](Armature&, const engine::FrameEvent& event) { mActor.doFrameEvent(event); });
}

// Leaves the body's visibility alone: whoever destroys the figure without making another must call
// showOriginArmature.
void SkillArmature::destroyArmature() {
    mArmatureRes.clear();
    mAction.clear();
    Armature* figure = mActor.skillArmature.get();
    if (figure == nullptr) return;
    mActor.skillArmature.reset();
    figure->removeFromParent();
}

void SkillArmature::showBody(bool isShown) {
    mActor.display().setVisible(isShown);
    if (mActor.skillArmature) mActor.skillArmature->setVisible(!isShown);
}

}  // namespace game

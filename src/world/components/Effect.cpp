/*
 * Plays a component's movement while PathwayAction carries it along its way, then takes it off the
 * stage. A movement that completes removes it at once, even on the way; a looping one has to wait
 * for moveEnd as well.
 */
#include "src/world/components/Effect.h"

#include "src/world/components/PathwayAction.h"

namespace game {

std::shared_ptr<Effect> Effect::create(Stage& stage, const SkillComponentRecord& record) {
    auto effect = engine::make<Effect>(stage, record);
    SkillComponent::init(*effect, record);
    return effect;
}

Effect::Effect(Stage& stage, SkillComponentRecord record)
    : Element(stage, ENTITYTYPE::EFFECT, getLocalEntityId()), mRecord(std::move(record)) {}

void Effect::onEnter() {
    Element::onEnter();
    SkillComponent::onEnter(*this, mRecord);
    PathwayAction(mRecord).start(*this, [this] { moveEnd(); });
}

void Effect::animationCompleteEvent(const std::string&) {
    stage().removeEntity(entityId);
}

void Effect::animationLoopCompleteEvent(const std::string&) {
    mIsLoopComplete = true;
    checkRemove();
}

void Effect::moveEnd() {
    mIsMoveComplete = true;
    checkRemove();
}

// Called after either end, since their order is open: with loops of 1 second and a way of 2.5, the
// way's end removes it.
void Effect::checkRemove() {
    if (mIsLoopComplete && mIsMoveComplete) stage().removeEntity(entityId);
}

}  // namespace game

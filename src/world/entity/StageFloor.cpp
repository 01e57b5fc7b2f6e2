/*
 * Keeps the list of who is on a stage and moves it step by step. An element is listed, enters as a
 * child node, and from then on is updated until it is removed. Removal has two halves: it vanishes
 * from all lookups at once, but its node and its ownership last until the next updateEntities, so
 * pointers taken earlier in a step still hold. The id map, the two ordered lists and the player
 * pointer describe the same members and have to change together.
 */
#include "src/world/entity/StageFloor.h"

#include <utility>

#include "engine/base/Errors.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FlyBloodSprite.h"

namespace game {

StageFloor::StageFloor() = default;
StageFloor::~StageFloor() = default;

Entity* StageFloor::getEntity(const std::string& entityId) const {
    const auto found = mMembers.find(entityId);
    return found == mMembers.end() ? nullptr : found->second.entity;
}

void StageFloor::addEntity(std::shared_ptr<Element> element) {
    if (!element) return;
    // Listed before it enters, so that one who enters dead can remove himself.
    const bool isListed = element->entityType != ENTITYTYPE::NONE;
    if (isListed) list(element);
    addChild(element, element->zOrder());
    element->onAfterEnter();
    if (isListed) wasAdded(*element);
}

void StageFloor::list(const std::shared_ptr<Element>& element) {
    // An id is held by one element only. Overwriting the map entry without this would leave the
    // old one's pointers in the ordered lists.
    removeEntity(element->entityId);
    auto* entity = dynamic_cast<Entity*>(element.get());
    // The cast is null for an element that is no Entity. It is updated like the rest, but
    // getEntity answers null for its id.
    mMembers[element->entityId] = {element, entity};
    mElements.push_back(element.get());
    element->mIsOnStage = true;
    if (entity == nullptr) return;
    mEntities.push_back(entity);
    if (entity->isCurrent) mPlayer = entity;
}

void StageFloor::removeEntity(const std::string& entityId) {
    const auto found = mMembers.find(entityId);
    if (found == mMembers.end()) return;
    // Taken out of the map before the erase, so that the element lives on while the lists are
    // cleared. The callback comes last, when a second removal of the same id finds nothing.
    const Member member = std::move(found->second);
    mMembers.erase(found);
    std::erase(mElements, member.element.get());
    std::erase(mEntities, member.entity);
    if (mPlayer == member.entity) mPlayer = nullptr;
    member.element->mIsOnStage = false;
    mRemoved.push_back(member.element);
    member.element->onRemoved();
}

void StageFloor::takeOffRemoved() {
    // The queue is emptied before the walk, so whoever is removed by these callbacks waits for the
    // next step instead of changing the list being walked.
    for (const auto& element : std::exchange(mRemoved, {})) {
        element->onWillRemove();
        element->removeFromParent();
        hasLeft(*element);
    }
}

void StageFloor::onExitBegins() {
    mPlayer = nullptr;
    mEntities.clear();
    mElements.clear();
    // Those in the queue have had their onRemoved already and must not get it twice.
    mRemoved.clear();
    const auto members = std::exchange(mMembers, {});
    for (const auto& [id, member] : members) member.element->mIsOnStage = false;
    // By now nobody is found any more, so a blow that is still due hurts nobody.
    for (const auto& [id, member] : members) {
        engine::the<engine::ErrorTrap>().run("end of a stage",
                                             [&] { member.element->onRemoved(); });
    }
}

void StageFloor::pauseAllEntities(bool isPaused, bool includesPlayer) {
    for (Entity* entity : mEntities) {
        if (includesPlayer || entity != mPlayer) {
            entity->playActionInstance.controlAnimation(isPaused);
        }
    }
}

void StageFloor::addFlyBloodSprite(std::shared_ptr<FlyBloodSprite> number) {
    // The node tree owns the number; the list only watches it, and moveFlyingNumbers drops it once
    // it is gone.
    mFlyingNumbers.emplace_back(add(std::move(number), ShowChange::ZORDER_LABEL));
}

void StageFloor::step(float seconds) {
    updateEntities(seconds);
    detectHits();
    moveFlyingNumbers(seconds);
}

void StageFloor::updateEntities(float seconds) {
    takeOffRemoved();
    // Walks a copy, since an update may add or remove elements. One removed earlier in this walk
    // is skipped, and one added during it gets its first update in the next step.
    for (Element* element : getElements()) {
        if (element->isOnStage() && element->isEntered()) element->update(seconds);
    }
}

void StageFloor::detectHits() {
    if (isFightType()) AnimationBoxMgr::check(*this);
}

void StageFloor::moveFlyingNumbers(float seconds) {
    std::erase_if(mFlyingNumbers, [](const auto& number) { return !number; });
    for (const auto& number : mFlyingNumbers) number->update(seconds);
}

}  // namespace game

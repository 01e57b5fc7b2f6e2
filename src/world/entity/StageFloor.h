#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "src/world/entity/Stage.h"

namespace game {

/// The ground layer of a stage, and what all stages have in common: who stands there, and the order
/// in which a step moves them. A derived class says what kind of place it is and how it is seen.
///
/// Those who are removed wait in a queue of the floor, not in an action of their own, which a
/// hit-stop would hold up. When the floor leaves its scene, all are taken off at once and only then
/// told, so that nobody dies of it.
class StageFloor : public engine::Node, public Stage {
public:
    StageFloor();
    ~StageFloor() override;

    Entity* getEntity(const std::string& entityId) const override;
    std::vector<Entity*> getEntities() const override { return mEntities; }
    Entity* getCurrentPlayer() const override { return mPlayer; }
    std::vector<Element*> getElements() const { return mElements; }
    void addEntity(std::shared_ptr<Element> element) override;
    void removeEntity(const std::string& entityId) override;
    engine::Node& getGround() override { return *this; }
    void pauseAllEntities(bool isPaused, bool includesPlayer) override;
    void addFlyBloodSprite(std::shared_ptr<FlyBloodSprite> number) override;

    /// The three parts below, in their order. Somebody has to call it, or them, once a step.
    void step(float seconds);
    /// Takes off those who were removed, and updates the others.
    void updateEntities(float seconds);
    /// In fight scenes.
    void detectHits();
    void moveFlyingNumbers(float seconds);

protected:
    /// It has entered and can be found.
    virtual void wasAdded(Element&) {}
    /// Its node has left, a step after it was removed.
    virtual void hasLeft(Element&) {}

    void onExitBegins() override;

private:
    struct Member {
        std::shared_ptr<Element> element;
        Entity* entity = nullptr;
    };

    void list(const std::shared_ptr<Element>& element);
    void takeOffRemoved();

    std::unordered_map<std::string, Member> mMembers;
    std::vector<Element*> mElements;
    std::vector<Entity*> mEntities;
    Entity* mPlayer = nullptr;
    std::vector<std::shared_ptr<Element>> mRemoved;
    std::vector<engine::Weak<FlyBloodSprite>> mFlyingNumbers;
};

}  // namespace game

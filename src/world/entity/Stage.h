#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/scene/Node.h"
#include "src/base/global.h"

namespace game {

class Element;
class Entity;
class FlyBloodSprite;
class Ground;

/// All that an entity may ask of where it stands. A map is one stage, the skill preview another, a
/// test's fight a third, and the code that plays a blow is the same on each of them.
///
/// A stage outlives its entities. Entities come and go in the middle of any call, so they are kept
/// by their id and looked up again; what is removed stays whole until the next step.
class Stage {
public:
    virtual ~Stage() = default;

    // What kind of place it is
    virtual int getSceneId() const = 0;
    virtual SceneType getSceneType() const = 0;
    bool isFightType() const { return getSceneType() != SCENE_TYPE_TOWN; }
    /// Skills are only shown here: they cost nothing, and neither server nor HUD hears of them.
    virtual bool isPreview() const = 0;
    /// The fight is won: nothing harms anybody any more, and the stick starts no run.
    virtual bool hasEctypeResult() const { return false; }

    // Who stands there
    /// None when it is not, or no longer, here.
    virtual Entity* getEntity(const std::string& entityId) const = 0;
    /// In the order in which they came. A copy, which may be walked while they come and go.
    virtual std::vector<Entity*> getEntities() const = 0;
    /// The hero of whoever holds this device; none while he is not here.
    virtual Entity* getCurrentPlayer() const = 0;
    /// Puts it on the ground, in place of any entity with the same id. It has entered on return.
    virtual void addEntity(std::shared_ptr<Element> element) = 0;
    /// It is not found any more from now on, and leaves the ground with the next step.
    virtual void removeEntity(const std::string& entityId) = 0;

    // What they stand on
    /// Where one can walk, and by which way.
    virtual Ground& ground() = 0;
    /// The layer that holds the entities, their shadows and their numbers. Its actions end with
    /// the stage.
    virtual engine::Node& getGround() = 0;
    /// The part of that layer which is on the screen.
    virtual engine::Rect view() const = 0;

    // What a blow does to the whole place
    /// Throws the picture by so much and lets it spring back.
    virtual void playEffectShack(float x = 0, float y = 30, float seconds = 1) = 0;
    /// Freezes or thaws all figures, the hero's only when he is included.
    virtual void pauseAllEntities(bool isPaused, bool includesPlayer) = 0;
    /// Shows a damage number and moves it every step until it has faded.
    virtual void addFlyBloodSprite(std::shared_ptr<FlyBloodSprite> number) = 0;
    /// Hides what lies between the fight and the eye: the foreground and the HUD.
    virtual void showForeground(bool isShown) = 0;
};

}  // namespace game

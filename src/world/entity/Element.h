#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/armature/Armature.h"
#include "src/tables/Tables.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/entity/Stage.h"
#include "src/world/ground/Tile.h"

namespace game {

enum class ZORDERTYPE { BOTTOM = 1, VARIABLE = 2, TOP = 3 };
constexpr int ZORDER_SHADOW = 100;
constexpr int ZORDER_TOPARMATURE = 10001;
/// What stands lower on the ground is drawn in front.
int zOrderAtDepth(float y);

/// A facing: left or right, and up or down the depth of the ground.
enum class ELEMENTDIRE { LEFT = 0, RIGHT = 1, UP = 2, DOWN = 3 };

/// Anything that stands on a stage. The node is its point on the ground; its display, an armature,
/// particles or a picture, hangs in it at its height and is mirrored when it turns. What stands
/// lower on the screen is drawn in front.
///
/// A kind's `create` constructs it, sets its fields and calls `init`. The stage then adds it, calls
/// `update` every step, and at last takes it off, which ends in `onExit` and `dealloc`.
class Element : public engine::Node {
public:
    /// What it is made from.
    struct Look {
        /// An armature id, or the path of a ".plist" or a ".png".
        std::string armatureRes;
        /// Its point on the ground, and the height of the display above it.
        engine::Point position;
        float height = 0;
        ELEMENTDIRE direction = ELEMENTDIRE::LEFT;
        /// The scale of the display; left out, what the armature's row says.
        std::optional<engine::Point> armatureRatio{};
        /// The scale of the whole node, its boxes and its shadow.
        float originScale = 1;
        ZORDERTYPE zOrderType = ZORDERTYPE::VARIABLE;
    };
    struct Moved {
        bool node = false;
        bool armature = false;
        /// Of the node, over the ground.
        engine::Point way;
    };

    /// Everything is drawn facing these ways.
    static constexpr ELEMENTDIRE defaultDirection = ELEMENTDIRE::LEFT;
    static constexpr ELEMENTDIRE defaultYDirection = ELEMENTDIRE::UP;

    Element(Stage& stage, ENTITYTYPE type, std::int64_t id);

    Stage& stage() const { return mStage; }
    /// From being added until being removed, which is a step before its node leaves.
    bool isOnStage() const { return mIsOnStage; }
    bool isEntered() const { return mIsEntered; }

    // Its life, in this order
    /// Builds the display. A resource that gives none is an error.
    virtual void init(const Look& look);
    /// It has been added, and has entered if the stage has.
    virtual void onAfterEnter() {}
    /// Follows the node's moves with facing, drawing order and tile, and tells what has moved.
    virtual Moved update(float seconds);
    /// Called once, when it is not found any more: its scene ends, or its node leaves with the next
    /// step.
    virtual void onRemoved() {}
    virtual void onWillRemove();

    // What its armature reports
    virtual void animationStartEvent(const std::string& movement);
    virtual void animationCompleteEvent(const std::string& /*movement*/) {}
    virtual void animationLoopCompleteEvent(const std::string& /*movement*/) {}
    virtual void frameEvent(const engine::FrameEvent&) {}

    // What it shows
    engine::Node& display() const { return *mDisplay; }
    /// The display, when it is an armature.
    engine::Armature* armature() const { return mArmature; }
    /// The row of that armature.
    const ArmatureRow* armatureData() const { return mArmatureData; }
    engine::Point armatureRatio() const { return mArmatureRatio; }
    /// The anchor that the display came with.
    engine::Point defaultAnchorPoint() const { return mDefaultAnchorPoint; }
    /// The height of the display above the ground.
    float getZPoint() const { return mDisplay->y(); }
    /// Boxes are looked up by these two: the resource, and the movement that started last.
    virtual const std::string& getArmatureRes() const { return mArmatureRes; }
    virtual const std::string& getAction() const { return mAction; }
    /// Of the display; empty when it plays nothing.
    std::string getCurrentMovementID() const;
    /// Of the skill armature, else the die armature, else the display; -1 without any.
    int getCurrentFrameIndex() const;
    bool isExistAction(const std::string& movement) const;
    bool isExistSkillArmature() const { return static_cast<bool>(skillArmature); }
    bool isOtherDieArmature() const { return static_cast<bool>(otherDieArmature); }
    /// With all that belongs to it elsewhere on the ground.
    virtual void setAllVisible(bool isVisible) { setVisible(isVisible); }
    /// Stops or goes on with its actions and those of its display, and with the movements of the
    /// display and the skill armature.
    void setFrozen(bool isFrozen);
    bool isFrozen() const { return mIsFrozen; }

    // Where it stands and looks
    Tile tilePoint() const { return mTilePoint; }
    /// Takes the drawing order of that place.
    void updateZOrder(engine::Point position);
    ELEMENTDIRE direction() const { return mDirection; }
    bool isReverseDirection() const { return mDirection != defaultDirection; }
    bool isReverseYDirection() const { return yDirection != defaultYDirection; }
    /// What mirrors an x as it is drawn: 1, or -1 for a reversed facing.
    float facingSign() const { return isReverseDirection() ? -1.0f : 1.0f; }
    /// Faces right for a `dx` above 0, else left, whatever is allowed.
    void setDirection(float dx);
    /// The same, unless `dx` is 0, it may not turn or its facing is locked.
    void updateDirection(float dx);
    /// Turns there if it may turn, and locks the facing that it has then.
    void fixDirection(std::optional<ELEMENTDIRE> direction = {});
    void unfixDirection() { mIsDirectionFixed = false; }

    /// Whose skill has let it loose; none when that one has left.
    Entity* getBelongEntity() const;

    const ENTITYTYPE entityType;
    const std::int64_t id;
    const std::string entityId;

    ELEMENTDIRE yDirection = defaultYDirection;
    /// It turns the way it moves.
    bool randomDirection = false;
    std::string belongEntityId;
    /// Where it keeps from the one it is bound to.
    engine::Point positionOffset;
    /// Children that play in place of the display.
    engine::Weak<engine::Armature> skillArmature;
    engine::Weak<engine::Armature> otherDieArmature;

protected:
    void onEnter() override;
    /// Its end, while it is still whole.
    virtual void dealloc() {}
    /// It has turned, and its display has this horizontal scale now.
    virtual void onTurned(float /*scaleX*/) {}
    /// From now on `Moved::armature` counts from where the display is.
    void noteArmaturePosition() { mPrevArmaturePosition = mDisplay->position(); }

private:
    friend class PlayAction;
    friend class StageFloor;

    void onCleanup() final { dealloc(); }
    void makeDisplay();
    void listenToArmature();

    Stage& mStage;
    bool mIsOnStage = false;
    bool mIsEntered = false;
    bool mIsFrozen = false;

    std::string mArmatureRes;
    std::string mAction;
    std::shared_ptr<engine::Node> mDisplay;
    engine::Armature* mArmature = nullptr;
    const ArmatureRow* mArmatureData = nullptr;
    engine::Point mArmatureRatio{1, 1};
    engine::Point mDefaultAnchorPoint;

    ELEMENTDIRE mDirection = defaultDirection;
    bool mIsDirectionFixed = false;
    ZORDERTYPE mZOrderType = ZORDERTYPE::VARIABLE;
    Tile mTilePoint;
    engine::Point mPrevPosition;
    engine::Point mPrevArmaturePosition;
};

}  // namespace game

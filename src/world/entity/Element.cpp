/*
 * Builds the display of a thing on the stage from its resource name, then keeps facing, drawing
 * order and tile in step with the node's position. init has to come first, since the other methods
 * use the display without asking whether it is there. onEnter takes the starting values, and
 * update measures each step's move against them. Turns end in setDirection, which mirrors the
 * display and the skill armature and tells the kind through onTurned; updateDirection and
 * fixDirection are the guarded ways to it. Events of an armature arrive through the handlers set
 * at the end of init and go on to virtual methods.
 */
#include "src/world/entity/Element.h"

#include <cmath>

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Errors.h"
#include "engine/draw/ParticleNode.h"
#include "engine/draw/Sprite.h"
#include "src/base/StringHelpers.h"
#include "src/world/entity/Entity.h"
#include "src/world/ground/Ground.h"
#include "src/world/resources/Figures.h"

using engine::Armature;
using engine::MovementEvent;
using engine::Point;
using engine::the;

namespace game {

namespace {

constexpr int FrontZOrder = 10000;
/// So many points of depth share one place in the drawing order.
constexpr float DepthPerZOrder = 5;

ELEMENTDIRE directionTowards(float dx) {
    return dx > 0 ? ELEMENTDIRE::RIGHT : ELEMENTDIRE::LEFT;
}

}  // namespace

// Rounds down and not towards zero, so that the places are equally deep on both sides of 0: a y of
// 12 gives 10000 - 2 = 9998, and a y of -3 gives 10000 + 1 = 10001.
int zOrderAtDepth(float y) {
    return FrontZOrder - static_cast<int>(std::floor(y / DepthPerZOrder));
}

Element::Element(Stage& stage, ENTITYTYPE type, std::int64_t number)
    : entityType(type), id(number), entityId(entityIdOf(type, number)), mStage(stage) {}

void Element::init(const Look& look) {
    engine::check(!look.armatureRes.empty(), "Element:init self.armatureRes为nil");
    mArmatureRes = look.armatureRes;
    makeDisplay();
    mDefaultAnchorPoint = mDisplay->anchor();
    mArmatureRatio =
        look.armatureRatio.value_or(mArmatureData ? mArmatureData->scaleRatio : Point{1, 1});
    // Set directly, since setDirection returns early for an unchanged facing and would call
    // onTurned before the display is placed.
    mDirection = look.direction;
    mDisplay->setScaleX(mArmatureRatio.x * facingSign());
    mDisplay->setScaleY(mArmatureRatio.y);
    mDisplay->setPosition({0, look.height});
    addChild(mDisplay);
    setPosition(look.position);
    setScale(look.originScale);

    mZOrderType = look.zOrderType;
    if (mZOrderType != ZORDERTYPE::VARIABLE) {
        setZOrder(mZOrderType == ZORDERTYPE::BOTTOM ? ZORDER_SHADOW + 1 : ZORDER_TOPARMATURE);
    }
    if (mArmature != nullptr) listenToArmature();
}

void Element::makeDisplay() {
    const std::string extension = getExtension(mArmatureRes);
    if (extension.empty()) {
        mArmatureData = the<Tables>().TB_armature.find(mArmatureRes);
        // One that no table lists has been loaded by whoever asks for it.
        const auto made = mArmatureData ? createArmature(mArmatureRes)
                                        : the<engine::ArmatureCache>().create(mArmatureRes);
        mArmature = made.get();
        mDisplay = made;
    } else if (extension == "plist") {
        mDisplay = engine::make<engine::ParticleNode>(mArmatureRes);
    } else if (extension == "png") {
        mDisplay = engine::make<engine::Sprite>(mArmatureRes);
    }
    // Any other extension passes all three branches without a display and ends here as an error.
    if (!mDisplay) {
        throw engine::Error("Element:init self.armature为nil，self.armatureRes为" + mArmatureRes);
    }
}

void Element::listenToArmature() {
    mArmature->setMovementHandler(engine::whileAlive(
        this, [this](Armature&, MovementEvent event, const std::string& movement) {
            switch (event) {
                case MovementEvent::Start: return animationStartEvent(movement);
                case MovementEvent::Complete: return animationCompleteEvent(movement);
                case MovementEvent::LoopComplete: return animationLoopCompleteEvent(movement);
            }
        }));
    mArmature->setFrameHandler(engine::whileAlive(
        this, [this](Armature&, const engine::FrameEvent& event) { frameEvent(event); }));
}

// The place that init gave must not count as a move in the first update, so both previous
// positions start from where things are now.
void Element::onEnter() {
    mIsEntered = true;
    mPrevPosition = position();
    mTilePoint = mStage.ground().tiles().getTilePoint(position());
    noteArmaturePosition();
    if (mZOrderType == ZORDERTYPE::VARIABLE) updateZOrder(position());
}

// The node's previous position is renewed here, but the display's is not: the armature flag stays
// true step after step until somebody calls noteArmaturePosition.
Element::Moved Element::update(float /*seconds*/) {
    const Point now = position();
    const Point way = now - mPrevPosition;
    const bool hasMoved = way != Point();
    if (hasMoved) {
        if (entityType != ENTITYTYPE::FLYPROP) updateDirection(way.x);
        // A move straight across leaves the depth as it was, so the drawing order needs no new
        // look.
        if (way.y != 0) updateZOrder(now);
        mPrevPosition = now;
        mTilePoint = mStage.ground().tiles().getTilePoint(now);
    }
    return {hasMoved, mDisplay->position() != mPrevArmaturePosition, way};
}

void Element::onWillRemove() {
    if (skillArmature) skillArmature->removeFromParent();
    skillArmature.reset();
}

void Element::animationStartEvent(const std::string& movement) {
    mAction = movement;
}

std::string Element::getCurrentMovementID() const {
    return mArmature ? mArmature->currentMovement() : std::string();
}

// The display decides first: particles or a picture give -1, even while a skill armature plays.
int Element::getCurrentFrameIndex() const {
    if (mArmature == nullptr) return -1;
    if (skillArmature) return skillArmature->currentFrame();
    if (otherDieArmature) return otherDieArmature->currentFrame();
    return mArmature->currentFrame();
}

bool Element::isExistAction(const std::string& movement) const {
    return mArmature != nullptr && !movement.empty() && mArmature->hasMovement(movement);
}

void Element::setFrozen(bool isFrozen) {
    mIsFrozen = isFrozen;
    for (Node* node : {static_cast<Node*>(this), mDisplay.get()}) {
        if (isFrozen) {
            node->pause();
        } else {
            node->resume();
        }
    }
    for (Armature* playing : {mArmature, skillArmature.get()}) {
        if (playing == nullptr) continue;
        if (isFrozen) {
            playing->pauseMovement();
        } else {
            playing->resumeMovement();
        }
    }
}

void Element::updateZOrder(Point place) {
    // Whoever stands where the hero does must not hide him.
    const int z = zOrderAtDepth(place.y) + (mStage.getCurrentPlayer() == this ? 1 : 0);
    if (z != zOrder()) setZOrder(z);
}

// A dx of 0 counts as left here. For an unchanged facing nothing is called, so onTurned hears of
// real turns only.
void Element::setDirection(float dx) {
    if (directionTowards(dx) == mDirection) return;
    mDirection = directionTowards(dx);
    const float scale = mArmatureRatio.x * facingSign();
    mDisplay->setScaleX(scale);
    if (skillArmature) skillArmature->setScaleX(scale);
    onTurned(scale);
}

void Element::updateDirection(float dx) {
    if (dx != 0 && randomDirection && !mIsDirectionFixed) setDirection(dx);
}

// The old lock has to go first, or updateDirection would refuse the turn. Without randomDirection
// the facing stays as it is and is locked all the same.
void Element::fixDirection(std::optional<ELEMENTDIRE> direction) {
    unfixDirection();
    updateDirection(direction.value_or(mDirection) == ELEMENTDIRE::RIGHT ? 1 : -1);
    mIsDirectionFixed = true;
}

Entity* Element::getBelongEntity() const {
    return mStage.getEntity(belongEntityId);
}

}  // namespace game

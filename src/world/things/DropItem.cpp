/*
 * Carries one piece of loot from its appearing to its being taken. onEnter() builds the look and
 * scatters the drop, and onAfterEnter() lets it fall or land at once. Three triggers compete for
 * it: a picker, a door or victory, and a timer. They all go through take(), where `mState` lets
 * just the first one through and the row's behavior chooses the ending. The entity moves on the
 * ground while its look moves within it; for the flight to the portrait the look even hangs on the
 * scene, so clean-up has to see to it separately.
 */
#include "src/world/things/DropItem.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/Random.h"
#include "engine/scene/Director.h"
#include "src/base/GeometryHelpers.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/entity/FightHud.h"
#include "src/world/ground/Ground.h"
#include "src/world/resources/Figures.h"
#include "src/world/role/Actor.h"

namespace game {

using engine::Point;
using engine::the;
namespace act = engine::act;

namespace {

/// All three ways of being taken choose from the same list.
using GetBehavior = DropItemBehaviorRow::BehaviorTypeAfterPlayerPickIs;

constexpr double DropFlightSpeed = 700;
constexpr double DropFallFactor = 5.6;
/// First one sees the blow, and then what it has brought.
constexpr double SecondsUntilSeen = 0.35;
constexpr double SecondsUntilSelfTaken = 2;
/// Above the HUD and under every screen.
constexpr int FlightZ = 50;
constexpr float DropShadowScaleRate = 0.01f;
constexpr Point PickerChest{0, 50};
constexpr int DROP_ITEM_PICKE_CHANGE_COLOR_TAG = 10086;

float drawBetween(float one, float other) {
    return static_cast<float>(the<engine::Random>().whole(std::lround(one), std::lround(other)));
}

// Null without an entry in the row or without an armature, so callers need just one check.
std::shared_ptr<engine::Armature> playing(const std::optional<ArmatureAction>& shine) {
    const auto armature = shine ? createArmature(shine->armature) : nullptr;
    if (!armature) return nullptr;
    armature->play(shine->action);
    fixArmautrePlistFollowType(armature.get());
    return armature;
}

engine::ActionPtr floatingAbove(float height) {
    return act::forever(
        act::sequence(act::moveTo(0.402, {0, height + 10}), act::moveTo(0.201, {0, height + 25}),
                      act::moveTo(0.201, {0, height + 10}), act::moveTo(0.469, {0, height})));
}

/// Some point as far from (0, 0) as from `start + end`, which makes each flight swing differently.
Point swingBetween(Point start, Point end) {
    const Point sum = start + end;
    // Without a height the formula below would divide by zero.
    if (sum.y == 0) return start;
    const float x = drawBetween(start.x, end.x);
    // With a start of (100, 200) and an end of (20, 0) the sum is (120, 200). An x of 60 gives -36
    // + 100 + 36 = 100, the midpoint; an x of 100 gives -60 + 100 + 36 = 76.
    return {x, -sum.x / sum.y * x + sum.y / 2 + sum.x * sum.x / (2 * sum.y)};
}

}  // namespace

std::shared_ptr<DropItem> DropItem::create(Stage& stage, const DropRecord& record) {
    auto drop = engine::make<DropItem>(stage, record);
    drop->init({.armatureRes = drop->row().selfArmatureRes.res,
                .position = record.position,
                .height = static_cast<float>(drop->row().selfArmatureHeight)});
    return drop;
}

DropItem::DropItem(Stage& stage, const DropRecord& record)
    : Entity(stage, ENTITYTYPE::DROPITEM, getLocalEntityId()),
      mLoot(record.loot),
      mDropMeEntityId(record.dropMeEntityId) {}

void DropItem::onEnter() {
    Entity::onEnter();
    dressLook();
    addIconAndName();
    const float across = drawBetween(-100, 100);
    // Drops of one monster start at the same position. The scatter, up to 100 across and 40 up or
    // down, spreads them out.
    setPosition(withinReach(position() + Point{across, drawBetween(-40, 40)}));
    shadow()->setScaleRate(DropShadowScaleRate);
    for (const char* event : {fight::DoorEntered, CacheLevelClearing::WON}) {
        the<NotifyMgr>().reg(event, engine::callback<&DropItem::onPlayerEnterDoor>(this));
    }
}

void DropItem::onAfterEnter() {
    Entity::onAfterEnter();
    if (!row().isShowShadow) shadow()->removeFromParent();
    if (row().isHaveDropAnim) return fall();
    land();
}

Element::Moved DropItem::update(float seconds) {
    const Moved moved = Entity::update(seconds);
    if (!row().isChangeDirOnGet) return moved;
    const Point now = display().position();
    if (mLastLookPosition && mLastLookPosition != now) {
        const Point back = *mLastLookPosition - now;
        // The arguments are x before y, so the angle counts from the vertical: going straight down
        // gives a `back` of (0, 10) and 0 degrees, going right gives (-10, 0) and -90.
        display().setRotation(std::atan2(back.x, back.y) * 180 / std::numbers::pi_v<float>);
    }
    mLastLookPosition = now;
    return moved;
}

void DropItem::setAllVisible(bool isVisible) {
    Entity::setAllVisible(isVisible);
    // It is a child of the ground, not of this entity, and so does not follow by itself.
    if (mBehind) mBehind->setVisible(isVisible);
}

void DropItem::onWillRemove() {
    Entity::onWillRemove();
    if (mBehind) mBehind->removeFromParent();
    // After flyLookTo() the look belongs to the scene and would stay there when the entity goes.
    if (display().parent() != this) display().removeFromParent();
}

void DropItem::onExit() {
    Entity::onExit();
    the<NotifyMgr>().unregWithObj(this);
    // The flight's last action calls back into this object.
    display().stopAllActions();
    if (mHoming) mHoming->stop();
}

void DropItem::dressLook() {
    engine::Node& look = display();
    look.setAnchor({0.5f, armature() ? 0.5f : 0});
    if (armature()) armature()->play(row().selfArmatureRes.action);
    if (row().isSetColorToSelfArmature) armatureColor = mLoot.color();
    reSetArmatureColor();
    if (const auto shine = playing(row().shineArmature)) {
        look.add(shine, 1)->setPosition({look.contentSize().width / 2, 0});
    }
    // Hangs on the entity rather than on the look, which fall() may hide at first.
    playOnce(row().getBeginAppendArmature, *this, look.position());
}

void DropItem::addIconAndName() {
    engine::Node& look = display();
    const Point centre{look.contentSize().width / 2, look.contentSize().height / 2};
    float top = look.contentSize().height;
    if (const auto icon = makeIcon()) {
        icon->setName("topIcon");
        icon->setAnchor({0.5f, 0.5f});
        look.add(icon)->setPosition(centre);
        // The name goes above the picture: with a look 40 high and an icon 60 high, `top` is 20 +
        // 30 = 50.
        top = centre.y + icon->contentSize().height / 2;
    }
    if (!row().isShowName || mLoot.name.empty()) return;
    const auto label = createLabel(mLoot.name, 18);
    label->setShadow({-2, -2}, 204, 10);
    label->setAnchor({0.5f, 0});
    // Until it is known whether there is room for it.
    label->setVisible(false);
    mName = look.add(label, 2);
    mName->setPosition({centre.x, top});
}

/// A part of the monster that has dropped it, where the tables name one, or else its own picture.
std::shared_ptr<engine::Node> DropItem::makeIcon() {
    // Null when the dropper has left the stage or is no Actor; the loot's own picture then serves.
    auto* dropper = dynamic_cast<Actor*>(stage().getEntity(mDropMeEntityId));
    if (dropper && row().isFixToBoneDrop) {
        CutBoneAction& bones = dropper->cutBoneActionInstance;
        if (const auto bone = bones.getRandomExitBoneNameByBoneDropId(mLoot.key)) {
            const auto part = bones.getBoneRefSpriteWithBoneName(*bone);
            bones.hideBoneByName(*bone);
            // fall() reads this: a part of the body was in sight already, so it stays visible from
            // the start.
            mIsPartOfDropper = part != nullptr;
            if (part) return part;
        }
    }
    if (mLoot.icon.empty()) return nullptr;
    const auto icon = engine::make<engine::Sprite>(mLoot.icon);
    icon->setColor(mLoot.color());
    return icon;
}

// The parent owns the armature, which is removed when it has played to its end, so the returned
// pointer is for use at once and not to be kept.
engine::Node* DropItem::playOnce(const std::optional<ArmatureAction>& shine, engine::Node& parent,
                                 Point place) const {
    const auto armature = playing(shine);
    if (!armature) return nullptr;
    armature->setColor(mLoot.color());
    armature->setPosition(place);
    registerRemoveAfterArmaturePlayEnd(parent.add(armature));
    return armature.get();
}

// Splits the fall in two: the entity slides sideways along the ground, while its look is lifted by
// `height` and bounces down to its resting place within it. Both take the same time, so land()
// comes as the look touches down.
void DropItem::fall() {
    display().setVisible(mIsPartOfDropper);
    runAction(act::sequence(act::wait(SecondsUntilSeen),
                            act::call([this] { display().setVisible(true); })));
    const float height = drawBetween(100, 120);
    const float across = drawBetween(80, 100);
    const float side = drawBetween(0, 1) == 1 ? -1 : 1;
    // From 100 / 700 * 5.6 = 0.8 seconds to 120 / 700 * 5.6 = 0.96.
    const double seconds = height / DropFlightSpeed * DropFallFactor;
    const Point place = withinReach(position() + Point{across * side, 0});
    runAction(act::sequence(act::moveTo(seconds, place), act::call([this] { land(); })));
    const Point rest = display().position();
    display().setY(rest.y + height);
    display().runAction(act::easeBounceOut(act::moveTo(seconds, rest)));
}

/// Foes are often struck down at the edge of the map, beyond which nobody can fetch a potion.
Point DropItem::withinReach(Point place) const {
    const engine::Rect& ground = stage().ground().tiles().bigRect();
    return {std::clamp(place.x, ground.x, ground.x + ground.width),
            std::clamp(place.y, ground.y, ground.y + ground.height)};
}

void DropItem::land() {
    // A door or a victory may have taken it in mid-air, and the fall still runs to its end. Going
    // back to `stand` would let it be taken twice.
    if (mState == DropItemState::get) return;
    mState = DropItemState::stand;
    runAction(act::sequence(act::wait(SecondsUntilSelfTaken), act::call([this] {
                                take(row().behaviorTypeAfter2Second, stage().getCurrentPlayer());
                            })));
    if (const auto behind = playing(row().dropAnimEndAppendArmature)) {
        behind->setPosition(position());
        // zOrder() has to fit the place where it landed before the armature behind is put one
        // below it.
        updateZOrder(position());
        mBehind = stage().getGround().add(behind, zOrder() - 1);
    }
    if (row().isHaveFloatAnim) {
        display().runAction(floatingAbove(static_cast<float>(row().selfArmatureHeight)));
    }
}

void DropItem::onPlayerPickUp(const Entity& picker) {
    if (mState == DropItemState::stand) take(row().behaviorTypeAfterPlayerPick, &picker);
}

void DropItem::onPlayerEnterDoor() {
    // The state is not asked for `stand`, so this also takes what is still falling. The player may
    // be null, and then no picker is noted.
    take(row().behaviorTypeAfterEnterDoor, stage().getCurrentPlayer());
}

void DropItem::take(int behavior, const Entity* picker) {
    if (behavior == GetBehavior::none || mState == DropItemState::get) return;
    // Set before the wait, not after it, so that no second trigger gets in during the delay.
    mState = DropItemState::get;
    // The id is kept instead of the pointer, as the picker may have left the stage when the wait
    // is over.
    if (picker) mPickerEntityId = picker->entityId;
    // A drop taken while still hidden is shown first: a getDelayTime of 0.1 becomes 0.35, while
    // 0.5 stays.
    const double secondsUntilSeen = display().isVisible() ? 0 : SecondsUntilSeen;
    runAction(act::sequence(act::wait(std::max<double>(row().getDelayTime, secondsUntilSeen)),
                            act::call([this, behavior] { playGetBehaviorByType(behavior); })));
}

void DropItem::playGetBehaviorByType(int behavior) {
    switch (behavior) {
        case GetBehavior::got: return behaviorRemove();
        case GetBehavior::jumps: return behaviorJump();
        case GetBehavior::toIcon: return behaviorFlyToPlayerIcon();
        case GetBehavior::toPlayer: return behaviorFlyToPlayer();
        default: return;
    }
}

// The flight to the player ends here as well, so a potion works on arrival.
void DropItem::behaviorRemove() {
    onDropItemGet();
    stage().removeEntity(entityId);
    playPickerShineAndChangeColor();
}

void DropItem::behaviorJump() {
    onDropItemGet();
    runAction(act::sequence(act::easeOut(act::moveBy(0.2, {0, 100}), 2),
                            act::easeIn(act::moveBy(0.1, {0, -70}), 2),
                            act::call([this] { stage().removeEntity(entityId); })));
    playPickerShineAndChangeColor();
}

void DropItem::behaviorFlyToPlayerIcon() {
    const FightHud* hud = follower<FightHud>();
    const auto portrait = hud ? hud->getRoleIconBox() : std::nullopt;
    if (portrait) takeOff([this, portrait] { flyLookTo(*portrait); });
}

/// The look leaves the ground for the scene itself, so that it stays put when the camera moves.
void DropItem::flyLookTo(const engine::Rect& portrait) {
    engine::Node& look = display();
    const Point origin = scene()->toNode({portrait.x, portrait.y});
    // Must be worked out while the look is still a child of this entity, since its position is
    // relative to its parent. Start and end are measured from the portrait's corner, which is the
    // (0, 0) of swingBetween().
    const Point start = scene()->toNode(toWorld(look.position())) - origin;
    const Point end{portrait.width / 2, portrait.height / 2};
    scene()->addChild(look.shared_from_this(), FlightZ);
    look.setPosition(origin + start);

    const auto flight = act::curveTo(lengthOf(start) / DropFlightSpeed, origin + start,
                                     origin + swingBetween(start, end), origin + end);
    look.runAction(
        act::sequence(act::easeIn(flight, 5), act::call([this] { arriveAtPortrait(); })));
}

void DropItem::arriveAtPortrait() {
    engine::Node& look = display();
    if (engine::Node* burst = playOnce(row().getEndAppendArmature, *scene(), look.position())) {
        burst->setZOrder(FlightZ);
    }
    onDropItemGet();
    look.removeFromParent();
    stage().removeEntity(entityId);
}

void DropItem::behaviorFlyToPlayer() {
    mHoming.emplace(*this, mPickerEntityId, [this] { behaviorRemove(); });
    takeOff([this] { mHoming->start(); });
}

/// Ends all that it did on the ground; `fly` follows with the next step.
void DropItem::takeOff(std::function<void()> fly) {
    playActionInstance.stopAllActions();
    if (shadow()) shadow()->removeFromParent();
    runAction(act::call(std::move(fly)));
}

/// Only potions do anything here; all else the server has booked already.
void DropItem::onDropItemGet() {
    using Potion = DropItemBehaviorRow::EffectTypeIs;
    Entity* picker = stage().getEntity(mPickerEntityId);
    // The value is in percent: 15 of a whole of 1250 is 187.5, which gives 187.
    const auto shareOf = [&](double whole) { return std::floor(whole * mLoot.value / 100); };
    if (picker && row().effectType == Potion::heal) {
        const double amount = shareOf(picker->attribute[Attr::maxHp]);
        picker->showChangeInstance.showLabel(LABELTYPE::ADDHP, amount);
        picker->updateInfoInstance.addHurt(-amount);
    }
    // Still null if the picker is gone; the tip at the end is shown all the same.
    auto* actor = dynamic_cast<Actor*>(picker);
    if (actor && actor->energyEventInstance && row().effectType == Potion::energy) {
        EnergyEvent& energy = *actor->energyEventInstance;
        energy.setEnergyValue(shareOf(energy.maxEnergy()));
    }
    mLoot.showObtainTip();
}

void DropItem::playPickerShineAndChangeColor() {
    Entity* picker = stage().getEntity(mPickerEntityId);
    if (!picker || !row().roleShineArmature) return;
    playOnce(row().roleShineArmature, *picker, PickerChest);
    // The tag is shared by all drops, so a second one taken soon after replaces the tint of the
    // first instead of running against it.
    picker->display().stopAction(DROP_ITEM_PICKE_CHANGE_COLOR_TAG);
    picker->display().runAction(
        act::sequence(act::tintTo(0.3, mLoot.color()), act::tintTo(0.4, {})),
        DROP_ITEM_PICKE_CHANGE_COLOR_TAG);
}

}  // namespace game

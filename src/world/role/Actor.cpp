/*
 * Passes each step and the events of the armature on to the components that do the work. update
 * moves the body through Entity, fits the playing speed to the way covered and fades out a figure
 * that is to be removed. Frame events are parsed in doFrameEvent and spread over state, movement,
 * buffs and skill. While a skill armature exists, the body's events are held back, except the
 * start of a hitstop, and the getters answer for the skill armature.
 */
#include "src/world/role/Actor.h"

#include <algorithm>

#include "src/base/GeometryHelpers.h"
#include "src/rules/fight/AttributeMgr.h"
#include "src/rules/fight/SkillDataMgr.h"
#include "src/world/entity/FightHud.h"
#include "src/world/entity/FrameEvents.h"

using engine::the;

namespace game {

namespace {

constexpr const char* IdleFlourish = "fun1";
constexpr double KnifeRestSeconds = 5;
/// Beyond these a run looks worse than sliding feet do.
constexpr double SlowestPace = 0.5;
constexpr double FastestPace = 2;
/// In the saddle he trots with his mount, and only breathes while it stands.
constexpr double BreathingPace = 0.3;
constexpr int FadeFrames = 10;

}  // namespace

void Actor::init(const Look& look) {
    if (const auto keys = energyKeysOf(professionId)) energyEventInstance.emplace(*this, *keys);
    Entity::init(look);
    // Asks which actions exist, so it has to follow Entity::init, which receives the look.
    initAnimationData();
}

// The count of hit movements stops at the first gap: with numbers 1, 2 and 4 drawn, 4 is not
// counted.
void Actor::initAnimationData() {
    if (isExistAction(IdleFlourish)) fun = IdleFlourish;
    while (isExistAction(ROLEACTION_BEHIT + std::to_string(beHitCount + 1))) ++beHitCount;
}

void Actor::skipDieMovement() {
    engine::Armature* dying = isOtherDieArmature() ? otherDieArmature.get() : armature();
    // Frames count from 0, so the last of 30 is 29.
    if (dying != nullptr) dying->jumpToFrame(dying->frameCount(dying->currentMovement()) - 1);
}

void Actor::moveToAgain() {
    moveActionInstance.moveToAgain();
}

Element::Moved Actor::update(float seconds) {
    const Moved moved = Entity::update(seconds);
    // A step of no length would divide by zero, so it leaves the pace as it was.
    if (seconds > 0) keepPace(lengthOf(getFacePositionAbout(moved.way).vector) / seconds);
    if (isDead() || (state == ROLESTATE_LAY && isOutOfHp())) fadeAway();
    return moved;
}

void Actor::fadeAway() {
    if (armature() == nullptr || isOtherDieArmature()) return;
    if (!stateEventInstance.isDieAnimFinishedNeedRemove()) return;
    const int left = armature()->frameCount(getCurrentMovementID()) - armature()->currentFrame();
    // The last ten frames carry the fade: 5 left give 255 * 5 / 10 = 127, while 20 left give 510
    // and the present opacity wins. Taking the smaller value keeps a figure that is already
    // translucent from turning more solid.
    const int faded = std::min(255 * left / FadeFrames, opacity());
    // With his name and his bar.
    setCascading(true);
    setOpacity(faded);
    if (shadow() != nullptr) shadow()->setOpacity(faded);
}

void Actor::showAttribute(Attr key) {
    const AttributeRow* row = the<AttributeMgr>().getDataByKey(key);
    if (row == nullptr || row->armature.empty()) return;
    if (attribute.is(key)) {
        buffEffectInstance.playEffect(row->attributeId, 1);
    } else {
        buffEffectInstance.stopEffect(row->attributeId);
    }
    if (FightHud* hud = controls()) hud->showSkillsBarred(isKeptFromSkills());
}

bool Actor::isKeptFromSkills() const {
    return attribute.is(Attr::vertigo) || attribute.is(Attr::durance) || attribute.is(Attr::silent);
}

void Actor::keepPace(double covered) {
    if (armatureData() == nullptr) return;
    // The speed at which the drawn run fits the ground, at the figure's present size. Covering 300
    // a second with a run drawn for 200 gives pace 1.5; 600 would give 3 and is held at 2.
    const double drawnFor = armatureData()->runSpeed * armatureRatio().y * scaleY();
    const std::string movement = getCurrentMovementID();
    double pace = 1;
    if (movement == ROLEACTION_RUN && drawnFor > 0) {
        pace = std::clamp(covered / drawnFor, SlowestPace, FastestPace);
    } else if (movement == ROLESTATE_MOUNT && state == ROLESTATE_STAND) {
        pace = BreathingPace;
    }
    // Set even when it is 1, so that the movement after a run does not keep the run's pace.
    armature()->setSpeed(pace);
}

void Actor::onRemoved() {
    skillActionSpecialInstance.actorLeft();
    moveActionInstance.stopMove();
    Entity::onRemoved();
}

// What the armature reports

void Actor::animationStartEvent(const std::string& movement) {
    // The recovery begins just before the skill armature is taken away.
    if (isExistSkillArmature() && movement != ROLEACTION_HITSTOP) return;
    Entity::animationStartEvent(movement);
}

void Actor::animationCompleteEvent(const std::string&) {
    // The flag tells movementComplete whether the movement has merely come round in a loop; here
    // it has ended.
    if (!isExistSkillArmature()) stateEventInstance.movementComplete(false);
}

void Actor::animationLoopCompleteEvent(const std::string&) {
    if (!isExistSkillArmature()) stateEventInstance.movementComplete(true);
}

void Actor::frameEvent(const engine::FrameEvent& event) {
    // Only the body is shut out here. doFrameEvent itself does not ask, so frames of the skill
    // armature can be handed to it directly.
    if (!isExistSkillArmature()) doFrameEvent(event);
}

const std::string& Actor::getArmatureRes() const {
    return isExistSkillArmature() ? skillArmatureInstance.armatureRes() : Entity::getArmatureRes();
}

const std::string& Actor::getAction() const {
    return isExistSkillArmature() ? skillArmatureInstance.action() : Entity::getAction();
}

void Actor::doFrameEvent(const engine::FrameEvent& event) {
    const auto says = getEventFormatTable(event.text);
    if (!says) return;
    // One text may say several things, so these are separate checks and not alternatives. The
    // skill callback comes last, after moves and buffs have been dealt with.
    if (says->has(FRAMEEVENT_HITBACK)) stateEventInstance.hitBack();
    if (says->has(FRAMEEVENT_MOVESTART)) startFrameMove(event.frame);
    applyFrameBuffs(*says);
    if (says->has(FRAMEEVENT_CLIMBUPMOVE)) playActionInstance.climbUpMove();
    if (says->has(FRAMEEVENT_DIEEFFECT) && dieEffect) {
        beHitEffectInstance.playDieEffect(dieEffect->armature, dieEffect->action,
                                          static_cast<float>(dieEffect->scale));
    }
    skillActionSpecialInstance.skillFrameCallBack(*says);
}

void Actor::startFrameMove(int frame) {
    const auto& motions = the<SkillDataMgr>();
    // A falling or lying victim moves by its state and body armature, even if skillId is still
    // set. Otherwise the skill decides, and without one the frame moves nobody.
    if (state == ROLESTATE_BEHITFALL || state == ROLESTATE_BEHITRECLINE) {
        moveActionInstance.runMoveAction(
            motions.getRoleMoveDataByName(state + "_" + armatureId(), frame),
            MoveAction::Cause::BeHit);
    } else if (!skillId.empty()) {
        moveActionInstance.runMoveAction(motions.getRoleMoveData(skillId, frame));
    }
}

// What others ask

void Actor::turnTo(std::string_view aim, bool isForced) {
    stateEventInstance.turnTo(aim, isForced);
}

void Actor::turnToBeHit(Entity& attacker, BoxAttackType type, std::optional<double> pause) {
    stateEventInstance.turnToBeHit(attacker, type, pause);
}

bool Actor::deferHit(Entity& victim, const HitOutcome& outcome) {
    return skillActionSpecialInstance.deferHit(victim, outcome);
}

FightHud* Actor::controls() const {
    return isCurrent && !stage().isPreview() ? follower<FightHud>() : nullptr;
}

bool Actor::isRecoveryEnergyValid() const {
    return professionId != ROLE_PROFESSION_KNIFE || leaveFightTime >= KnifeRestSeconds;
}

void Actor::addBlood(double amount) {
    // 950 of 1000 plus 100 ends at 1000, and the bar is given the stored value, not the sum.
    attribute.set(Attr::hp, std::min(attribute[Attr::hp] + amount, attribute[Attr::maxHp]));
    showChangeInstance.updateHpBar(attribute[Attr::hp]);
}

}  // namespace game

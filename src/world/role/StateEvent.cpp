/*
 * Carries an actor from one state to the next. Plain changes, skills and hits each have their own
 * way in, which first tests whether the change may happen and then meets the others in updateInfo.
 * There the old state's skill, actions and damage rest are cleared or renewed before enter writes
 * the new state. Skill data must be filled before updateInfo runs, and actions meant for the new
 * state are started after it. When a movement ends, movementComplete closes the circle by asking
 * for the following state, removing the dead or ending the skill.
 */
#include "src/world/role/StateEvent.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/scene/Actions.h"
#include "src/base/Tips.h"
#include "src/rules/fight/SkillDataMgr.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/world/entity/FightHud.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/role/Actor.h"

using engine::ActionPtr;
using engine::the;
namespace act = engine::act;

namespace game {

namespace {

/// What a new skill has to outweigh when none is running.
constexpr int WeightOfNoSkill = 500;

bool isRidingState(std::string_view state) {
    return state == ROLESTATE_STAND || state == ROLESTATE_RUN || state == ROLESTATE_RUNSTOP;
}

}  // namespace

const std::string& StateEvent::getCurState() const {
    return mActor.state;
}

// Plain changes

bool StateEvent::turnTo(std::string_view aim, bool isForced) {
    // A change taken over by turnDeadTo counts as refused, even if the actor has just died,
    // because the state asked for was not reached.
    if (mActor.isOutOfHp() && turnDeadTo(aim)) return false;
    const StateMgr& states = the<StateMgr>();
    // Forcing picks another of StateMgr's tests and does not skip testing, so a forced change can
    // still be refused.
    if (isForced ? !states.isForceStateValid(mActor.state, aim)
                 : !states.isStateValid(mActor.state, aim)) {
        return false;
    }

    const std::string& action = states.getActionByState(aim);
    // The mount is only asked to ride in the states it shares. If it does, the body plays the
    // riding movement in place of the state's own action.
    const bool rides = isRidingState(aim) && mActor.ride(action);
    auto [isPlayed, sequel] =
        mActor.playActionInstance.play(rides ? ROLESTATE_MOUNT : std::string_view(action));
    if (!isPlayed) return false;
    // His mount runs on until the state ends, and must not do so on the spot.
    if (rides && aim == ROLESTATE_RUNSTOP) {
        // Standing follows as an action of its own, after the slide if there is one, so the
        // run-out still ends when no slide is given.
        const ActionPtr stand = act::call([this] { turnTo(ROLESTATE_STAND); });
        const ActionPtr slide = mActor.playActionInstance.runStopSlide();
        sequel = slide ? act::sequence(slide, stand) : stand;
    }

    updateInfo(aim);
    // Run only now, since updateInfo may stop all actions of the actor and would take this one
    // with them.
    if (sequel) mActor.runAction(sequel);
    if (aim == ROLESTATE_DIE) mActor.beHitActionInstance.fallDead();
    return true;
}

// Whether that was all there is to do for one without hit points.
bool StateEvent::turnDeadTo(std::string_view aim) {
    // The state is written directly, without playing or testing anything, because the actor leaves
    // the stage at once.
    if (aim == ROLESTATE_CLIMBUP && isDieAnimFinishedNeedRemove()) {
        mActor.state = ROLESTATE_DIE;
        mActor.stage().removeEntity(mActor.entityId);
        return true;
    }
    // Standing is set first so that dying is judged as a step from there. The nested turnTo comes
    // back here with the die state, matches neither case and goes on, so the recursion ends after
    // one level.
    if (aim == ROLESTATE_STAND && !mActor.isDead()) {
        mActor.state = ROLESTATE_STAND;
        turnTo(ROLESTATE_DIE, true);
        return true;
    }
    return false;
}

// Skills

const SkilldataRow* StateEvent::isTurnToSkillValid(const std::string& skillId, bool showsTips) {
    const SkilldataRow* skill = the<Tables>().TB_skilldata.find(skillId);
    // In the preview only the row has to exist; state, cooldown and energy are not looked at.
    if (mActor.stage().isPreview()) {
        if (skill == nullptr) engine::log::debug("错误： 没有相关技能数据");
        return skill;
    }
    if (mActor.isKeptFromSkills()) {
        if (showsTips) tellWhatKeepsHim();
        return nullptr;
    }
    if (!skill || !the<StateMgr>().isForceStateValid(mActor.state, ROLESTATE_SKILL)) return nullptr;
    // A running skill with ishitstop blocks every other one, whatever its weight.
    if (const SkilldataRow* running = mActor.skillData.skill; running && running->ishitstop) {
        return nullptr;
    }
    if (!mayCutIn(*skill) || mActor.skillCDInstance.isCD(skillId)) return nullptr;
    // Energy is asked last, so its tip can only appear when nothing else stands against the skill.
    // An actor without the component pays nothing.
    const auto& energy = mActor.energyEventInstance;
    return !energy || energy->isEnoughConsume(*skill, showsTips) ? skill : nullptr;
}

void StateEvent::tellWhatKeepsHim() const {
    Tips* tips = mActor.controls() ? follower<Tips>() : nullptr;
    if (tips == nullptr) return;
    // The first buff found with one of the three attributes supplies the tip, and the rest are not
    // mentioned.
    for (const auto& [groupId, buff] : mActor.buffInfoInstance.buffData()) {
        for (const Attr key : {Attr::vertigo, Attr::durance, Attr::silent}) {
            if (!buff.orginAttribute.has(key)) continue;
            const BuffRow& row = *the<Tables>().TB_Buff.find(buff.buffId);
            return tips->showPressTip(row.describe_main);
        }
    }
}

// The new skill must be strictly heavier. Against a running weight of 600, 550 with 50 added gives
// 600 and is not enough, so the case is left to isHitBack and the running row's list.
bool StateEvent::mayCutIn(const SkilldataRow& skill) const {
    const SkilldataRow* running = mActor.skillData.skill;
    if (skill.weight + skill.isAddWeight > (running ? running->weight : WeightOfNoSkill))
        return true;
    // enter leaves this empty for every state but a skill, so outside a skill a light one may
    // start too.
    if (!mActor.isHitBack.has_value()) return true;
    return *mActor.isHitBack && running &&
           std::ranges::find(running->supportHitback, skill.skillId) !=
               running->supportHitback.end();
}

bool StateEvent::turnToSkill(const std::string& skillId, const std::optional<MoveData>& move) {
    const SkilldataRow* skill = isTurnToSkillValid(skillId, true);
    if (skill == nullptr) return false;
    // Turning and paying wait until the test has passed, so a refused skill neither turns the
    // actor nor costs energy.
    if (mActor.controls()) mActor.skillActionSpecialInstance.faceWhomItReaches(*skill);
    if (mActor.energyEventInstance && !mActor.stage().isPreview()) {
        mActor.energyEventInstance->consumeEnergy(*skill);
    }
    turnToSkillWithData(skill, move);
    return true;
}

void StateEvent::turnToSkillWithData(const SkilldataRow* row, const std::optional<MoveData>& move) {
    engine::check(row != nullptr, "StateEvent:turnToSkillWithData skillData is nil");
    // Must come before updateInfo, which reads the row for the cooldown and the damage rest, and
    // whose enter follows the skill pointer without a test.
    updateSkillData(*row);
    updateInfo(ROLESTATE_SKILL);

    const std::string& action = the<SkillDataMgr>().getRoleAction(row->skillId);
    bool isPlayed = false;
    if (row->armature.empty()) {
        mActor.skillArmatureInstance.showOriginArmature();
        isPlayed = mActor.playActionInstance.playMovementName(action);
    } else {
        // The separate armature performs the skill while the body itself is set to stand.
        mActor.playActionInstance.playMovementName(ROLEACTION_STAND);
        isPlayed = mActor.skillArmatureInstance.createArmature(row->armature, action);
    }
    // Without a movement nothing else would ever end it.
    mActor.skillActionInstance.endAfter(isPlayed ? row->time : row->time.value_or(0));
    mActor.skillActionInstance.skillStart(move);
}

void StateEvent::hitBack() {
    // The flag has to be up before the options are tried, because mayCutIn turns down the listed
    // skills while it is false.
    mActor.isHitBack = true;
    mActor.skillOptionInstance.turnToSkillWithOptionList();
}

void StateEvent::updateSkillData(const SkilldataRow& row) {
    mActor.skillId = row.skillId;
    // The whole record is replaced, so the level factors of an earlier skill cannot linger when
    // this one has no entry below. Only a pointer to the row is kept, so the row must outlive the
    // skill.
    mActor.skillData = {.skill = &row};
    // The levels are the hero's, whoever uses the skill.
    const auto& factors = the<CacheSkillQuickSet>().getSkillLevelHurtRatio();
    if (const auto found = factors.find(row.skillId); found != factors.end()) {
        mActor.skillData.levelHurtRatio = found->second.hurtRatio;
        mActor.skillData.fixed_hurt = found->second.fixedHurt;
    }
    mActor.skillWeight = StateMgr::getSkillWeight(&row);
    mActor.hitPause = row.pauseHitTime;
    mActor.beHitPause = row.pauseBeHitTime;
}

// A body that hurts by itself goes back to the row that it hurts by.
void StateEvent::leaveSkillData() {
    const auto& rest = mActor.damageCDInstance;
    const bool hurtsByItself = rest && rest->cdType() == DAMAGECDTYPE::ALWAYS;
    // An empty skillId shows that no skill has to be left, so the data such a body hurts by stays
    // untouched.
    if (hurtsByItself && mActor.skillId.empty()) return;
    cleanSkillData();
    if (hurtsByItself) mActor.updateFlyprop();
}

void StateEvent::cleanSkillData() {
    mActor.skillId.clear();
    mActor.skillData = {};
    mActor.skillWeight = StateMgr::MinWeight;
    mActor.hitPause.reset();
    mActor.beHitPause.reset();
}

// Being hit

bool StateEvent::turnToBeHit(Entity& attacker, BoxAttackType type, std::optional<double> pause) {
    if (!attacker.skillData) return false;
    mActor.skillOptionInstance.cleanViscouseSkillData();

    auto reaction = mKnockBack.choose(attacker, type);
    // Without a reaction the actor is brought back to his own armature and to standing, yet the
    // answer is false because he was not thrown.
    if (!reaction) {
        mActor.skillArmatureInstance.showOriginArmature();
        turnTo(ROLESTATE_STAND, true);
        return false;
    }
    // Both tests come before updateInfo, so a hit that is refused here leaves the present state in
    // force.
    if (!the<StateMgr>().isForceStateValid(mActor.state, reaction->state)) return false;
    if (!mKnockBack.launch(*reaction, attacker)) return false;

    // The move goes along because updateInfo decides by it whether the armature's display is
    // stopped too.
    updateInfo(reaction->state, reaction->move);
    mActor.beHitActionInstance.start(reaction->state, reaction->move, pause, KnockBack::MoveTag);
    mActor.resetLeaveFightTime();
    return true;
}

bool StateEvent::isTurnToBeHitSuccess(BoxAttackType type) const {
    // True only if every movement named exists. A float, for example, needs its own three and the
    // three of getsUp, six in all.
    const auto has = [this](auto... movements) { return (mActor.isExistAction(movements) && ...); };
    const auto getsUp = [&] { return has(ROLEACTION_BOUNCE, ROLEACTION_LAY, ROLEACTION_CLIMBUP); };
    switch (type) {
        case BOX_ATTTYPE_NORMAL: return mActor.beHitCount > 0;
        case BOX_ATTTYPE_FELL: return has(ROLEACTION_BEHITDOWN) && getsUp();
        case BOX_ATTTYPE_FLOAT:
            return has(ROLEACTION_BEHITUP, ROLEACTION_BEHITHANG, ROLEACTION_BEHITDOWN) && getsUp();
        case BOX_ATTTYPE_FLY: return has(ROLEACTION_BEHITFLY) && getsUp();
        case BOX_ATTTYPE_FALL: return has(ROLEACTION_BEHITFALL);
        case BOX_ATTTYPE_RECLINE: return has(ROLEACTION_BEHITRECLINE);
    }
    return false;
}

// What follows a movement

void StateEvent::movementComplete(bool isLoop) {
    // No state has been entered yet, so nothing can follow.
    if (mActor.state.empty()) return;
    // Hit reactions are sequenced by their own component, which is not told whether the movement
    // loops.
    if (StateMgr::isBeHitSeriesState(mActor.state)) {
        mActor.beHitActionInstance.beHitSeriesComplete();
    } else {
        complete(isLoop);
    }
}

void StateEvent::complete(bool isLoop) {
    // A follower named by the tables comes before death and the end of a skill, and is taken even
    // after one pass of a loop.
    if (const std::string& next = the<StateMgr>().getNextState(mActor.state); !next.empty()) {
        turnTo(next);
    } else if (mActor.isDead()) {
        if (isDieAnimFinishedNeedRemove() && !mActor.isOtherDieArmature()) {
            mActor.stage().removeEntity(mActor.entityId);
        }
    } else if (StateMgr::isSkillState(mActor.state) && !isLoop) {
        mActor.skillActionInstance.skillEnd();
    }
}

// A cloned player is removed like a monster. Being off the stage or kept after death rules removal
// out for everyone.
bool StateEvent::isDieAnimFinishedNeedRemove() const {
    return mActor.isOnStage() && !mIsKeptAfterDeath &&
           (mActor.entityType != ENTITYTYPE::PLAYER || mActor.iSCloned);
}

// The change itself. Each step reads what those before it have left.

void StateEvent::updateInfo(std::string_view aim, const std::optional<MoveData>& move) {
    const StateMgr& states = the<StateMgr>();
    const bool isSkill = StateMgr::isSkillState(aim);

    // For a skill the data has just been filled in by the caller, and clearing it here would wipe
    // the new row.
    if (!isSkill) leaveSkillData();
    mActor.randomDirection = states.isRandomDirection(aim, mActor.skillData.skill);
    mActor.randomMove = states.isRandomMove(aim, mActor.skillData.skill);
    if (FightHud* hud = mActor.controls(); hud && states.isStopComboValid(aim))
        hud->removeOptions();
    // Compares the old state with the new one, so it must run before enter overwrites the old. On
    // the first entry there is nothing to stop.
    if (!mActor.state.empty() && states.isStopAllActions(mActor.state, aim)) {
        mActor.stopAllActions();
        if (StateMgr::isExistArmatureAction(move)) mActor.stopDisplay();
    }
    mActor.skillFrameInstance.updateFrameInfo(isSkill);
    mActor.hitRecordInstance.updateRecord();
    // A skill that is being left has had its id cleared above, so leaving it does not set its
    // cooldown again.
    mActor.skillCDInstance.setCD(mActor.skillId);
    updateDamageCD(aim);
    mActor.buffInfoInstance.removeFrameEventBuffs();
    mActor.moveActionInstance.reset();
    mActor.resumeEffects();
    mActor.resetSkillTrigger();
    enter(aim);
    if (!isSkill) mActor.skillActionSpecialInstance.skillLeft();
}

void StateEvent::updateDamageCD(std::string_view aim) {
    // A lasting rest survives every change of state except death. Any other is dropped and made
    // anew from the present skill, and a damageCD of 0 makes none.
    if (const auto& rest = mActor.damageCDInstance;
        rest && rest->cdType() == DAMAGECDTYPE::ALWAYS) {
        if (aim == ROLESTATE_DIE) mActor.destroyDamageCDInstance();
        return;
    }
    mActor.destroyDamageCDInstance();
    if (const SkilldataRow* skill = mActor.skillData.skill; skill && skill->damageCD > 0) {
        mActor.createDamageCDInstance(skill->damageCD, DAMAGECDTYPE::ONCE);
    }
}

void StateEvent::enter(std::string_view aim) {
    const bool isSkill = StateMgr::isSkillState(aim);
    const bool diesUnseen = aim == ROLESTATE_DIE && !mActor.isPlayDieAction;
    // Entering the same state again needs no switch of armature, except for hit reactions, which
    // may follow one another. A skill after a skill is switched by turnToSkillWithData.
    if ((aim != mActor.state && !diesUnseen) || StateMgr::isBeHitSeriesState(aim)) {
        mActor.skillArmatureInstance.showOriginArmature();
    }
    mActor.state = aim;
    mActor.stateWeight = the<StateMgr>().getStateWeight(aim);
    playStateSound();
    // Empty outside skills, false until the blow is struck and true after hitBack; mayCutIn tells
    // the three apart.
    mActor.isHitBack = isSkill ? std::optional(false) : std::nullopt;
    // A skill with an armature of its own is left out, as turnToSkillWithData creates that
    // armature afterwards. Outside skills the pointer may be null, so isSkill is tested first.
    if (!isSkill || mActor.skillData.skill->armature.empty()) {
        mActor.skillArmatureInstance.destroyArmature();
    }
}

// Reads the state already written by enter. The old sounds stop even if neither a monster's data
// nor a hero's row supplies a new one.
void StateEvent::playStateSound() const {
    SoundMgr& sound = the<SoundMgr>();
    sound.stopAllSoundByEntity(mActor.entityId);
    if (mActor.monsterData != nullptr) {
        sound.playerSoundByEntityState(mActor.entityId, mActor.monsterData->sound, mActor.state);
    } else if (const CreateRoleRow* hero = the<Tables>().TB_createRole.find(mActor.professionId)) {
        sound.playerSoundByEntityState(mActor.entityId, hero->sound, mActor.state, mActor.volume());
    }
}

}  // namespace game

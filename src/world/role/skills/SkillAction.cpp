/*
 * Runs what belongs to the beginning and the end of a skill, around the animation that is played
 * elsewhere. skillStart sets off the movement, triggers, passives and sound of the current row.
 * skillEnd, which endAfter can also bring about by a timer, cleans up, looks for a skill to go on
 * with and otherwise lets the actor recover.
 */
#include "src/world/role/skills/SkillAction.h"

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/role/Actor.h"

using engine::the;
using engine::Value;
namespace act = engine::act;

namespace game {

namespace {

constexpr std::int64_t SkillEndTag = 101;

void trace(const char* what, const Actor& actor) {
    if (!engine::log::isDebug()) return;
    engine::log::debug(std::string(what) + " " + actor.shownName.value_or("") + " " +
                       actor.skillId);
}

}  // namespace

void SkillAction::endAfter(std::optional<double> seconds) {
    // The old timer goes first, so at most one is pending, and a call without a time just cancels
    // it.
    mActor.stopAction(SkillEndTag);
    if (!seconds) return;
    mActor.runAction(act::sequence(act::wait(*seconds), act::call([this] { skillEnd(); })),
                     SkillEndTag);
}

void SkillAction::skillStart(const std::optional<MoveData>& move) {
    // The current row must be set, since it is dereferenced unchecked; skillEnd does tolerate a
    // missing one.
    const SkilldataRow& skill = *mActor.skillData.skill;
    trace("skillStart", mActor);
    mActor.resetLeaveFightTime();
    // A move handed in takes precedence over the one in the row.
    mActor.moveActionInstance.runMoveAction(move ? move : skill.move);
    mActor.skillActionSpecialInstance.skillStartCheck(skill);
    mActor.checkSkillTrigger(SKILL_TRIGGER_TARGET::SKILL);
    mActor.checkPassiveSkill(PASSIVE_SKILL_TYPE::SKILL);
    // A blow that is broken off before it falls makes no sound. What is thrown already falls.
    const auto isStillDue = [actor = engine::Weak<Actor>(&mActor), &skill,
                             isDone = mActor.skillFrameInstance.isDone()] {
        // The actor is tested first, as he may be gone when this is asked. isDone was fetched at
        // the start of this skill, so it can be read after another row has become current.
        return actor && (*isDone || actor->skillData.skill == &skill);
    };
    the<SoundMgr>().playerSouncById(mActor.entityId, skill.soundId, mActor.volume(), isStillDue);
}

void SkillAction::skillEnd() {
    const SkilldataRow* skill = mActor.skillData.skill;
    if (skill == nullptr) return;
    trace("skillEnd", mActor);
    mActor.skillFrameInstance.skillEnded();
    mActor.resetLeaveFightTime();
    mActor.isHitBack.reset();
    the<SoundMgr>().stopSoundById(mActor.entityId, skill->soundId);
    mActor.skillOptionInstance.recordViscousSkillWhenSkillEnd();

    SkillActionSpecial& special = mActor.skillActionSpecialInstance;
    // The order is the priority: the first call that succeeds keeps the later ones from being
    // tried.
    if (special.enterToSkill(skill->nextPart) || special.skillEndCheck(*skill) ||
        mActor.skillOptionInstance.turnToSkillWithOptionList()) {
        return;
    }
    recover(*skill);
}

void SkillAction::recover(const SkilldataRow& skill) {
    mActor.turnTo(ROLESTATE_HITSTOP);
    if (const auto& other = skill.otherSkillCD) {
        mActor.skillCDInstance.setCD(other->skill, false, other->seconds);
    }
    // Pushed last, when the actor has been turned to HITSTOP and the other skill's cooldown is
    // set.
    the<NotifyMgr>().push(fight::SkillEnded, Value::table({{"entityId", mActor.entityId}}));
}

}  // namespace game

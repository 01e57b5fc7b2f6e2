#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "src/tables/Tables.h"

namespace game {

class Actor;
class Entity;
class Ultimate;
struct EventFormatTable;
struct HitOutcome;

/// Where a skill is entered with targets, and what plain skills lack: a dash to the first target, a
/// marker on it, a chase after it, a follow-up chosen by who stands where, and the ultimates.
class SkillActionSpecial {
public:
    explicit SkillActionSpecial(Actor& actor);
    ~SkillActionSpecial();

    /// Aims at the targets of the last skill. Whether the skill has started.
    bool enterToSkill(const std::string& skillId);
    bool enterToSkill(const std::string& skillId, const std::vector<Entity*>& targets);
    /// The parts of a skill that is pressed neither turn nor dash to whom he aimed at before, in an
    /// auto-fight.
    void aimAtNobody();
    /// A press aims at nobody, and after a dash the enemy may be behind: then he turns to him,
    /// unless somebody stands ahead within the skill's reach, or it leads through whoever does.
    void faceWhomItReaches(const SkilldataRow& skill);
    /// Whether the running skill dashes to this one or marks it.
    bool isLockedOn(const Entity& target) const;

    // What the actor tells it
    void skillStartCheck(const SkilldataRow& skill);
    /// Whether the ending skill has chosen a follow-up that has started.
    bool skillEndCheck(const SkilldataRow& skill);
    /// Its state has changed to something that is no skill.
    void skillLeft();
    /// It is not there any more: nothing may wait for it.
    void actorLeft();
    void skillFrameCallBack(const EventFormatTable& event);
    /// Whether an ultimate keeps the outcome for its end.
    bool deferHit(const Entity& victim, const HitOutcome& outcome);
    /// The chase.
    void update(double seconds);

    /// Asks the row's questions one after the other; empty when they lead to no skill.
    std::string findSpecialSkillId(const SkilldataRow& skill) const;

private:
    Entity* firstTarget() const;
    std::optional<MoveData> dashOf(const SpecialSkill& special);
    std::optional<MoveData> GetPosToPos(double value, bool isSpeed);
    bool isEnemyIn(const engine::Rect& area) const;
    bool isChasing() const;
    void ShowTipsEffect(const ScaledEffect& marker, const Entity& target);
    void showTipsEffectOver();

    Actor& mActor;
    /// Measured by one skill, for a later one.
    std::optional<MoveData> mSavedDash;
    engine::Weak<engine::Node> mMarker;
    double mChaseTime = 0;
    /// The latest, which may outlast its skill.
    std::unique_ptr<Ultimate> mUltimate;
};

}  // namespace game

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/armature/Armature.h"
#include "src/tables/Ultimates.h"
#include "src/world/entity/SkillValid.h"
#include "src/world/role/skills/WorldFreeze.h"

namespace game {

class Actor;
class Entity;
struct EventFormatTable;
struct SkilldataRow;
struct UltimateStep;

/// One use of an ultimate. Its hits land as usual, but their damage is kept. At the caster's frame
/// "pause" the world freezes and an armature as large as the screen plays, whose frames "no1" to
/// "no3" throw the victims about; when it has ended the world goes on, and each victim takes the
/// last hit that was kept for him.
///
/// The first ultimate of a profession freezes the caster too and shows its armature at once. With
/// the second he goes on alone in the frozen world, and the armature comes at his frame "no1".
/// However either is cut short, the world thaws and no hit is lost.
class Ultimate : public engine::Owner {
public:
    Ultimate(Actor& caster, const SkilldataRow& skill, const UltimateSkill& kind);

    /// False once its skill is over: such a hit is nothing of its own.
    bool keepHit(const Entity& victim, const HitOutcome& outcome);
    void casterFrameEvent(const EventFormatTable& event);
    /// The caster has gone on to something else. An armature that is playing still plays to its
    /// end.
    void skillEnded();
    /// Ends whatever is under way, and hands out the hits that were kept.
    void finish();

private:
    struct KeptHit {
        std::string victimId;
        HitOutcome outcome;
    };

    bool isCastByHero() const;
    bool checkIsHitDst();
    std::vector<Actor*> victims() const;
    void finalSkillStart();
    void finalSkillEnd();
    bool playOtherArmature();
    void armatureFrameCallBack(const EventFormatTable& event);
    void dstRunMoveAction(int number);
    void reSetDstAction(Actor& victim) const;

    Actor& mCaster;
    const SkilldataRow& mSkill;
    const UltimateSkill& mKind;
    bool mIsSkillRunning = true;
    bool mHasFrozen = false;
    bool mHasThrown = false;
    std::vector<std::string> mCurrentAims;
    std::vector<KeptHit> mKeptHits;
    std::optional<WorldFreeze> mFreeze;
    engine::Weak<engine::Armature> mOtherArmature;
};

}  // namespace game

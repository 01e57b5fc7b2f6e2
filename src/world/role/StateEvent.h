#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "src/world/role/reactions/KnockBack.h"

namespace game {

class Actor;
class Entity;

/// An actor's state machine. Every change of state goes through it, and it brings all the other
/// components into line with the new one. It keeps no rules of its own: what may follow what, and
/// what a state plays, stands in the designers' tables. A refusal changes nothing.
class StateEvent {
public:
    explicit StateEvent(Actor& actor) : mActor(actor) {}

    const std::string& getCurState() const;
    /// Whether it is in that state now. Skills and falls are not entered this way. One without hit
    /// points dies when he would stand, and goes when he would get up.
    bool turnTo(std::string_view aim, bool isForced = false);

    /// The row of the skill when it may start now.
    const SkilldataRow* isTurnToSkillValid(const std::string& skillId, bool showsTips = false);
    /// Pays for the skill and starts it, with `move` in place of its own.
    bool turnToSkill(const std::string& skillId, const std::optional<MoveData>& move = {});
    /// The same without any test or cost.
    void turnToSkillWithData(const SkilldataRow* row, const std::optional<MoveData>& move = {});
    /// The blow is struck: from now on the skills that its row names may cut in.
    void hitBack();

    /// Whether the hit has thrown the actor into a reaction.
    bool turnToBeHit(Entity& attacker, BoxAttackType type, std::optional<double> pause);
    /// Whether the armature has all the movements of that reaction.
    bool isTurnToBeHitSuccess(BoxAttackType type) const;

    /// A movement of the body or of the skill armature has ended, or one pass of a loop.
    void movementComplete(bool isLoop);
    /// Goes on to whatever follows the present state.
    void complete(bool isLoop = false);
    /// Players lie where they have fallen; all others go.
    bool isDieAnimFinishedNeedRemove() const;
    void keepAfterDeath() { mIsKeptAfterDeath = true; }

    /// Enters the state without asking and without playing anything.
    void updateInfo(std::string_view aim, const std::optional<MoveData>& move = {});

private:
    bool turnDeadTo(std::string_view aim);
    /// To whoever steers him.
    void tellWhatKeepsHim() const;
    bool mayCutIn(const SkilldataRow& skill) const;
    void updateSkillData(const SkilldataRow& row);
    void leaveSkillData();
    void cleanSkillData();
    void updateDamageCD(std::string_view aim);
    void enter(std::string_view aim);
    void playStateSound() const;

    Actor& mActor;
    KnockBack mKnockBack{mActor};
    bool mIsKeptAfterDeath = false;
};

}  // namespace game

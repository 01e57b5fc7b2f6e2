#pragma once

#include <optional>
#include <string_view>
#include <unordered_map>

#include "src/base/global.h"
#include "src/tables/Tables.h"

namespace game {

/// What a kind of attack does to whom it meets.
struct BeHit {
    std::string_view state;
    /// Nothing when the attack's row has no way for that kind.
    std::optional<MoveData> move;
};

/// Answers from the designers' tables which state of a role may follow which, what it plays and how
/// heavy it is. States are the `ROLESTATE_` texts; a role that has none yet has the empty one. A
/// state or a pair of states without a row stops the call, except in the two getters of rows.
class StateMgr {
public:
    /// Of whoever has no state, or no skill.
    static constexpr int MinWeight = -99999;

    explicit StateMgr(const Tables& tables = engine::the<Tables>());

    const RoleStateRow* getRoleState(std::string_view state) const;
    const RoleStateRelationRow* getRoleStateRelation(std::string_view state,
                                                     std::string_view aim) const;

    /// Any state may be the first.
    bool isStateValid(std::string_view state, std::string_view aim) const;
    bool isForceStateValid(std::string_view state, std::string_view aim) const;
    bool isStopAllActions(std::string_view state, std::string_view aim) const;
    /// Whether entering `aim` forgets the buttons that were pressed ahead.
    bool isStopComboValid(std::string_view aim) const;
    /// What follows when the state's movement ends; empty for nothing.
    const std::string& getNextState(std::string_view state) const;
    const std::string& getActionByState(std::string_view state) const;
    /// Whether the stick moves the role, and whether it turns it. In a skill, the skill says.
    bool isRandomMove(std::string_view state, const SkilldataRow* skill) const;
    bool isRandomDirection(std::string_view state, const SkilldataRow* skill) const;

    int getStateWeight(std::string_view state) const;
    static int getSkillWeight(const SkilldataRow* row) { return row ? row->weight : MinWeight; }
    static int getFlypropWeight(const FlypropRow* row) { return row ? row->weight : MinWeight; }
    static bool isHitPriority(int attackerWeight, int targetWeight) {
        return targetWeight <= attackerWeight;
    }

    /// Nothing for what is no `BoxAttackType`.
    static std::optional<BeHit> getStateAndMoveData(const SkilldataRow& skill, int attackType);
    static std::optional<BeHit> getStateAndMoveData(const FlypropRow& prop, int attackType);
    /// How a hit combines with the one that its victim still flies from; nothing when it does not.
    const BeHitStateMoveDataFixRow* getSuperposition(int previousType, int newType) const;
    /// Whether the way names a height, be it 0.
    static bool isExistArmatureAction(const std::optional<MoveData>& move) {
        return move && move->distance.z;
    }

    /// "behit", also with a number behind it.
    static bool isBeHitState(std::string_view state);
    static bool isBeHitFellState(std::string_view state) { return state == ROLESTATE_BEHITFELL; }
    static bool isBeHitFlyState(std::string_view state) { return state == ROLESTATE_BEHITFLY; }
    static bool isBeHitFloatState(std::string_view state) { return state == ROLESTATE_BEHITFLOAT; }
    /// Any of these four; falling and reclining are not among them.
    static bool isBeHitSeriesState(std::string_view state);
    static bool isSkillState(std::string_view state) { return state == ROLESTATE_SKILL; }

private:
    struct State {
        const RoleStateRow* row = nullptr;
        std::unordered_map<std::string_view, const RoleStateRelationRow*> towards;
    };

    const RoleStateRow& row(std::string_view state) const;
    const RoleStateRelationRow& relation(std::string_view state, std::string_view aim) const;

    const Tables& mTables;
    std::unordered_map<std::string_view, State> mStates;
};

}  // namespace game

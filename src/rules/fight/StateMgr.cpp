/*
 * Indexes the role state and relation tables once, so that each question about a state or a pair
 * of states is answered by hash lookups instead of a walk through the rows. The two public getters
 * of rows answer null for what is not there; the rules built on them go through `row` and
 * `relation`, which throw instead. Separately, the kind of an attack is turned into the state and
 * the way of its victim.
 */
#include "src/rules/fight/StateMgr.h"

#include <string>

#include "engine/base/Errors.h"

namespace game {

namespace {

/// Skills and projectiles name their ways alike.
template <class Row>
std::optional<BeHit> beHitOf(const Row& row, int attackType) {
    // Each kind picks the state and the column of the same row that belong together: a
    // `BOX_ATTTYPE_FLY` attack gives `ROLESTATE_BEHITFLY` with `beHitFlyMove`. That way may itself
    // be empty while the state still holds.
    switch (attackType) {
        case BOX_ATTTYPE_NORMAL: return BeHit{ROLESTATE_BEHIT, row.beHitMove};
        case BOX_ATTTYPE_FELL: return BeHit{ROLESTATE_BEHITFELL, row.beHitFellMove};
        case BOX_ATTTYPE_FLOAT: return BeHit{ROLESTATE_BEHITFLOAT, row.beHitFloatMove};
        case BOX_ATTTYPE_FLY: return BeHit{ROLESTATE_BEHITFLY, row.beHitFlyMove};
        case BOX_ATTTYPE_FALL: return BeHit{ROLESTATE_BEHITFALL, row.beHitFallMove};
        case BOX_ATTTYPE_RECLINE: return BeHit{ROLESTATE_BEHITRECLINE, row.beHitReclineMove};
        default: return std::nullopt;
    }
}

}  // namespace

// The index points into the rows, so the tables must outlive this object and their rows must stay
// where they are.
StateMgr::StateMgr(const Tables& tables) : mTables(tables) {
    for (const RoleStateRow& row : tables.TB_role_state) mStates[row.state].row = &row;
    // A state that only a relation names gets an entry here too, with a null `row`. `getRoleState`
    // then answers null for it, as for an unknown state.
    for (const RoleStateRelationRow& row : tables.TB_role_state_relation) {
        mStates[row.state].towards[row.aim_state] = &row;
    }
}

const RoleStateRow* StateMgr::getRoleState(std::string_view state) const {
    const auto found = mStates.find(state);
    return found == mStates.end() ? nullptr : found->second.row;
}

// Looks up the current state first and the wanted one second. The direction counts: a row from one
// state to another says nothing about the way back.
const RoleStateRelationRow* StateMgr::getRoleStateRelation(std::string_view state,
                                                           std::string_view aim) const {
    const auto from = mStates.find(state);
    if (from == mStates.end()) return nullptr;
    const auto found = from->second.towards.find(aim);
    return found == from->second.towards.end() ? nullptr : found->second;
}

// Turns a missing row into an exception, so that its callers can read a column without a null
// check.
const RoleStateRow& StateMgr::row(std::string_view state) const {
    const RoleStateRow* found = getRoleState(state);
    if (found == nullptr) throw engine::Error("there is no role state " + std::string(state));
    return *found;
}

const RoleStateRelationRow& StateMgr::relation(std::string_view state, std::string_view aim) const {
    const RoleStateRelationRow* found = getRoleStateRelation(state, aim);
    if (found == nullptr) {
        throw engine::Error("nothing says whether the role state " + std::string(aim) +
                            " may follow " + std::string(state));
    }
    return *found;
}

// The empty state is tested first because it needs no relation row; without that, a role's first
// state would throw.
bool StateMgr::isStateValid(std::string_view state, std::string_view aim) const {
    return state.empty() || relation(state, aim).change_valid;
}

bool StateMgr::isForceStateValid(std::string_view state, std::string_view aim) const {
    return state.empty() || relation(state, aim).force_change_valid;
}

// Unlike the two checks above, the empty state gives false here: where no state came before,
// nothing is to be stopped.
bool StateMgr::isStopAllActions(std::string_view state, std::string_view aim) const {
    return !state.empty() && relation(state, aim).stop_action;
}

bool StateMgr::isStopComboValid(std::string_view aim) const {
    return row(aim).stop_combo;
}

const std::string& StateMgr::getNextState(std::string_view state) const {
    return row(state).next_state;
}

// An empty action throws just as a missing row does, so a caller never gets an empty name.
const std::string& StateMgr::getActionByState(std::string_view state) const {
    const std::string& action = row(state).action;
    if (action.empty()) throw engine::Error("状态" + std::string(state) + "没有对应动作");
    return action;
}

// In the skill state the role's own row is not consulted. A null skill there means no movement,
// not an error.
bool StateMgr::isRandomMove(std::string_view state, const SkilldataRow* skill) const {
    return isSkillState(state) ? skill != nullptr && skill->stick : row(state).stick;
}

bool StateMgr::isRandomDirection(std::string_view state, const SkilldataRow* skill) const {
    return isSkillState(state) ? skill != nullptr && skill->direction : row(state).direction;
}

// The empty state weighs -99999, so against an attacker of weight 0 `isHitPriority` compares
// -99999 <= 0 and lets the hit through.
int StateMgr::getStateWeight(std::string_view state) const {
    return state.empty() ? MinWeight : row(state).weight;
}

std::optional<BeHit> StateMgr::getStateAndMoveData(const SkilldataRow& skill, int attackType) {
    return beHitOf(skill, attackType);
}

std::optional<BeHit> StateMgr::getStateAndMoveData(const FlypropRow& prop, int attackType) {
    return beHitOf(prop, attackType);
}

// The key is both numbers written one after another, the earlier hit first: 2 followed by 4 asks
// for "24", while 4 followed by 2 asks for "42".
const BeHitStateMoveDataFixRow* StateMgr::getSuperposition(int previousType, int newType) const {
    return mTables.TB_beHitState_moveData_fix.find(std::to_string(previousType) +
                                                   std::to_string(newType));
}

// Accepts "behit" and "behit12" but not "behitfall", whose "f" is no digit. For the bare word the
// search starts at its end and finds nothing, which counts as a match.
bool StateMgr::isBeHitState(std::string_view state) {
    constexpr std::string_view beHit = ROLESTATE_BEHIT;
    return state.starts_with(beHit) &&
           state.find_first_not_of("0123456789", beHit.size()) == std::string_view::npos;
}

bool StateMgr::isBeHitSeriesState(std::string_view state) {
    return isBeHitState(state) || isBeHitFellState(state) || isBeHitFlyState(state) ||
           isBeHitFloatState(state);
}

}  // namespace game

#pragma once

#include <map>
#include <string>
#include <vector>

namespace game {

// What a player can do in a fight, from what he has learned and wears. Learned skills come as a map
// of class to level (the own role's) or as rows of the skill book (other players').

/// Rows of TB_skilldata. Ultimates are not among them.
std::vector<std::string> getInitiativeSkillWithHashTable(const std::map<int, int>& levels);
std::vector<std::string> getInitiativeSkillWithArray(const std::vector<int>& rows);

/// The same of the own role.
std::vector<std::string> getCurrentPlayerInitiativeSkill();
/// Rows of TB_passiveSkillData, see `getPassiveSkill`.
std::vector<std::string> getCurrentPlayerPassiveSkill();

}  // namespace game

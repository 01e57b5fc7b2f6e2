#pragma once

#include <map>
#include <string>
#include <vector>

#include "src/rules/items/ItemRecord.h"

namespace game {

// What a player can do in a fight, from what he has learned and wears. Learned skills come as a map
// of class to level (the own role's) or as rows of the skill book (other players').

/// Rows of TB_skilldata. Ultimates are not among them.
std::vector<std::string> getInitiativeSkillWithHashTable(const std::map<int, int>& levels);
std::vector<std::string> getInitiativeSkillWithArray(const std::vector<int>& rows);

/// Rows of TB_passiveSkillData.
std::vector<std::string> getPassiveSkillWithHashTable(const std::map<int, int>& levels);
std::vector<std::string> getPassiveSkillWithArray(const std::vector<int>& rows);
/// Those that the worn pieces are strengthened far enough for.
std::vector<std::string> getPassiveSkillWithEquipment(const std::map<int, ItemRecord>& worn);
/// Another player's: first those that he has learned, then those of his equipment.
std::vector<std::string> getPassiveSkill(const std::vector<int>& rows,
                                         const std::map<int, ItemRecord>& worn);

/// The same of the own role.
std::vector<std::string> getCurrentPlayerInitiativeSkill();
std::vector<std::string> getCurrentPlayerPassiveSkill();

}  // namespace game

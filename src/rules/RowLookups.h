#pragma once

#include <string>

namespace game {

/// The armature of a profession: as it looks in towns, or as it fights. Empty without such a
/// profession.
std::string getPlayerArmatureIdByProfessionId(int professionId, bool isTownLook);
/// Seconds until the skill can be used again; 0 for an unknown one.
double getSkillCDByExcel(const std::string& skillId);

}  // namespace game

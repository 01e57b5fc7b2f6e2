#pragma once

#include <string>

#include "src/tables/Tables.h"

namespace game {

// Questions to the tables that may name a row which is not there, each with its harmless answer.

/// The armature of a profession: as it looks in towns, or as it fights. Empty without such a
/// profession.
std::string getPlayerArmatureIdByProfessionId(int professionId, bool isTownLook);
/// Seconds until the skill can be used again; 0 for an unknown one.
double getSkillCDByExcel(const std::string& skillId);
/// A soul that the server speaks of. It may be newer than the tables: then the console says so and
/// there is nothing.
const SoulRow* getSoul(int soulId);

}  // namespace game

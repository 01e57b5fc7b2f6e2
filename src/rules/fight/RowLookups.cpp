/*
 * Looks up single rows by id in the shared tables and replaces a missing row with an empty text, 0
 * or a null pointer.
 */
#include "src/rules/fight/RowLookups.h"

#include "engine/base/Log.h"

using engine::the;

namespace game {

std::string getPlayerArmatureIdByProfessionId(int professionId, bool isTownLook) {
    const auto* profession = the<Tables>().TB_createRole.find(professionId);
    if (profession == nullptr) return "";
    return std::string(isTownLook ? profession->armature : profession->armatureFight);
}

double getSkillCDByExcel(const std::string& skillId) {
    const auto* skill = the<Tables>().TB_skilldata.find(skillId);
    return skill != nullptr ? skill->skillCDTime : 0;
}

// The row still belongs to the tables, and callers have to test for null before using it.
const SoulRow* getSoul(int soulId) {
    const SoulRow* soul = the<Tables>().TB_soul.find(soulId);
    if (soul == nullptr) engine::log::complain("no soul has the id " + std::to_string(soulId));
    return soul;
}

}  // namespace game

/*
 * Finds passive skills by way of the skill book and of worn equipment, and decides by chance
 * whether one acts. The lists hold ids, not rows, and an id that comes from two sources appears
 * twice.
 */
#include "src/rules/fight/Passives.h"

#include "engine/base/Log.h"

namespace game {

const PassiveSkillDataRow* passiveOfSkillRow(const Tables& tables, int row) {
    const SkillLevRow* skill = tables.TB_skill_lev.find(row);
    // Both columns have to say passive; other rows are turned away without a log entry, unlike a
    // passive one whose data is missing.
    if (skill == nullptr || skill->skill_type != SkillLevRow::Skill_typeIs::passive ||
        skill->skillTableType != SkillLevRow::SkillTableTypeIs::passive) {
        return nullptr;
    }
    const PassiveSkillDataRow* passive = tables.TB_passiveSkillData.find(skill->skillDataID);
    if (passive == nullptr) {
        engine::log::debug("CacheSkill:isPassiveSkill 被动技能为nil id=" + std::to_string(row));
    }
    return passive;
}

std::vector<std::string> getPassiveSkill(const Tables& tables, const std::vector<int>& rows,
                                         const std::map<int, ItemRecord>& worn) {
    std::vector<std::string> ids;
    for (const int row : rows) {
        if (const PassiveSkillDataRow* passive = passiveOfSkillRow(tables, row)) {
            ids.push_back(passive->skillId);
        }
    }
    for (const auto& [slot, item] : worn) {
        const EquipmentRow* piece = tables.TB_equipment.find(item.itemID);
        if (piece == nullptr) continue;
        for (const auto& [level, skill] : piece->skill_id_list) {
            // One piece can give several skills: strengthened to 5, it gives those of levels 3 and
            // 5 but not that of 8.
            if (item.itemStr >= level) ids.push_back(skill);
        }
    }
    return ids;
}

bool actsThisTime(const PassiveSkillDataRow& passive, engine::Random& chance) {
    // At 100 no number is drawn, so the random sequence moves on just for other values.
    return passive.startProbability == 100 || chance.whole(1, 100) < passive.startProbability;
}

}  // namespace game

/*
 * Turns learned skills and worn equipment into lists of skill data ids, active and passive apart.
 * Level maps are first converted to row numbers, so the map and array forms share one path through
 * skillsOfKind(). The functions for the current player feed in the skills from CacheSkill and the
 * pieces from DTRole.
 */
#include "src/state/role/PlayerSkills.h"

#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/tables/Tables.h"

namespace game {

using engine::the;

namespace {

// A row number is the class plus the level: class 1200 at level 3 gives row 1203. The sum is made
// in 64 bits, and a row that doesn't fit an int is left out instead of overflowing.
std::vector<int> rowsOfLevels(const std::map<int, int>& levels) {
    std::vector<int> rows;
    for (const auto& [skillClass, level] : levels) {
        const std::int64_t row = std::int64_t{skillClass} + level;
        if (std::in_range<int>(row)) rows.push_back(static_cast<int>(row));
    }
    return rows;
}

// Keeps the order of the rows and drops those that `isOfKind` turns down, so the result may be
// shorter than the input.
std::vector<std::string> skillsOfKind(const std::vector<int>& rows,
                                      CacheSkill::Kind (*isOfKind)(int, bool)) {
    std::vector<std::string> ids;
    for (const int row : rows) {
        const CacheSkill::Kind kind = isOfKind(row, false);
        if (kind.isSo) ids.push_back(kind.skillDataID);
    }
    return ids;
}

}  // namespace

std::vector<std::string> getInitiativeSkillWithHashTable(const std::map<int, int>& levels) {
    return getInitiativeSkillWithArray(rowsOfLevels(levels));
}

std::vector<std::string> getInitiativeSkillWithArray(const std::vector<int>& rows) {
    return skillsOfKind(rows, CacheSkill::isInitiativeSkill);
}

std::vector<std::string> getPassiveSkillWithHashTable(const std::map<int, int>& levels) {
    return getPassiveSkillWithArray(rowsOfLevels(levels));
}

std::vector<std::string> getPassiveSkillWithArray(const std::vector<int>& rows) {
    return skillsOfKind(rows, CacheSkill::isPassiveSkill);
}

std::vector<std::string> getPassiveSkillWithEquipment(const std::map<int, ItemRecord>& worn) {
    std::vector<std::string> ids;
    for (const auto& [slot, item] : worn) {
        const EquipmentRow* piece = the<Tables>().TB_equipment.find(item.itemID);
        if (piece == nullptr) continue;
        for (const auto& [level, skill] : piece->skill_id_list) {
            // Every threshold reached counts, not just the highest: strength 10 with entries at 5,
            // 10 and 15 gives the first two skills.
            if (item.itemStr >= level) ids.push_back(skill);
        }
    }
    return ids;
}

std::vector<std::string> getPassiveSkill(const std::vector<int>& rows,
                                         const std::map<int, ItemRecord>& worn) {
    std::vector<std::string> ids = getPassiveSkillWithArray(rows);
    // The ids can be moved because the list is a temporary of this loop. Nothing is filtered, so a
    // skill that is both learned and given by a piece appears twice.
    for (std::string& id : getPassiveSkillWithEquipment(worn)) ids.push_back(std::move(id));
    return ids;
}

std::vector<std::string> getCurrentPlayerInitiativeSkill() {
    return getInitiativeSkillWithHashTable(the<CacheSkill>().getAllSkillData());
}

std::vector<std::string> getCurrentPlayerPassiveSkill() {
    return getPassiveSkill(rowsOfLevels(the<CacheSkill>().getAllSkillData()),
                           the<DTRole>().mBodyGrid);
}

}  // namespace game

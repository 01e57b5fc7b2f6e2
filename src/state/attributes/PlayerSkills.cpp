/*
 * Turns learned skills into rows of the skill book and picks from them the ids that `CacheSkill`
 * marks with `isSo`. The map form and the own role's form both end in the array form; the passive
 * list passes the same rows on to `getPassiveSkill`, together with what the role wears.
 */
#include "src/state/attributes/PlayerSkills.h"

#include "src/rules/fight/Passives.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/tables/Tables.h"

namespace game {

using engine::the;

namespace {

std::vector<int> rowsOfLevels(const std::map<int, int>& levels) {
    std::vector<int> rows;
    for (const auto& [skillClass, level] : levels) {
        // A class of 1200 at level 3 is row 1203. The sum is made in 64 bits because two large
        // ints could overflow; a row that no int can hold is left out.
        const std::int64_t row = std::int64_t{skillClass} + level;
        if (std::in_range<int>(row)) rows.push_back(static_cast<int>(row));
    }
    return rows;
}

}  // namespace

std::vector<std::string> getInitiativeSkillWithHashTable(const std::map<int, int>& levels) {
    return getInitiativeSkillWithArray(rowsOfLevels(levels));
}

std::vector<std::string> getInitiativeSkillWithArray(const std::vector<int>& rows) {
    std::vector<std::string> ids;
    for (const int row : rows) {
        const CacheSkill::Kind kind = CacheSkill::isInitiativeSkill(row, false);
        if (kind.isSo) ids.push_back(kind.skillDataID);
    }
    return ids;
}

std::vector<std::string> getCurrentPlayerInitiativeSkill() {
    return getInitiativeSkillWithHashTable(the<CacheSkill>().getAllSkillData());
}

std::vector<std::string> getCurrentPlayerPassiveSkill() {
    return getPassiveSkill(the<Tables>(), rowsOfLevels(the<CacheSkill>().getAllSkillData()),
                           the<DTRole>().mBodyGrid);
}

}  // namespace game

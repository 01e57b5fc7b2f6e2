#include <algorithm>
#include <cmath>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

std::string percentText(double factor) {
    return std::to_string(std::lround(factor * 100)) + "%";
}

/// The factor of each projectile that the blow lets loose.
std::set<double> projectilesOf(const Tables& tables, const SkilldataRow& blow) {
    std::set<double> factors;
    for (const SkillsDataRow& figure : tables.SkillsData) {
        if (!figure.skills.contains(blow.name)) continue;
        for (const auto& [_, spawns] : figure.skills.at(blow.name).components) {
            for (const ComponentSpawn& spawn : spawns) {
                const auto* prop = tables.TB_flyprop.find(engine::Key("2500" + spawn.id).whole());
                if (prop != nullptr && !spawn.isEffect) factors.insert(prop->hurt_number);
            }
        }
    }
    return factors;
}

void checkWhatIsSaid(Content& content, const SkillLevRow& row, const SkilldataRow& skill) {
    const auto expect = [&](bool holds, const std::string& what) {
        content.expect(holds, "TB_skill_lev", row.id, what);
    };
    const auto expectSaid = [&](std::size_t line, const std::string& words) {
        expect(line < row.skillTxt.size() && row.skillTxt[line].find(words) != std::string::npos,
               "line " + std::to_string(line + 1) + " of skillTxt should say " + words);
    };
    const SkillCost cost = skill.skillConsume.value_or(SkillCost{});
    expect(row.CD_time == skill.skillCDTime, "CD_time is not the skillCDTime of " + skill.skillId);
    expect(row.expense == cost.amount && (row.expense_type == SkillLevRow::Expense_typeIs::combo) ==
                                             (cost.kind == SkillCost::KindIs::combo),
           "expense and expense_type are not the skillConsume of " + skill.skillId);
    expect(!skill.skillIcon.empty() && !skill.skillKey.empty() && !skill.Section.empty(),
           skill.skillId + " needs a skillIcon, a skillKey and a Section to be shown");

    const SkillLevArmatureRow* raised = content.tables.TB_skill_lev_armature.find(row.id / 100);
    double damage = 0;
    for (const SkilldataRow* part : partsOf(content.tables, skill.skillId)) {
        damage += part->hurt_number * part->perDamageCount;
        for (const double factor : projectilesOf(content.tables, *part)) {
            expectSaid(1, percentText(factor));
        }
        expect(raised != nullptr && std::ranges::count(raised->skillDataID, part->skillId) > 0,
               "its level does not reach " + part->skillId + ": see TB_skill_lev_armature");
    }
    expectSaid(0, "伤害" + percentText(damage * row.hurtRatio));
}

/// A blow takes the level of whichever of its skills was seated last.
void checkEachBlowHasOneLevel(Content& content) {
    std::set<std::string> blows;
    for (const SkillLevArmatureRow& row : content.tables.TB_skill_lev_armature) {
        for (const std::string& blow : row.skillDataID) {
            content.expect(blows.insert(blow).second, "TB_skill_lev_armature", row.id,
                           blow + " belongs to another skill too");
        }
    }
}

}  // namespace

void checkSkillBook(Content& content) {
    for (const SkillLevRow& row : content.tables.TB_skill_lev) {
        const auto* passive = content.tables.TB_passiveSkillData.find(row.skillDataID);
        const auto* active = content.tables.TB_skilldata.find(row.skillDataID);
        const bool isPassive = row.skillTableType == SkillLevRow::SkillTableTypeIs::passive;
        if (isPassive ? passive == nullptr : active == nullptr) {
            content.expect(false, "TB_skill_lev", row.id, "there is no skill " + row.skillDataID);
        } else if (isPassive) {
            content.expect(std::ranges::count(row.skillTxt, passive->skillTxt) > 0, "TB_skill_lev",
                           row.id, "skillTxt should say " + passive->skillTxt);
        } else {
            checkWhatIsSaid(content, row, *active);
        }
    }
    checkEachBlowHasOneLevel(content);
}

}  // namespace game

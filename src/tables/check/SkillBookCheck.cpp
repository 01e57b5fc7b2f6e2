/*
 * Holds the skill book against the skills it describes. checkSkillBook() checks the levels of each
 * row, then finds its skill in the table that skillTableType chooses: a passive skill has to be
 * quoted by the row, while an active one goes to checkWhatIsSaid(), which works out damage, cost
 * and rest from its blows and looks for them in the texts. At the end the blows are compared
 * across all skills.
 */
#include <algorithm>
#include <cmath>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

// Rounds to whole percents: 1.5 gives "150%" and 0.333 gives "33%".
std::string percentText(double factor) {
    return std::to_string(std::lround(factor * 100)) + "%";
}

/// The factor of each projectile that the blow lets loose.
std::set<double> projectilesOf(const Tables& tables, const SkilldataRow& blow) {
    // As a set, it holds a factor once, however many projectiles share it.
    std::set<double> factors;
    for (const SkillsDataRow& figure : tables.SkillsData) {
        if (!figure.skills.contains(blow.name)) continue;
        for (const auto& [_, spawns] : figure.skills.at(blow.name).components) {
            for (const ComponentSpawn& spawn : spawns) {
                // The row id is made by putting digits together, not by adding: a spawn id of "07"
                // leads to row 250007. Effects and ids without a row add no factor.
                const auto* prop = tables.TB_flyprop.find(engine::Key("2500" + spawn.id).whole());
                if (prop != nullptr && !spawn.isEffect) factors.insert(prop->hurt_number);
            }
        }
    }
    return factors;
}

void checkWhatIsSaid(Content& content, const SkillLevRow& row, const SkilldataRow& skill) {
    // line counts from 0, the complaint from 1. A line beyond the end of skillTxt is taken as
    // empty and so fails for any words.
    const auto expectSaid = [&](std::size_t line, const std::string& words) {
        const std::string said = line < row.skillTxt.size() ? row.skillTxt[line] : "";
        content.expect(said.find(words) != std::string::npos, row, "skillTxt",
                       "a text " + std::to_string(line + 1) + " with " + words,
                       said.empty() ? "there is none" : "it says " + said);
    };
    // A skill without a skillConsume is compared as one with a default SkillCost.
    const SkillCost cost = skill.skillConsume.value_or(SkillCost{});
    content.expect(
        row.CD_time == skill.skillCDTime, row, "CD_time",
        "the skillCDTime of " + skill.skillId + ", " + engine::numberText(skill.skillCDTime),
        "it is " + engine::numberText(row.CD_time));
    // The kinds are compared only as to whether they are combo: both sides have to be, or neither.
    content.expect(
        row.expense == cost.amount && (row.expense_type == SkillLevRow::Expense_typeIs::combo) ==
                                          (cost.kind == SkillCost::KindIs::combo),
        row, "expense",
        "expense and expense_type like the skillConsume of " + skill.skillId + ", " +
            engine::numberText(cost.amount),
        "it is " + std::to_string(row.expense));
    content.expect(!skill.skillIcon.empty() && !skill.skillKey.empty() && !skill.Section.empty(),
                   skill, "skillIcon",
                   "a skillIcon, a skillKey and a Section, to be shown in the book",
                   "one is missing");

    // Cutting off the last two digits leaves the skill: row 110203 is level 3 of 1102.
    const SkillLevArmatureRow* raised = content.tables.TB_skill_lev_armature.find(row.id / 100);
    double damage = 0;
    for (const SkilldataRow* part : partsOf(content.tables, skill.skillId)) {
        // Blows of 0.5 that hit twice and 1.2 that hit once add up to 2.2; with a hurtRatio of 1.5
        // the first text has to say 伤害330%. Projectiles are left out of this sum, and their
        // factors are looked for in the second text without hurtRatio.
        damage += part->hurt_number * part->perDamageCount;
        for (const double factor : projectilesOf(content.tables, *part)) {
            expectSaid(1, percentText(factor));
        }
        content.expect(
            raised != nullptr && std::ranges::count(raised->skillDataID, part->skillId) > 0, row,
            "id",
            "all its blows in row " + std::to_string(row.id / 100) + " of TB_skill_lev_armature",
            part->skillId + " is missing");
    }
    expectSaid(0, "伤害" + percentText(damage * row.hurtRatio));
}

/// A blow takes the level of whichever of its skills was seated last.
void checkEachBlowHasOneLevel(Content& content) {
    // Shared by all rows, so a blow is told whether it comes again in another row or in the same
    // one.
    std::set<std::string> blows;
    for (const SkillLevArmatureRow& row : content.tables.TB_skill_lev_armature) {
        for (const std::string& blow : row.skillDataID) {
            content.expect(blows.insert(blow).second, row, "skillDataID",
                           "blows of this skill alone", blow + " belongs to another too");
        }
    }
}

}  // namespace

/// The id is the skill's and its level.
void checkLevels(Content& content, const SkillLevRow& row) {
    const auto& levels = content.tables.TB_skill_lev;
    const int level = row.id % 100;
    const auto missing = [&](int id) {
        content.expect(levels.has(id), row, "id",
                       "all levels from 1 to max_lev, " + std::to_string(row.max_lev),
                       "there is no " + std::to_string(id));
    };
    // Each level asks for the next, and level 2 also for level 1. With a max_lev of 3, level 1
    // asks for 2, level 2 for 3 and 1, and level 3 for no further one.
    if (level < row.max_lev) missing(row.id + 1);
    if (level == 2) missing(row.id - 1);
    content.expect(level >= 1 && level <= row.max_lev, row, "max_lev",
                   "at least " + std::to_string(level) + ", the level of this row",
                   "it is " + std::to_string(row.max_lev));
}

void checkSkillBook(Content& content) {
    for (const SkillLevRow& row : content.tables.TB_skill_lev) {
        checkLevels(content, row);
        const auto* passive = content.tables.TB_passiveSkillData.find(row.skillDataID);
        const auto* active = content.tables.TB_skilldata.find(row.skillDataID);
        const bool isPassive = row.skillTableType == SkillLevRow::SkillTableTypeIs::passive;
        // Only the table of the row's own type counts; an id found in the other one does not help.
        // The branches below rely on this test, as they use the pointer without asking again.
        if (isPassive ? passive == nullptr : active == nullptr) {
            content.expect(false, row, "skillDataID",
                           isPassive ? "a row of TB_passiveSkillData" : "a row of TB_skilldata",
                           "there is no " + row.skillDataID);
        } else if (isPassive) {
            // One of the row's texts has to be the whole text of the passive skill; a part of it
            // is not enough.
            content.expect(std::ranges::count(row.skillTxt, passive->skillTxt) > 0, row, "skillTxt",
                           "what its passive skill says, " + passive->skillTxt, "it does not");
            // A skillCD of 12 asks for 每12秒 in the passive skill's text. A skillCD of 0 asks for
            // nothing.
            const std::string rest = "每" + std::to_string(std::lround(passive->skillCD)) + "秒";
            content.expect(
                passive->skillCD == 0 || passive->skillTxt.find(rest) != std::string::npos,
                *passive, "skillTxt", "the words " + rest + ", its rest", "it has none of them");
        } else {
            checkWhatIsSaid(content, row, *active);
        }
    }
    checkEachBlowHasOneLevel(content);
}

}  // namespace game

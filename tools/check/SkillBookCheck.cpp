/*
 * Compares the skill book, one row of TB_skill_lev per level, with the skills it describes.
 * checkSkillBook sorts each row into passive or active: passive ones are held against their text
 * at once, active ones go to Book::compare. Book doesn't report differences in cooldown, cost or
 * damage right away but collects them by skill and field. Only when all rows are through does
 * tell() decide whether the book or the skill is to be blamed, so it has to be called last.
 */
#include <algorithm>
#include <cmath>
#include <regex>

#include "tools/check/Subjects.h"

namespace game {
namespace {

// Rounds instead of cutting off, since a factor such as 1.15 times 100 lands just below 115 in a
// double and would otherwise read 114%.
std::string percentText(double factor) {
    return std::to_string(std::lround(factor * 100)) + "%";
}

// Shares in words count as numbers too, so 三成 yields 30. The result is a sorted set, as
// std::ranges::includes in checkSkillBook needs it.
std::set<std::string> numbersIn(const std::string& text) {
    static const std::regex number("[0-9]+");
    // Has to be a named variable: the token iterators point into it until the set has copied the
    // matches.
    const std::string digits = withSharesInDigits(text);
    return {std::sregex_token_iterator(digits.begin(), digits.end(), number), {}};
}

/// Holds what the book says of a skill against what the skill does. When the levels of a skill
/// agree with each other, the skill is what has been changed.
class Book {
public:
    explicit Book(Content& content) : mContent(content) {}

    // Differences that depend on the level go through the private expect and wait for tell(); gaps
    // in the skill itself or in TB_skill_lev_armature are reported at once.
    void compare(const SkillLevRow& row, const SkilldataRow& skill) {
        const SkillCost cost = skill.skillConsume.value_or(SkillCost{});
        const std::string rest = engine::numberText(skill.skillCDTime);
        expect(row.CD_time == skill.skillCDTime, row, skill,
               {"CD_time", rest, engine::numberText(row.CD_time)}, "skillCDTime");
        const std::string price = engine::numberText(cost.amount);
        const bool isCombo = row.expense_type == SkillLevRow::Expense_typeIs::combo;
        // The amounts must agree, and so must the kind: either both sides speak of combo or
        // neither does.
        expect(row.expense == cost.amount && isCombo == (cost.kind == SkillCost::KindIs::combo),
               row, skill, {"expense", price, std::to_string(row.expense)}, "skillConsume");
        mContent.expect(
            !skill.skillIcon.empty() && !skill.skillKey.empty() && !skill.Section.empty(), skill,
            "skillIcon", "a skillIcon, a skillKey and a Section, to be shown in the book",
            "one is missing");

        // The last two digits of the id are the level, so 1203 is level 3 of group 12, and all
        // levels of a group share one row of TB_skill_lev_armature.
        const int group = row.id / 100;
        const auto* raised = mContent.tables.TB_skill_lev_armature.find(group);
        double damage = 0;
        bool isCounted = true;
        // Adds up the blows of all parts. With 0.5 twice and 0.3 once the sum is 1.3, and a
        // hurtRatio of 1.5 makes the expected text 伤害195%.
        for (const SkilldataRow* part : partsOf(mContent.tables, skill.skillId)) {
            damage += part->hurt_number * part->perDamageCount;
            // One part that hurts without a perDamageCount makes the sum incomplete, and then the
            // text isn't compared at all.
            isCounted = isCounted && (part->perDamageCount > 0 || part->hurt_number == 0);
            const bool isRaised =
                raised != nullptr && std::ranges::count(raised->skillDataID, part->skillId) > 0;
            // Without such a row nothing names the blows to raise, so the ratio has to be 1. With
            // one, every part must be listed in it.
            if (raised == nullptr) {
                mContent.expect(row.hurtRatio == 1, row, "hurtRatio",
                                "1, or a row " + std::to_string(group) +
                                    " of TB_skill_lev_armature with the blows that it raises",
                                "there is none");
            } else {
                mContent.expect(isRaised, *raised, "skillDataID", "all blows of the skill",
                                part->skillId + " is missing");
            }
        }
        // How often it hits can also be left to its movement.
        if (isCounted) expectSaid(row, skill, "伤害" + percentText(damage * row.hurtRatio));
    }

    // A single slip is put on the row of the book. Two or more under one field of a skill become
    // one finding against the skill, quoting the first slip with its right and wrong exchanged.
    // Slips are counted, not rows, so a row with two differing texts counts twice.
    void tell() {
        for (const auto& [place, slips] : mSlips) {
            const auto& [skill, field] = place;
            if (slips.size() == 1) {
                mContent.expect(false, *slips[0].row, slips[0].mistake.field,
                                slips[0].mistake.right + ", as skill " + skill->skillId + " has",
                                "it is " + slips[0].mistake.wrong);
            } else {
                mContent.expect(false, *skill, field,
                                slips[0].mistake.wrong + ", as " + slips[0].mistake.field +
                                    " of row " + std::to_string(slips[0].row->id) +
                                    " in TB_skill_lev says",
                                "it makes " + slips[0].mistake.right);
            }
        }
    }

private:
    struct Slip {
        // Not owned; the row has to stay in its table until tell() has run.
        const SkillLevRow* row;
        /// `right` is what the skill does, `wrong` what the book says.
        Mistake mistake;
    };

    void expect(bool holds, const SkillLevRow& row, const SkilldataRow& skill, Mistake mistake,
                const std::string& skillField) {
        // A list is only created together with its first slip, so tell() can rely on slips[0].
        if (!holds) mSlips[{&skill, skillField}].push_back({&row, std::move(mistake)});
    }
    /// A text may leave the damage out.
    void expectSaid(const SkillLevRow& row, const SkilldataRow& skill, const std::string& words) {
        // Only texts that begin with a damage figure are compared. The expected words end in the
        // percent sign, so 伤害19% doesn't pass for 伤害195%.
        static const std::regex damage("^伤害[0-9]+%");
        for (const std::string& said : row.skillTxt)
            expect(!std::regex_search(said, damage) || said.starts_with(words), row, skill,
                   {"skillTxt", words, said}, "hurt_number");
    }

    Content& mContent;
    // Keyed by the skill's row and the name of its field, so that the slips of all its levels meet
    // in one list.
    std::map<std::pair<const SkilldataRow*, std::string>, std::vector<Slip>> mSlips;
};

}  // namespace

/// The id is the skill's and its level.
void checkNumbering(Content& content, const SkillLevRow& row) {
    const auto& levels = content.tables.TB_skill_lev;
    const int level = row.id % 100;
    // Reports on the row at hand, since a missing level has no row of its own to point at.
    const auto missing = [&](int id) {
        content.expect(levels.has(id), row, "id",
                       "all levels from 1 to max_lev, " + std::to_string(row.max_lev),
                       "there is no " + std::to_string(id));
    };
    // Each level below max_lev asks for the next one: 1203 with a max_lev of 5 needs 1204. Level 1
    // is nobody's next, so level 2 asks for it.
    if (level < row.max_lev) missing(row.id + 1);
    if (level == 2) missing(row.id - 1);
    content.expect(level >= 1 && level <= row.max_lev, row, "max_lev",
                   "at least " + std::to_string(level) + ", the level of this row",
                   "it is " + std::to_string(row.max_lev));
}

void checkSkillBook(Content& content) {
    Book book(content);
    // Gathered before the loop, because a text of the book may match any passive skill, also one
    // further down the table.
    std::set<std::string> passiveTexts;
    for (const PassiveSkillDataRow& skill : content.tables.TB_passiveSkillData)
        passiveTexts.insert(skill.skillTxt);
    for (const SkillLevRow& row : content.tables.TB_skill_lev) {
        checkNumbering(content, row);
        const auto* passive = content.tables.TB_passiveSkillData.find(row.skillDataID);
        const auto* active = content.tables.TB_skilldata.find(row.skillDataID);
        const bool isPassive = row.skillTableType == SkillLevRow::SkillTableTypeIs::passive;
        const bool isShownSo = row.skill_type == SkillLevRow::Skill_typeIs::passive;
        // The order of the branches matters: once the two types agree and the row is found, the
        // later branches can dereference passive or active.
        if (isPassive != isShownSo) {
            content.expect(false, row, isPassive ? "skill_type" : "skillTableType",
                           std::string("passive, since its ") +
                               (isPassive ? "skillTableType" : "skill_type") + " is",
                           "it is not");
        } else if (isPassive ? passive == nullptr : active == nullptr) {
            content.expect(false, row, "skillDataID",
                           isPassive ? "a row of TB_passiveSkillData" : "a row of TB_skilldata",
                           "there is no " + row.skillDataID);
        } else if (isPassive) {
            // A text may say less, but neither other numbers nor what another skill does.
            const auto isWrong = [&](const std::string& said) {
                // The first half catches a text copied from another passive skill, the second any
                // number its own skill doesn't name. If the skill says 30% and 5, a text with only
                // 30 passes and one with 40 doesn't.
                return (said != passive->skillTxt && passiveTexts.contains(said)) ||
                       !std::ranges::includes(numbersIn(passive->skillTxt), numbersIn(said));
            };
            const bool isOnlyInBook = passive->skillTxt.empty();
            content.expect(isOnlyInBook || std::ranges::none_of(row.skillTxt, isWrong), row,
                           "skillTxt", "what its passive skill says, " + passive->skillTxt,
                           "it says something else");
            const std::string rest = "每" + engine::numberText(passive->skillCD) + "秒一次";
            // Only a text that speaks of a rest is held to it. With a skillCD of 8 it must contain
            // 每8秒一次.
            const bool saysRest = passive->skillTxt.find("秒一次") != std::string::npos;
            content.expect(!saysRest || passive->skillTxt.find(rest) != std::string::npos, *passive,
                           "skillTxt", "the words " + rest + ", its rest", "it has others");
        } else {
            book.compare(row, *active);
        }
    }
    book.tell();
}

}  // namespace game

/*
 * Gathers what the tables, the bag, the role and `CacheSkill` tell about one skill, so that
 * screens need not join them. `SkillFacts::of` looks up the row of the present level and that of
 * the next; the other methods judge or show from these. The rows belong to the tables and are
 * referred to, not copied, while the level is a snapshot: after an upgrade the facts must be
 * fetched again.
 */
#include "src/ui/skills/SkillFacts.h"

#include <algorithm>

#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/state/skills/CacheSkill.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

void showEffectLines(const Node* root, const std::string& block,
                     const std::vector<std::string>& lines) {
    // The block has two text widgets, numbered from 1. A missing or empty line hides its widget,
    // and lines after the second are not shown.
    for (std::size_t line = 0; line < 2; ++line) {
        const std::string text = line < lines.size() ? lines[line] : "";
        setText(root, block + std::to_string(line + 1), text)->setVisible(!text.empty());
    }
}

std::string consumptionName(int kind, const std::string& energyName) {
    using Kind = SkillLevRow::Expense_typeIs;
    switch (kind) {
        case Kind::energy: return energyName;
        case Kind::swordEnergy: return "剑气";
        case Kind::charm: return "魅力";
        case Kind::combo: return "连击数";
        default: return "";
    }
}

}  // namespace

std::optional<bool> isHaveCheats(int row) {
    const SkillLevRow* skill = the<Tables>().TB_skill_lev.find(row);
    if (skill == nullptr) return std::nullopt;
    // One of any needed item is enough, whatever count the row asks for. A row that needs no item
    // gives false.
    return std::ranges::any_of(skill->needItem, [](const ItemCount& needed) {
        return the<DTBag>().getItemCountByItemID(needed.id) > 0;
    });
}

std::optional<SkillFacts> SkillFacts::of(int skillClass) {
    const auto& book = the<Tables>().TB_skill_lev;
    const auto [id, level] = the<CacheSkill>().getSkillLevelID(skillClass);
    const SkillLevRow* row = book.find(id);
    if (row == nullptr) return std::nullopt;
    // Rows are numbered by class plus level: class 1000 at level 3 has its next row at 1004. At
    // `max_lev` there is none, and a row missing from the book gives null as well.
    return SkillFacts{*row, level < row->max_lev ? book.find(skillClass + level + 1) : nullptr,
                      level};
}

bool SkillFacts::isShownAsPassive() const {
    return row.skill_type == TYPE_PASSIVITY && !CacheSkill::isCounterattack(row.id);
}

bool SkillFacts::canUpgrade() const {
    return the<CacheSkill>().isSkillCanUpgrade({row.id, level});
}

bool SkillFacts::needsHigherRole() const {
    // False at the top level, where there is no further row to demand anything.
    return next != nullptr && next->player_lev > the<DTRole>().mLevel;
}

const SkilldataRow* SkillFacts::blow() const {
    return the<Tables>().TB_skilldata.find(row.skillDataID);
}

void SkillFacts::showOn(const Node* root, const std::string& energyName) const {
    using Lines = std::vector<std::string>;
    setText(root, "skillinfo_skillname", row.name);
    setText(root, "skillinfo_level_v", fractionText(level, row.max_lev));
    // At level 0 `row` already describes the first level, so its effects must not pass for present
    // ones.
    const Lines now = level == 0 ? Lines{"没有学会该技能"} : row.skillTxt;
    const Lines then = next ? next->skillTxt : Lines{"不可升级"};
    // A row without a description leaves both blocks blank, including the words for an unlearned
    // or topped-out skill.
    showEffectLines(root, "skillinfo_current_effect_v", row.desc.empty() ? Lines{} : now);
    showEffectLines(root, "skillinfo_next_effect_v", row.desc.empty() ? Lines{} : then);

    setText(root, "skillinfo_cd_v", numberText(row.CD_time) + "秒");
    const Text* caption = setText(root, "skillinfo_xiaohao",
                                  "消耗" + consumptionName(row.expense_type, energyName) + "：");
    // The amount is placed after the caption has its text, because the caption's length varies
    // with the kind of consumption.
    placeAfter(*setText(root, "skillinfo_xiaohao_v", row.expense), *caption);

    // The price is that of the next level; at the top both amounts are 0.
    showPrice(root, "skillinfo_glodused_v", Currency::Coins, next ? next->money : 0);
    showPrice(root, "skillinfo_expused_v", Currency::TrueQi, next ? next->sp : 0);
}

}  // namespace game

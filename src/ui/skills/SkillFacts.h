#pragma once

#include <optional>
#include <string>

#include "engine/scene/Node.h"
#include "src/rules/growth/SkillClass.h"
#include "src/tables/Tables.h"

namespace game {

// What the screens of this room all need to know about a skill.

constexpr int TYPE_INITIATIVE = SkillLevRow::Skill_typeIs::active;
constexpr int TYPE_FINAL = SkillLevRow::Skill_typeIs::ultimate;
constexpr int TYPE_PASSIVITY = SkillLevRow::Skill_typeIs::passive;

/// What follows a row's `skillIcon`, once the skill is learned and before.
constexpr const char* SKILLICON_PNG_N = "_1.png";
constexpr const char* SKILLICON_PNG_D = "_2.png";
constexpr const char* UltimateFrame = "res/ui/UISkill/skill_iconbg_zhongjie.png";

/// Who has opened a screen: the player, or the reminder of new skills, which waits for its end.
enum class SKILLQUICK_WAY { normal = 0, guide = 1 };
constexpr const char* SkillGuideEnd = "UISkillGuideEnd";

/// Whether the bag holds one of any item that this row needs; nothing for an unknown row.
std::optional<bool> isHaveCheats(int row);

/// How far the own role is with one skill, and the lines about that which the skill screen and the
/// detail screen have in common.
struct SkillFacts {
    /// Of the learned level; of the first before it is learned.
    const SkillLevRow& row;
    /// None at the top.
    const SkillLevRow* next;
    int level;

    /// None for a class that the skill book lacks.
    static std::optional<SkillFacts> of(int skillClass);

    /// The counterattack is a passive row, but is shown as an active skill.
    bool isShownAsPassive() const;
    bool isYetToGrasp() const { return isShownAsPassive() && level == 0; }
    bool canUpgrade() const;
    bool needsHigherRole() const;
    /// What it does in a fight; none for a passive skill.
    const SkilldataRow* blow() const;

    /// Name, level, effects now and next, cool-down, consumption and the next level's price.
    /// `energyName` is what that screen calls the first kind of consumption.
    void showOn(const engine::Node* root, const std::string& energyName) const;
};

}  // namespace game

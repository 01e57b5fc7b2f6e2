#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "src/rules/fight/SkillComponentData.h"

namespace game {

/// Answers how a skill is played: the role's movement, the ways it goes, and what it lets loose at
/// which frame. A skill's row names its entry in SkillsData; a skill without one is a mere
/// movement.
class SkillDataMgr {
public:
    explicit SkillDataMgr(const Tables& tables = engine::the<Tables>());

    const RoleMotion* getRoleData(std::string_view skillId) const;
    /// These two stop the call for a skill without a row.
    const std::string& getSkillName(std::string_view skillId) const;
    const std::string& getRoleAction(std::string_view skillId) const;

    /// The way of the whole skill.
    std::optional<MoveData> getRoleMoveData(std::string_view skillId) const;
    /// The way that begins at one frame of it.
    std::optional<MoveData> getRoleMoveData(std::string_view skillId, int frame) const;
    /// The same by the entry's name, such as "behitfall_20010001".
    std::optional<MoveData> getRoleMoveDataByName(std::string_view name, int frame) const;

    /// Empty for a skill that lets nothing loose.
    FrameTable getFrameInfo(std::string_view skillId) const;
    std::optional<SkillComponentData> getSkillComponentData(std::string_view componentId) const;
    /// A plain projectile that no skill describes: "armature#row of TB_flyprop@movement". Without a
    /// row it is an effect.
    static SkillComponentData getSkillComponentDataByAuto(std::string_view autoId);
    /// The row that says how a component hits, marks its landing and bursts; nothing without one.
    const FlypropRow* getFlyprop(std::optional<int> id) const;

    /// Every armature that the skills of a role's armature show, each once.
    std::vector<std::string> getSkillComponentList(std::string_view armature) const;

private:
    const SkillMotion* entryNamed(std::string_view name) const;
    const SkillMotion* entryOf(std::string_view skillId) const;

    const Tables& mTables;
    std::unordered_map<std::string_view, const SkillMotion*> mEntries;
};

}  // namespace game

#pragma once

#include <algorithm>
#include <string_view>

namespace game {

/// A skill that stops the world and fills the screen with a figure, which throws whoever it has
/// hit. Its course is not in the tables, so the program knows these skills by their ids;
/// `checkBlows` holds their rows and figures to what that needs.
struct UltimateSkill {
    std::string_view skillId;
    /// The one that a profession learns first. Only that has a sound.
    bool isFirst;
    const char* armature;
    const char* movement;

    static constexpr int Sound = 26030094;

    /// None for any other skill.
    static constexpr const UltimateSkill* find(std::string_view skillId);
};

constexpr UltimateSkill UltimateSkills[] = {{"1006001", true, "13030076", "action2"},
                                            {"2006001", true, "13030076", "action3"},
                                            {"1006011", false, "13030077", "action3"},
                                            {"2006011", false, "13030077", "action3"}};

constexpr const UltimateSkill* UltimateSkill::find(std::string_view skillId) {
    const auto* found = std::ranges::find(UltimateSkills, skillId, &UltimateSkill::skillId);
    return found == std::ranges::end(UltimateSkills) ? nullptr : found;
}

}  // namespace game

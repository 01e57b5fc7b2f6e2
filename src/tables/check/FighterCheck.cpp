#include <algorithm>
#include <array>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

constexpr std::array MonsterMinds = {"AiMonsterCommon", "AiCure",  "AiSpreadFairy",
                                     "AiStand",         "AiTouch", "AiCoffin"};

/// Whether the figure has the movement that the skill plays. What is missing is told elsewhere.
bool canPlay(const Content& content, const std::string& armature, const std::string& skillId) {
    const SkilldataRow* skill = content.tables.TB_skilldata.find(skillId);
    if (skill == nullptr) return true;
    const std::string& player = skill->armature.empty() ? armature : skill->armature;
    const SkillsDataRow* own = content.tables.SkillsData.find(player);
    const ArmatureRow* figure = content.tables.TB_armature.find(player);
    return figure == nullptr || (own != nullptr && own->skills.contains(skill->name)) ||
           content.movement(figure->armature, skill->name) != nullptr;
}

void checkFighter(Content& content, std::string_view table, int row, const std::string& armature,
                  const std::vector<std::string>& skills) {
    content.expect(content.tables.ActionBoxData.has(armature), table, row,
                   armature + " has no row in ActionBoxData, so nothing can hit it");
    for (const std::string& skill : std::set(skills.begin(), skills.end())) {
        content.expect(canPlay(content, armature, skill), table, row,
                       skill + " is a skill of another figure than " + armature);
    }
}

}  // namespace

void checkFighters(Content& content) {
    for (const MonsterRow& monster : content.tables.TB_monster) {
        checkFighter(content, "TB_monster", monster.mosterId, monster.armature, monster.skillIds);
        content.expect(std::ranges::find(MonsterMinds, monster.aiClass) != MonsterMinds.end(),
                       "TB_monster", monster.mosterId, "there is no aiClass " + monster.aiClass);
    }
    for (const CreateRoleRow& hero : content.tables.TB_createRole) {
        std::vector<std::string> blows = hero.normalattackA;
        blows.insert(blows.end(), hero.normalattackB.begin(), hero.normalattackB.end());
        blows.insert(blows.end(), hero.normalattackC.begin(), hero.normalattackC.end());
        checkFighter(content, "TB_createRole", hero.id, hero.armatureFight, blows);
    }
}

}  // namespace game

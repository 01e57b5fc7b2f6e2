#include "src/tables/check/MindCheck.h"
#include "src/tables/check/Subjects.h"

namespace game {
namespace {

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

void checkMind(Content& content, const MonsterRow& monster) {
    for (const std::string& mistake : mindMistakes(monster, content.tables)) {
        content.expect(false, "TB_monster", monster.mosterId, mistake);
    }
    content.expect(
        monster.deadCallMoster.empty() || aiClassNamed(monster.aiClass) == AiClass::AiTouch,
        "TB_monster", monster.mosterId, "only AiTouch leaves deadCallMoster behind");
    const ArmatureRow* figure = content.tables.TB_armature.find(monster.armature);
    if (figure == nullptr) return;
    const auto needs = [&](const std::string& movement, const std::string& purpose) {
        content.expect(movement.empty() || content.movement(figure->armature, movement) != nullptr,
                       "TB_monster", monster.mosterId,
                       monster.armature + " has no movement " + movement + " " + purpose);
    };
    if (monster.alertType == MonsterRow::AlertTypeIs::sleep ||
        aiClassNamed(monster.aiClass) == AiClass::AiCoffin) {
        needs("fun1", "to sleep in, so it would never notice anybody");
    }
    needs(monster.wanderStayAction, "for wanderStayAction");
    needs(monster.attackStayAction, "for attackStayAction");
}

/// A hero stays in the state that he enters a fight with until its movement ends.
void checkEntrance(Content& content, const CreateRoleRow& hero) {
    const ArmatureRow* figure = content.tables.TB_armature.find(hero.armatureFight);
    if (figure == nullptr) return;
    for (const char* movement : {"show", "runstop", "hitstop"}) {
        content.expect(content.movement(figure->armature, movement) != nullptr, "TB_createRole",
                       hero.id, hero.armatureFight + " has no movement " + movement);
    }
    content.expect(content.movement(figure->armature, "fun1") == nullptr, "TB_createRole", hero.id,
                   hero.armatureFight + " has fun1, so he would come into a fight asleep");
}

}  // namespace

void checkFighters(Content& content) {
    for (const MonsterRow& monster : content.tables.TB_monster) {
        checkFighter(content, "TB_monster", monster.mosterId, monster.armature, monster.skillIds);
        checkMind(content, monster);
    }
    for (const CreateRoleRow& hero : content.tables.TB_createRole) {
        std::vector<std::string> blows = hero.normalattackA;
        blows.insert(blows.end(), hero.normalattackB.begin(), hero.normalattackB.end());
        blows.insert(blows.end(), hero.normalattackC.begin(), hero.normalattackC.end());
        checkFighter(content, "TB_createRole", hero.id, hero.armatureFight, blows);
        checkEntrance(content, hero);
    }
}

}  // namespace game

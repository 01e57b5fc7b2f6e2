/*
 * Checks that monsters and heroes have figures that can do what their rows ask. checkFighter
 * serves both: each skill must be playable, and one that is meant to hurt must be able to strike.
 * Monsters are then checked for their mind and strength, heroes for their entrance into a fight.
 * canPlay and strikes find the figure in the same way, with the armature of the skill going before
 * that of the fighter.
 */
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
    // An entry in SkillsData or a movement with the skill's name is enough. An unknown figure
    // passes, as an unknown skill does above.
    return figure == nullptr || (own != nullptr && own->skills.contains(skill->name)) ||
           content.movement(figure->armature, skill->name) != nullptr;
}

/// Whether a skill that is to hurt touches anybody, lets something fly or leads to another.
bool strikes(const Tables& tables, const std::string& armature, const SkilldataRow& skill) {
    // The comparison takes in attack and the values before it, so it depends on the order of the
    // enum.
    const bool isToHurt = skill.hurt_number > 0 && skill.useSelfBuff.empty() &&
                          skill.skillBehaveType <= SkilldataRow::SkillBehaveTypeIs::attack;
    // A skill with a nextPart may strike later in the chain, so it passes here before any boxes
    // are looked at, as does one with a specialSkillType.
    if (!isToHurt || !skill.nextPart.empty() || skill.specialSkillType) return true;
    const std::string& player = skill.armature.empty() ? armature : skill.armature;
    const SkillsDataRow* own = tables.SkillsData.find(player);
    const bool isEntry = own != nullptr && own->skills.contains(skill.name);
    // Without an entry an empty motion stands in, so the loop below finds no spawns and the boxes
    // decide.
    const SkillMotion motion = isEntry ? own->skills.at(skill.name) : SkillMotion{};
    for (const auto& [_, spawns] : motion.components) {
        for (const ComponentSpawn& spawn : spawns) {
            // A spawn that is more than an effect can do the hurting itself, so the figure needs
            // no box of its own.
            if (!spawn.isEffect) return true;
        }
    }
    const ActionBoxDataRow* figure = tables.ActionBoxData.find(player);
    // The entry may play an action with another name than the skill, and the boxes are filed under
    // the action.
    const auto boxes = figure ? figure->actions.find(isEntry ? motion.roleAttr.action : skill.name)
                              : std::map<std::string, ActionBoxes>::const_iterator();
    // Without a figure, boxes is an iterator of no map and must not be compared, so the test for
    // null has to come first.
    return figure == nullptr || (boxes != figure->actions.end() && !boxes->second.abox.empty());
}

/// Who is `calm` has skills to call others, not to strike.
template <class Row>
void checkFighter(Content& content, const Row& row, const std::string& figureField,
                  const std::string& armature, const std::string& skillField,
                  const std::vector<std::string>& skills, bool isCalm) {
    content.expect(content.tables.ActionBoxData.has(armature), row, figureField,
                   "a figure with a body to be hit", armature + " has none");
    // The set drops repeated ids, so a skill that is listed twice is reported once.
    for (const std::string& skill : std::set(skills.begin(), skills.end())) {
        content.expect(canPlay(content, armature, skill), row, skillField, "skills of " + armature,
                       skill + " is one of another figure");
        const SkilldataRow* blow = content.tables.TB_skilldata.find(skill);
        // A skill of another figure has just been reported; asking whether it strikes would add a
        // second mistake with the same cause.
        if (blow == nullptr || !canPlay(content, armature, skill)) continue;
        content.expect(isCalm || strikes(content.tables, armature, *blow), *blow, "name",
                       "a movement that strikes, since hurt_number is not 0",
                       blow->name + " touches nobody");
    }
}

void checkMind(Content& content, const MonsterRow& monster) {
    // The rules about the mind itself are in mindMistakes; here its mistakes are noted with the
    // row of the monster.
    for (const Mistake& mistake : mindMistakes(monster, content.tables)) {
        content.complain(&monster, mistake);
    }
    content.expect(
        monster.deadCallMoster.empty() || aiClassNamed(monster.aiClass) == AiClass::AiTouch,
        monster, "deadCallMoster", "the aiClass AiTouch, which alone leaves them behind",
        "it is " + monster.aiClass);
    const ArmatureRow* figure = content.tables.TB_armature.find(monster.armature);
    if (figure == nullptr) return;
    // An empty name asks for nothing and passes. The lambda reads figure, so it has to stay below
    // the test for null.
    const auto needs = [&](const std::string& movement, const char* field,
                           const std::string& purpose) {
        content.expect(movement.empty() || content.movement(figure->armature, movement) != nullptr,
                       monster, field, "a movement of " + monster.armature + purpose,
                       "it has no " + movement);
    };
    // Either of the two is enough to make fun1 necessary, whatever the other says.
    if (monster.alertType == MonsterRow::AlertTypeIs::sleep ||
        aiClassNamed(monster.aiClass) == AiClass::AiCoffin) {
        needs("fun1", "alertType", " to sleep in");
    }
    needs(monster.wanderStayAction, "wanderStayAction", "");
    needs(monster.attackStayAction, "attackStayAction", "");
}

void checkStrength(Content& content, const MonsterRow& monster) {
    for (const char* attribute : {"maxHp", "physicalAttack", "magicAttack"}) {
        content.expect(monster.attributes[attribute] > 0, monster, attribute, "a number above 0",
                       "there is none");
    }
}

/// A hero stays in the state that he enters a fight with until its movement ends.
void checkEntrance(Content& content, const CreateRoleRow& hero) {
    const ArmatureRow* figure = content.tables.TB_armature.find(hero.armatureFight);
    if (figure == nullptr) return;
    // One mistake for each movement that is missing, so a figure without all three is reported
    // three times.
    for (const char* movement : {"show", "runstop", "hitstop"}) {
        content.expect(content.movement(figure->armature, movement) != nullptr, hero,
                       "armatureFight", std::string("a figure with a movement ") + movement,
                       hero.armatureFight + " has none");
    }
    // The opposite of the test above: here finding the movement is the mistake.
    content.expect(content.movement(figure->armature, "fun1") == nullptr, hero, "armatureFight",
                   "a figure without fun1, in which he would come into a fight asleep",
                   hero.armatureFight + " has it");
}

}  // namespace

void checkFighters(Content& content) {
    for (const MonsterRow& monster : content.tables.TB_monster) {
        // Monsters with AiCoffin are the calm ones: their skills must be playable but needn't
        // touch anybody.
        checkFighter(content, monster, "armature", monster.armature, "skillIds", monster.skillIds,
                     aiClassNamed(monster.aiClass) == AiClass::AiCoffin);
        checkMind(content, monster);
        checkStrength(content, monster);
    }
    for (const CreateRoleRow& hero : content.tables.TB_createRole) {
        // The three lists are joined so that a blow that stands in several of them is checked
        // once, through the set in checkFighter.
        std::vector<std::string> blows = hero.normalattackA;
        blows.insert(blows.end(), hero.normalattackB.begin(), hero.normalattackB.end());
        blows.insert(blows.end(), hero.normalattackC.begin(), hero.normalattackC.end());
        checkFighter(content, hero, "armatureFight", hero.armatureFight, "normalattackA", blows,
                     false);
        checkEntrance(content, hero);
    }
}

}  // namespace game

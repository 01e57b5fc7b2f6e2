/*
 * Checks barriers, monsters and heroes against their figures and skills: that movements exist,
 * that blows touch somebody, and that numbers can be used in a fight. Monsters and heroes first
 * pass through fits(), and what depends on their skills is looked at only if it returns true, so
 * that one wrong figure does not bring a string of further complaints. touches() is the common
 * ground for the blows of all three, as it looks for spawned parts and for attack boxes. Most
 * helpers return early where a row is absent.
 */
#include <algorithm>

#include "src/tables/MindCheck.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Whether the figure has the movement that the skill plays. What is missing is told elsewhere.
bool canPlay(const Content& content, const std::string& armature, const std::string& skillId) {
    // Returns true for a skill or a figure that has no row, so false means only that both are
    // there and do not go together.
    const SkilldataRow* skill = content.tables.TB_skilldata.find(skillId);
    if (skill == nullptr) return true;
    // A skill that names its own armature is played by that figure and not by the fighter's.
    const std::string& player = skill->armature.empty() ? armature : skill->armature;
    const SkillsDataRow* own = content.tables.SkillsData.find(player);
    const ArmatureRow* figure = content.tables.TB_armature.find(player);
    // The name may be an entry of SkillsData or a plain movement of the figure; either is enough.
    return figure == nullptr || (own != nullptr && own->skills.contains(skill->name)) ||
           content.movement(figure->armature, skill->name) != nullptr;
}

/// Whether the figure touches anybody or lets something fly in that skill or movement.
bool touches(const Tables& tables, const std::string& player, const std::string& name) {
    const SkillsDataRow* own = tables.SkillsData.find(player);
    const bool isEntry = own != nullptr && own->skills.contains(name);
    // Without an entry the motion is empty, so the loop below finds nothing and only the boxes
    // decide.
    const SkillMotion motion = isEntry ? own->skills.at(name) : SkillMotion{};
    for (const auto& [_, spawns] : motion.components) {
        for (const ComponentSpawn& spawn : spawns) {
            // One spawned part that is not a mere effect is enough, whatever the boxes say.
            if (!spawn.isEffect) return true;
        }
    }
    // An entry plays the action in its roleAttr, which may be called otherwise than the skill, so
    // the boxes are sought under that action.
    const ActionBoxes* boxes = boxesOf(tables, player, isEntry ? motion.roleAttr.action : name);
    return boxes != nullptr && !boxes->abox.empty();
}

/// Whether a skill that is to hurt does so or leads to another.
bool strikes(const Tables& tables, const std::string& armature, const SkilldataRow& skill) {
    // Skills with a hurt_number of 0, with a buff for the user, or of a kind beyond attack need
    // not touch anybody.
    const bool isToHurt = skill.hurt_number > 0 && skill.useSelfBuff.empty() &&
                          skill.skillBehaveType <= SkilldataRow::SkillBehaveTypeIs::attack;
    const std::string& player = skill.armature.empty() ? armature : skill.armature;
    // A skill that goes on in a nextPart or is a special one passes too, as does one whose player
    // has no row in ActionBoxData.
    return !isToHurt || !skill.nextPart.empty() || skill.specialSkillType ||
           !tables.ActionBoxData.has(player) || touches(tables, player, skill.name);
}

/// Whether the skills are those of the figure, without which nothing else fits.
template <class Row>
bool fits(Content& content, const Row& row, const std::string& figureField,
          const std::string& armature, const std::string& skillField,
          const std::vector<std::string>& skills) {
    // A missing body is told but does not change the result; only a skill of another figure makes
    // it false.
    content.expect(content.tables.ActionBoxData.has(armature), row, figureField,
                   "a figure with a body to be hit", armature + " has none");
    // The search stops at the first skill that does not fit, so a row gets at most one such
    // complaint, however many are wrong.
    const auto stranger = std::ranges::find_if_not(
        skills, [&](const std::string& skill) { return canPlay(content, armature, skill); });
    if (stranger == skills.end()) return true;
    content.expect(false, row, skillField, "skills of " + armature,
                   *stranger + " is one of another figure");
    return false;
}

void checkTouch(Content& content, const std::string& armature,
                const std::vector<std::string>& skills) {
    for (const std::string& id : skills) {
        const SkilldataRow* blow = content.tables.TB_skilldata.find(id);
        // An id without a row is passed over, as in canPlay().
        if (blow == nullptr) continue;
        content.expect(blow->skillBehaveType != 0, *blow, "skillBehaveType",
                       "attack or another, without which nobody uses it by himself",
                       "there is none");
        content.expect(blow->activeRange.width > 0 && blow->activeRange.height > 0, *blow,
                       "activeRange", "an area in which it is used", "it is empty");
        content.expect(strikes(content.tables, armature, *blow), *blow, "name",
                       "a movement that strikes, since hurt_number is not 0",
                       blow->name + " touches nobody");
    }
}

void checkMind(Content& content, const MonsterRow& monster) {
    // The rules for the mind itself come from mindMistakes(); what follows adds those that need
    // the movements of the figure or the monsters called at death.
    for (const Mistake& mistake : mindMistakes(monster, content.tables)) {
        content.complain(&monster, mistake);
    }
    const auto mind = aiClassNamed(monster.aiClass);
    const bool leavesNobody = mind == AiClass::AiStand || mind == AiClass::AiCoffin;
    // Monsters to be called at death are refused for AiStand and AiCoffin; an empty deadCallMoster
    // suits every mind.
    content.expect(monster.deadCallMoster.empty() || !leavesNobody, monster, "deadCallMoster",
                   "an aiClass that leaves them behind", "it is " + monster.aiClass);
    const ArmatureRow* figure = content.tables.TB_armature.find(monster.armature);
    if (figure == nullptr) return;
    const auto needs = [&](const std::string& movement, const char* field,
                           const std::string& purpose) {
        // An empty name asks for no movement, so the two stay actions below may be left out.
        content.expect(movement.empty() || content.movement(figure->armature, movement) != nullptr,
                       monster, field, "a movement of " + monster.armature + purpose,
                       "it has no " + movement);
    };
    // Both a sleeper and a coffin need fun1, and its absence is told at alertType for either.
    if (monster.alertType == MonsterRow::AlertTypeIs::sleep || mind == AiClass::AiCoffin) {
        needs("fun1", "alertType", " to sleep in");
    }
    needs(monster.wanderStayAction, "wanderStayAction", "");
    needs(monster.attackStayAction, "attackStayAction", "");
}

// No numbers means no money. Otherwise there must be three: 250000|6|11 passes, while 250000|11|6
// fails because the least is above the most, and 250000|6 because one is missing.
bool isDraw(const std::vector<std::int64_t>& numbers) {
    return numbers.empty() ||
           (numbers.size() == 3 && numbers[0] >= 0 && numbers[0] <= ChancePerMillion::certain &&
            numbers[1] >= 0 && numbers[1] <= numbers[2]);
}

template <class Row>
void checkLoot(Content& content, const Row& row) {
    content.expect(isDraw(row.dropMoney.numbers), row, "dropMoney",
                   "a chance in a million, the least and the most, like 250000|6|11",
                   "it is not so");
    for (const auto& [field, potion] : {std::pair("redMedicine", &row.redMedicine),
                                        std::pair("blueMedicine", &row.blueMedicine)}) {
        // Here only the count matters: none or two.
        content.expect(potion->numbers.empty() || potion->numbers.size() == 2, row, field,
                       "a percent and its chance in a million, like 20|300000", "it is not so");
    }
}

void checkStrength(Content& content, const MonsterRow& monster) {
    content.expect(monster.attributes["maxHp"] > 0, monster, "maxHp", "a number above 0",
                   "there is none");
    const auto mind = aiClassNamed(monster.aiClass);
    // These two minds may have an empty attackArea; for the others both sides have to be above 0.
    const bool needsNone = mind == AiClass::AiCoffin || mind == AiClass::AiTouch;
    content.expect(needsNone || (monster.attackArea.width > 0 && monster.attackArea.height > 0),
                   monster, "attackArea", "an area in which it attacks", "it is empty");
    for (const auto& [field, range] : {std::pair("wanderStayTime", monster.wanderStayTime),
                                       std::pair("hitStayTime", monster.hitStayTime)}) {
        // Equal bounds are allowed, which gives a fixed time: 2 and 2 passes, 3 and 2 does not.
        content.expect(
            range.min <= range.max, monster, field, "the least time before the most",
            engine::numberText(range.min) + " stands before " + engine::numberText(range.max));
    }
}

/// What a barrier strikes with. It plays "attack", whatever its skill is called, until that ends.
void checkBarrierBlow(Content& content, const BarrierRow& barrier) {
    const std::string& id = barrier.armatureId;
    const ArmatureRow* figure = content.tables.TB_armature.find(id);
    if (figure == nullptr) return;
    for (const std::string name : {"behit", "attack", "die"}) {
        const Content::Movement* movement = content.movement(figure->armature, name);
        // The barrier waits for these movements to end, which one that loops never does. A
        // movement that is absent is no mistake here.
        content.expect(movement == nullptr || !movement->loops, barrier, "armatureId",
                       "a figure whose " + name + " ends", "that of " + id + " loops");
    }
    // The rest concerns the blow, which a barrier that never attacks does not have.
    if (barrier.attackType == BarrierRow::AttackTypeIs::never) return;
    const bool canAttack = content.movement(figure->armature, "attack") != nullptr;
    content.expect(canAttack, barrier, "armatureId",
                   "a figure with a movement attack, since attackType is not 0", id + " has none");
    const SkilldataRow* skill = content.tables.TB_skilldata.find(barrier.skillId);
    if (skill == nullptr) return;
    content.expect(skill->hitTriggerBuff.empty(), barrier, "skillId",
                   "a skill without a hitTriggerBuff, which only fighters give",
                   barrier.skillId + " has one");
    // Boxes or parts may be listed under attack or under the name of the skill, so either will do.
    const bool strikes =
        touches(content.tables, id, "attack") || touches(content.tables, id, skill->name);
    // Without the movement attack the complaint above has told enough, so this one is held back.
    content.expect(!canAttack || strikes, barrier, "armatureId",
                   "a figure that strikes, since it has a skillId", id + " touches nobody");
}

/// A hero stays in the state that he enters a fight with until its movement ends.
void checkEntrance(Content& content, const CreateRoleRow& hero) {
    const ArmatureRow* figure = content.tables.TB_armature.find(hero.armatureFight);
    if (figure == nullptr) return;
    for (const char* movement : {"show", "runstop", "hitstop"}) {
        content.expect(content.movement(figure->armature, movement) != nullptr, hero,
                       "armatureFight", std::string("a figure with a movement ") + movement,
                       hero.armatureFight + " has none");
    }
    // The opposite of what checkMind() asks of sleepers and coffins, which need this very
    // movement.
    content.expect(content.movement(figure->armature, "fun1") == nullptr, hero, "armatureFight",
                   "a figure without fun1, in which he would come into a fight asleep",
                   hero.armatureFight + " has it");
}

}  // namespace

void checkFighters(Content& content) {
    for (const BarrierRow& barrier : content.tables.TB_barrier) {
        content.expect(!barrier.isCanBeDestroy || barrier.attributes["maxHp"] > 0, barrier, "maxHp",
                       "a number above 0, since it can be destroyed", "there is none");
        // Attacking after the fade-in needs a fadeInToAttackTime; for other attack types it may be
        // 0.
        content.expect(barrier.attackType != BarrierRow::AttackTypeIs::afterFadeIn ||
                           barrier.fadeInToAttackTime > 0,
                       barrier, "fadeInToAttackTime",
                       "a time above 0, since attackType is afterFadeIn", "there is none");
        // Traps count as timed whatever their attackType is, so they need an attackInterval too.
        const bool isTimed = barrier.attackType == BarrierRow::AttackTypeIs::byInterval ||
                             barrier.logicType == BarrierRow::LogicTypeIs::trap;
        content.expect(!isTimed || barrier.attackInterval > 0, barrier, "attackInterval",
                       "a time above 0, after which it comes again", "there is none");
        checkBarrierBlow(content, barrier);
        checkLoot(content, barrier);
    }
    for (const MonsterRow& monster : content.tables.TB_monster) {
        checkStrength(content, monster);
        checkLoot(content, monster);
        // Strength and loot do not depend on the figure and are checked before this; the mind and
        // the blows are skipped if a skill is a stranger's.
        if (!fits(content, monster, "armature", monster.armature, "skillIds", monster.skillIds))
            continue;
        checkMind(content, monster);
        // A coffin opens to call others.
        if (aiClassNamed(monster.aiClass) != AiClass::AiCoffin)
            checkTouch(content, monster.armature, monster.skillIds);
    }
    for (const CreateRoleRow& hero : content.tables.TB_createRole) {
        // The three chains are joined in a copy, so a skill that does not fit is told at
        // normalattackA even if it stands in B or C.
        std::vector<std::string> blows = hero.normalattackA;
        blows.insert(blows.end(), hero.normalattackB.begin(), hero.normalattackB.end());
        blows.insert(blows.end(), hero.normalattackC.begin(), hero.normalattackC.end());
        if (fits(content, hero, "armatureFight", hero.armatureFight, "normalattackA", blows))
            checkTouch(content, hero.armatureFight, blows);
        // Needs only the figure, so it runs whether or not the blows fit.
        checkEntrance(content, hero);
    }
}

}  // namespace game

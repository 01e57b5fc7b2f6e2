/*
 * Looks for kinds of skills, projectiles, passive skills, buffs and monsters that the packaged
 * tables define but bring into no fight. A survey starts from the heroes' normal attacks, the
 * skill levels and the monsters, follows the ids in their rows and collects pointers to the rows
 * that it reaches. An overload of expectKinds for each type of row then asks whether at least one
 * collected row has a given kind, and a kind without one adds a failure of its own. The pointers
 * lead into tables that the test owns, so those have to outlive the survey.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/file/Files.h"
#include "tools/check/Content.h"

// Code that no row calls for is code that nobody has seen work.

using namespace game;

namespace {

/// The things of one table that a player can meet, and what is asked of them.
template <class Row>
struct Met {
    // Kept by reference, so that a check can look up further rows, as the one for buffs does with
    // their attributes.
    const Content& content;
    std::string_view table;
    std::set<const Row*> rows{};

    /// False when it was there already, or is no row.
    bool add(const Row* row) { return row != nullptr && rows.insert(row).second; }

    // One fitting row is enough. A miss is added as a failure that does not end the test, so a
    // single run names all kinds that are missing.
    template <class Test>
    void expect(const std::string& kind, const Test& test) const {
        if (std::ranges::any_of(rows, [&](const Row* row) { return bool(test(*row)); })) return;
        ADD_FAILURE() << "nothing is met in play that has " << kind << " in " << table;
    }
    /// One row for each of these values of a field.
    void expectEach(const std::string& name, int Row::*field,
                    std::initializer_list<int> values) const {
        // The value goes into the text of the failure: the name camp and the value 2 make "camp
        // 2".
        for (const int value : values) {
            expect(name + " " + std::to_string(value),
                   [&](const Row& row) { return row.*field == value; });
        }
    }
};

/// Follows the heroes' books and the monsters to all that they bring into a fight.
class Survey {
public:
    // The sets are declared before mContent and are therefore built before it, whatever the order
    // written here. That is why they take the parameter and not the member.
    explicit Survey(const Content& content)
        : monsters{content, "TB_monster"},
          skills{content, "TB_skilldata"},
          components{content, "SkillsData"},
          passives{content, "TB_passiveSkillData"},
          buffs{content, "TB_Buff"},
          mContent(content),
          mTables(content.tables) {
        for (const CreateRoleRow& hero : mTables.TB_createRole) {
            for (const auto* list : {&hero.normalattackA, &hero.normalattackB, &hero.normalattackC})
                for (const std::string& id : *list) meetSkill(id);
        }
        // It is not known here which kind of skill the id belongs to, so both tables are asked.
        // The one that has no such row yields null, which add refuses.
        for (const SkillLevRow& row : mTables.TB_skill_lev) {
            meetSkill(row.skillDataID);
            meetPassive(row.skillDataID);
        }
        // Every monster of the table counts as met, whether or not a scene places it.
        for (const MonsterRow& monster : mTables.TB_monster) {
            monsters.add(&monster);
            for (const std::string& id : monster.skillIds) meetSkill(id);
            for (const std::string& id : monster.passiveSkillId) meetPassive(id);
        }
    }

    Met<MonsterRow> monsters;
    Met<SkilldataRow> skills;
    Met<ComponentSpawn> components;
    Met<PassiveSkillDataRow> passives;
    Met<BuffRow> buffs;
    // Belongs to the movement of a figure and not to a row, so it has no set of its own.
    bool hasBuffOfAFrame = false;

private:
    // Adds a skill and then all that it leads to: its next part, its choices, its buffs and its
    // motions.
    void meetSkill(const std::string& id) {
        const SkilldataRow* skill = mTables.TB_skilldata.find(id);
        // Marks the skill before following it, which ends circles: when 2 leads to 6 and 6 back to
        // 2, the second visit to 2 returns here. It also keeps null from being read below.
        if (!skills.add(skill)) return;
        meetSkill(skill->nextPart);
        if (skill->specialSkillType) {
            for (const SkillChoice& choice : skill->specialSkillType->choices)
                meetSkill(choice.skill);
        }
        meetBuffs({&skill->useSelfBuff, &skill->hitSelfBuff, &skill->hitTriggerBuff});
        // Skills and motions are joined by name. Several figures may have a motion of that name,
        // and the motions of all of them count.
        for (const SkillsDataRow& figure : mTables.SkillsData) {
            const auto motion = figure.skills.find(skill->name);
            if (motion != figure.skills.end()) meetMotion(figure.armature, motion->second);
        }
    }
    // Takes the motion by reference, since the addresses of its spawns are kept beyond this call.
    void meetMotion(const std::string& armature, const SkillMotion& motion) {
        for (const auto& [_, spawns] : motion.components) {
            for (const ComponentSpawn& spawn : spawns) components.add(&spawn);
        }
        const Content::Movement* movement = mContent.movement(armature, motion.roleAttr.action);
        // Stays true once it is. A figure that lacks the movement adds nothing.
        hasBuffOfAFrame = hasBuffOfAFrame || (movement && movement->frameOf("addbuff"));
    }
    void meetPassive(const std::string& id) {
        const PassiveSkillDataRow* passive = mTables.TB_passiveSkillData.find(id);
        // For null add returns false too, so the lists are read from real rows alone.
        if (passives.add(passive)) meetBuffs({&passive->selfBuff, &passive->hitTriggerBuff});
    }
    // Takes pointers, because an initializer_list of the vectors themselves would copy each of
    // them.
    void meetBuffs(std::initializer_list<const std::vector<int>*> lists) {
        for (const std::vector<int>* ids : lists) {
            for (const int id : *ids) buffs.add(mTables.TB_Buff.find(id));
        }
    }

    const Content& mContent;
    const Tables& mTables;
};

void expectKinds(const Met<SkilldataRow>& skills) {
    using Row = SkilldataRow;
    using Special = SpecialSkill::KindIs;
    for (const int kind : {Special::reachInTime, Special::reachAtSpeed, Special::keptWay,
                           Special::choose, Special::keepInTime, Special::keepAtSpeed}) {
        // The field is optional, so a skill without one has to be ruled out before its kind is
        // compared.
        skills.expect("specialSkillType " + std::to_string(kind), [&](const Row& row) {
            return row.specialSkillType && row.specialSkillType->kind == kind;
        });
    }
    using Attack = Row::AttackTypeIs;
    skills.expectEach("attackType", &Row::attackType,
                      {Attack::byBox, Attack::normal, Attack::fell, Attack::float_, Attack::fly,
                       Attack::fall, Attack::recline});
    using Behave = Row::SkillBehaveTypeIs;
    skills.expectEach("skillBehaveType", &Row::skillBehaveType,
                      {Behave::attack, Behave::cure, Behave::position});
    skills.expect("tipsType", [](const Row& row) { return row.tipsType.has_value(); });
    skills.expect("armature", [](const Row& row) { return !row.armature.empty(); });
    skills.expect("beHitFollow", [](const Row& row) { return row.beHitFollow.has_value(); });
    skills.expect("otherSkillCD", [](const Row& row) { return row.otherSkillCD.has_value(); });
    // Needs the prefix and the length: 10030012 counts, while 1003001 is one character too short.
    skills.expect("the id of a chase", [](const Row& row) {
        return row.skillId.size() >= 8 && row.skillId.starts_with("1003");
    });
}

void expectKinds(const Met<ComponentSpawn>& components) {
    using Row = ComponentSpawn;
    // Pointers to members let one loop check all flags, with the name beside each for the failure.
    const std::pair<const char*, bool Row::*> flags[] = {
        {"isEffect", &Row::isEffect},      {"isBindRole", &Row::isBindRole},
        {"isBack", &Row::isBack},          {"isYCurve", &Row::isYCurve},
        {"isZCurve", &Row::isZCurve},      {"isVertical", &Row::isVertical},
        {"isFollow", &Row::isFollow},      {"isCurTarget", &Row::isCurTarget},
        {"isHitBehind", &Row::isHitBehind}};
    for (const auto& flag : flags) {
        components.expect(flag.first, [&](const Row& row) { return row.*flag.second; });
    }
    components.expect("delayTime", [](const Row& row) { return row.delayTime > 0; });
}

void expectKinds(const Met<PassiveSkillDataRow>& passives) {
    using Row = PassiveSkillDataRow;
    using Start = Row::StartConditionIs;
    passives.expectEach("startCondition", &Row::startCondition,
                        {Start::always, Start::hits, Start::isHit, Start::kills, Start::hpChanges,
                         Start::aboutToDie, Start::startsSkill, Start::clock});
    using Condition = Row::ConditionTypeIs;
    passives.expectEach(
        "conditionType", &Row::conditionType,
        {Condition::hpBelow, Condition::hpAbove, Condition::inState, Condition::atOnce});
    using Action = Row::ActionTypeIs;
    passives.expectEach(
        "actionType", &Row::actionType,
        {Action::throwProp, Action::strikeArea, Action::clones, Action::endCooldowns});
}

void expectKinds(const Met<BuffRow>& buffs) {
    using Composition = BuffRow::Composition_typeIs;
    buffs.expectEach("composition_type", &BuffRow::composition_type,
                     {Composition::restart, Composition::stack, Composition::extend});
    buffs.expect("start_time", [](const BuffRow& row) { return row.start_time > 0; });
    // A buff names its attribute by id, while these are keys, so each amount goes through
    // TB_attribute first. An amount below 0 takes something away and does not count as giving it;
    // 0 does count.
    for (const std::string key : {"hp", "energy", "unbeatable", "endure", "vertigo", "durance",
                                  "silent", "immobility", "vertigoImmunity"}) {
        const auto givesIt = [&](const BuffAmount& amount) {
            const AttributeRow* row = buffs.content.tables.TB_attribute.find(amount.attribute);
            return row != nullptr && row->key == key && amount.amount >= 0;
        };
        buffs.expect("a buff_effect that gives " + key, [&](const BuffRow& row) {
            return std::ranges::any_of(row.buff_effect, givesIt);
        });
    }
}

void expectKinds(const Met<MonsterRow>& monsters) {
    using Row = MonsterRow;
    monsters.expectEach("camp", &Row::camp, {Row::CampIs::enemy, Row::CampIs::friend_});
    monsters.expect("appearAction", [](const Row& row) { return row.appearAction.has_value(); });
    monsters.expect("dieEffect", [](const Row& row) { return row.dieEffect.has_value(); });
    monsters.expect("flyPropId", [](const Row& row) { return row.flyPropId != 0; });
    monsters.expect("isBeHitMove 0", [](const Row& row) { return !row.isBeHitMove; });
    monsters.expect("CBtnValid", [](const Row& row) { return row.CBtnValid; });
}

// The survey refers to content and points into the rows of tables, so both are declared before it
// and destroyed after it.
TEST(FightKindsTest, EveryKindOfSkillProjectileBuffAndMonsterIsMet) {
    const engine::Files package(PACKAGE_FOLDER);
    const Tables tables(package);
    const RowLines lines;
    const Content content(package, tables, lines);
    const Survey survey(content);
    expectKinds(survey.skills);
    expectKinds(survey.components);
    expectKinds(survey.passives);
    expectKinds(survey.buffs);
    expectKinds(survey.monsters);
    EXPECT_TRUE(survey.hasBuffOfAFrame) << "by an event addbuff of a skill's movement";
}

}  // namespace

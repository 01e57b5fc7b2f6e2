/*
 * Sets up monsters whose behaviour a test can foresee. The constructor appends its own skills and
 * monsters to the tables and then lends and starts the minds, so the rows are in place before a
 * test creates its first role. Tests put a hero and monsters on the stage, let time pass, and look
 * at the state of a role or into the blackboard of its mind, which is found by the entity's id.
 */
#pragma once

#include "src/world/ai/AiMgr.h"
#include "src/world/ai/minds/AiEntity.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "tests/world/TestStage.h"

namespace game {

/// A stage on which monsters think, by rows of the test's own. Their skills are mere gestures that
/// hit nobody, so the hero stays where he is put.
class WithMinds : public OnStage {
protected:
    // The values are the mosterId of the rows below, from Brawler = 1 to Sweeper = 15, so the
    // order here and the numbers there must change together. A new kind goes to the end, with a
    // row of its own, and LastKind moves on to it.
    enum Kind {
        Brawler = 1,
        Sleeper,
        Patrol,
        Boss,
        Coward,
        Healer,
        Fairy,
        Turret,
        Charger,
        Coffin,
        Lump,
        Muddled,
        Nameless,
        HealerWithoutCure,
        Sweeper,
        LastKind = Sweeper,
    };

    WithMinds() {
        // Rows build on one another: sweep takes the activeRange and skillCDTime of leap, and leap
        // takes what it does not give itself from jab. A change to jab therefore reaches the other
        // skills as well.
        addRows(the<Tables>().TB_skilldata, R"(
jab
    name: wakeup
    skillBehaveType: attack
    targetType: one
    activeRange: 60, 0, 160, 100
    skillCDTime: 1

skillId        | skillBehaveType | activeRange      | skillCDTime
lunge like jab | attack          | 0, 0, 600, 200   | 60
leap like jab  | attack          | 0, 0, 600, 200   | 8
mend like jab  | cure            | 0, 0, 300, 200   | 60
blink like jab | position        | 0, 0, 0, 0       | 60

sweep like leap
    targetType: none
)");
        // The fourteen other rows start from row 1, so whatever is changed there changes them too,
        // unless they give the column themselves. Some are odd on purpose: 12 has a chance of 1.5,
        // and 14 pairs AiCure with jab, which is an attack and no cure.
        addRows(the<Tables>().TB_monster, R"(
1
    armature: 20000002
    skillIds: jab
    activationArea: 100, 0, 600, 400
    alertArea: 300
    alertTime: 1500
    patrolArea: -400
    patrolInterval: 500
    wanderArea: 800, 200
    attackArea: 240, 80
    attackDistance: 120, beside
    closePlayerChance: 1
    attackChance: 1
    fleeChanceAfterAttack: 1
    fleeChance: 0, 0, 1
    deadCallMoster: (11, 2, 5)
    alwaysCallMoster: 11, 2, 2, 0
    facePlayer: 1
    maxHp: 1000
    speed: 300

mosterId  | aiClass         | alertType | mosterType | skillIds     | closePlayerChance
2 like 1  | AiMonsterCommon | sleep     | normal     | jab          | 1
3 like 1  | AiMonsterCommon | patrol    | normal     | jab          | 1
4 like 1  | AiMonsterCommon | stand     | boss       | jab          | 1
5 like 1  | AiMonsterCommon | stand     | normal     | mend         | 0
6 like 1  | AiCure          | stand     | normal     | mend         | 1
7 like 1  | AiSpreadFairy   | stand     | normal     | blink        | 0
8 like 1  | AiStand         | stand     | normal     | jab          | 1
9 like 1  | AiTouch         | stand     | normal     | jab          | 1
10 like 1 | AiCoffin        | sleep     | normal     | jab          | 1
11 like 1 | AiStand         | stand     | normal     | mend         | 1
12 like 1 | AiMonsterCommon | stand     | normal     | jab          | 1.5
13 like 1 | AiClever        | stand     | normal     | jab          | 1
14 like 1 | AiCure          | stand     | normal     | jab          | 1

15 like 1
    skillIds: sweep
    facePlayer: 0
)");
        engine::Services::lend<Minds>(minds);
        minds.start();
    }

    template <class Table>
    static void addRows(Table& table, const std::string& rows) {
        // The table is given the text of its own file with the new rows behind it; the line break
        // keeps the first of them off the file's last line. Anything in the list that read returns
        // fails the test, but the test goes on.
        EXPECT_EQ(table.read(the<engine::Files>().read(table.path()) + "\n" + rows),
                  std::vector<std::string>());
    }

    /// It looks to the left.
    Monster& monster(int kind, float x, float y = 200) {
        return put(Monster::create(
            *stage, {.id = getLocalEntityId(), .monsterId = kind, .position = {x, y}}));
    }
    Player& hero(float x, float y = 200) {
        return put(Player::create(*stage, {.id = getLocalEntityId(),
                                           .professionId = ROLE_PROFESSION_KNIFE,
                                           .level = 10,
                                           .armatureId = "101000",
                                           .position = {x, y}}));
    }

    // The result of find is used unchecked, so the role must have a mind by now.
    Blackboard& thoughtsOf(const Entity& role) { return minds.find(role.entityId)->blackboard; }
    Entity* targetOf(const Entity& role) { return thoughtsOf(role).target.get(); }
    // State and skill must match at the same moment. The wait ends as soon as they do, and after
    // mostSeconds at the latest.
    bool comesToCast(const Entity& role, const std::string& skill, double mostSeconds = 10) {
        return passUntil([&] { return role.state == "skill" && role.skillId == skill; },
                         mostSeconds);
    }
    /// Announces a hit as a blow does, without any of its effects.
    static void announceHit(const Entity& attacker, Entity& victim) {
        // The flag is up only while push runs, so a listener called from there finds the victim in
        // the middle of being hit, and later code does not.
        victim.isRightNowBeHit = true;
        the<NotifyMgr>().push(fight::Struck,
                              engine::Value::table({{"behitEntityId", victim.entityId},
                                                    {"hitEntityId", attacker.entityId}}));
        victim.isRightNowBeHit = false;
    }

    // This initializer runs before the constructor's body, which already needs the reference.
    AiMgr& minds = the<AiMgr>();
};

}  // namespace game

/*
 * Sweeps the monster table twice. One test puts each enemy row above LastKind before a hero, waits
 * for it to cast and then has a clone mind drive the hero for ten seconds, expecting no errors;
 * the other has watch() hunt a hero with each enemy row in three ways and checks the tally it
 * returns.
 */
#include "tests/world/ai/HuntedHero.h"
#include "tests/world/ai/WithMinds.h"

namespace game {

using EveryMonsterTest = WithMinds;

TEST_F(EveryMonsterTest, CastsAtAHeroWhoComesAndKeepsItsWitsUnderHisBlows) {
    addRows(the<Tables>().TB_skilldata,
            "cut like 1001\n    skillBehaveType: attack\n    activeRange: 70, 0, 200, 70\n");
    for (const MonsterRow& row : the<Tables>().TB_monster) {
        if (row.mosterId <= LastKind || row.camp != MonsterRow::CampIs::enemy) continue;
        SCOPED_TRACE(row.mosterId);
        const engine::Weak<Monster> foe = &monster(row.mosterId, 2000);
        // Wounded, so that a healer has work.
        foe->attribute.set(Attr::hp, foe->attribute[Attr::maxHp] / 2);
        Player& fighter = hero(1920);
        fighter.attribute.set(Attr::maxHp, 1e9);
        fighter.attribute.set(Attr::hp, 1e9);
        // A foe that is gone by then passes too, so the weak pointer is asked before the state is
        // read.
        EXPECT_TRUE(passUntil([&] { return !foe || foe->state == "skill"; }, 30));

        minds.bindClone(fighter, {"cut"}, 1);
        pass(10);
        // Taken out as they are checked, so that the errors of one row are not charged to the
        // next.
        EXPECT_EQ(std::exchange(errors, {}), std::vector<std::string>());
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
    }
}

TEST_F(HuntedHero, IsNeverForgottenByAnyMonsterNorStruckByOneHeCannotSee) {
    for (const MonsterRow& row : the<Tables>().TB_monster) {
        if (row.camp != MonsterRow::CampIs::enemy) continue;
        for (const Does what : {Does::Stand, Does::Walk, Does::HideInACorner}) {
            const Strikes strikes = watch(row, what);
            EXPECT_LT(strikes.longestRest, LongestRest)
                << row.mosterId << ", " << static_cast<int>(what);
            EXPECT_EQ(strikes.unseen, 0) << row.mosterId;
        }
    }
}

}  // namespace game

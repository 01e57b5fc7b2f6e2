/*
 * Plays whole fights on a bare stage and checks what must hold however they go. The first test
 * records two brawls from one seed step by step and compares them, with a third from another seed
 * as a counter-check. The second throws random skills at a mixed crowd for up to thirty seeds,
 * then lets it come to rest and inspects each fighter. The last kills one monster of each kind
 * that has a death effect. Randomness comes from the shared engine::Random, so seeding it makes a
 * run repeatable.
 */
#include "src/base/PlayerSettings.h"
#include "src/state/role/DTRole.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Player.h"
#include "tests/world/TestStage.h"

namespace game {
namespace {

/// The game's own heroes and monsters, left to themselves.
class WholeFight : public OnStage {
protected:
    /// Where everybody was, in which state and how hurt, at each step of a brawl.
    std::vector<std::string> brawl(std::uint64_t seed) {
        // One test brawls several times on the same stage, so the fighters of the last brawl go
        // first, then the minds that steered them.
        for (const Entity* entity : stage->getEntities()) stage->removeEntity(entity->entityId);
        the<AiMgr>().destroy();
        pass(5);
        // Waits end on whole steps, where the rounding of a later hour would tell.
        clock = static_cast<engine::ManualClock*>(
            &engine::Services::provide<engine::Clock>(std::make_unique<engine::ManualClock>()));
        // Seeding comes after the five seconds above, so numbers drawn while the old fight fades
        // cannot shift the new one.
        the<engine::Random>().seed(seed);
        // The former manager was destroyed above, so the Minds service has to be lent the one that
        // exists now.
        engine::Services::lend<Minds>(the<AiMgr>());
        the<AiMgr>().start();
        for (const CreateRoleRow* row : the<Tables>().TB_createRole.byId()) {
            Player& hero = put(Player::create(*stage, {.id = getLocalEntityId(),
                                                       .professionId = row->id,
                                                       .level = 5,
                                                       .armatureId = row->armatureFight,
                                                       .position = {2000, 200}}));
            the<AiMgr>().bindClone(hero, {row->aiCommonSkillId}, 1);
        }
        // Six bandits, at 1600, 1760, 1920, 2080, 2240 and 2400, stand on both sides of the heroes
        // at 2000.
        for (float x = 1600; x < 2500; x += 160) {
            put(Monster::create(
                *stage, {.id = getLocalEntityId(), .monsterId = Bandit, .position = {x, 150}}));
        }
        std::vector<std::string> course;
        for (int step = 0; step < 600; ++step) {
            steps(1);
            // One string a step holds everybody in the order of the stage, so a change in that
            // order counts as a difference too.
            std::string& now = course.emplace_back();
            for (const Entity* entity : stage->getEntities()) {
                now += entity->state + " " + std::to_string(entity->x()) + " " +
                       std::to_string(entity->attribute[Attr::hp]) + "; ";
            }
        }
        return course;
    }

    static constexpr int Bandit = 12001002;
};

// Sound is switched off for the second brawl only, so playing it must not draw from the random
// numbers of the fight or change its timing.
TEST_F(WholeFight, GoesTheSameWayWithTheSameSeedHeardOrNot) {
    listenTo(fight::Struck);
    const std::vector<std::string> first = brawl(3);
    // Two brawls in which nobody strikes would also be equal, so the first has to hold more than
    // ten blows.
    EXPECT_GT(heard[fight::Struck].size(), 10U);
    the<PlayerSettings>().isOpenSound = false;
    const std::vector<std::string> second = brawl(3);
    // Both courses have 600 entries, so the index fits both. The assertion stops at the first step
    // that differs, since the later ones would only follow from it.
    for (std::size_t step = 0; step < first.size(); ++step) {
        ASSERT_EQ(second[step], first[step]) << "step " << step;
    }
    // If the seed had no effect, the comparison above would prove nothing.
    EXPECT_NE(brawl(4).back(), first.back());
}

TEST_F(WholeFight, HoweverWildLeavesEverybodyOnHisFeet) {
    const Tables& tables = the<Tables>();
    auto& random = the<engine::Random>();
    // Draws from the seeded generator. The upper bound is the size less one, so the collection
    // must not be empty.
    const auto anyOf = [&](const auto& all) { return all[random.whole(0, std::ssize(all) - 1)]; };
    std::map<Actor*, std::vector<std::string>> skillsOf;
    std::vector<Actor*> fighters;
    the<DTRole>().mPlayerID = LOCAL_ENTITY_IDS + 1'000'000;
    for (int seed = 1; seed <= 30 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        random.seed(seed);
        for (const CreateRoleRow* row : tables.TB_createRole.byId()) {
            // Seed 1 makes the row with id 2 the hero, seed 2 the row with id 1, and so on by
            // turns. The other professions fight against him on the monsters' team.
            const bool isHero = row->id == 1 + seed % 2;
            Player& player = put(
                Player::create(*stage, {.id = isHero ? the<DTRole>().mPlayerID : getLocalEntityId(),
                                        .professionId = row->id,
                                        .level = 5,
                                        .armatureId = row->armatureFight,
                                        .position = {2000, 200}}));
            if (!isHero) {
                player.team = ENTITYTEAM::MONSTER;
                player.enemyTeams = {ENTITYTEAM::PLAYER};
            }
            for (const SkilldataRow& skill : tables.TB_skilldata) {
                if (tables.SkillsData.find(row->armatureFight)->skills.contains(skill.name)) {
                    skillsOf[&player].push_back(skill.skillId);
                }
            }
            fighters.push_back(&player);
        }
        // Fills the crowd up to seven with monsters drawn at random. One without skills is drawn
        // again, because anyOf could pick nothing for it later.
        while (fighters.size() < 7) {
            const MonsterRow& row = *anyOf(tables.TB_monster.byId());
            if (row.skillIds.empty() || row.appearAction) continue;
            fighters.push_back(&put(Monster::create(
                *stage,
                {.id = getLocalEntityId(), .monsterId = row.mosterId, .position = {2100, 200}})));
            skillsOf[fighters.back()] = row.skillIds;
        }
        // The checks at the end of the round go through raw pointers to all fighters, so nobody
        // may die and leave the stage before them.
        for (Actor* fighter : fighters) {
            fighter->isHurtEnemyValid = fighter->isChangeHpValid = false;
        }
        for (int step = 0; step < 600; ++step) {
            // No mind thinks while the world stands still.
            Actor& next = *anyOf(fighters);
            // A fighter gets a new skill only when he stands idle. If the one drawn is busy, the
            // step passes without an order.
            if (!next.isFrozen() && next.state == ROLESTATE_STAND) {
                // The place is set before the direction, which is reckoned from it: at 1850 he
                // turns towards 2000 from the left, at 2150 from the right.
                next.setPosition({static_cast<float>(random.whole(1850, 2150)), 200});
                next.showChangeInstance.setDirectionByPos({2000, 200});
                next.stateEventInstance.turnToSkillWithData(
                    tables.TB_skilldata.find(anyOf(skillsOf[&next])));
            }
            steps(1);
        }
        // Gives the skills begun in the last steps time to run out, so that whatever is still out
        // of place now would stay so.
        pass(12);
        for (const Actor* fighter : fighters) {
            SCOPED_TRACE(fighter->armatureId());
            EXPECT_TRUE(fighter->state == ROLESTATE_STAND || fighter->state == ROLESTATE_FUN)
                << fighter->state;
            EXPECT_FALSE(fighter->isFrozen());
            EXPECT_NEAR(fighter->getZPoint(), 0, 0.01);
            EXPECT_EQ(fighter->display().rotation(), 0);
            EXPECT_EQ(fighter->display().anchor(), fighter->defaultAnchorPoint());
            EXPECT_EQ(fighter->display().color(), fighter->armatureColor);
            EXPECT_TRUE(fighter->display().isVisible());
        }
        // Whatever else the skills put among the elements must have gone, leaving the fighters
        // alone.
        EXPECT_EQ(stage->getElements().size(), fighters.size());
        for (const Element* element : stage->getElements()) stage->removeEntity(element->entityId);
        // The pointers end with their fighters. A fighter of the next round could get an old
        // address and would add his skills to those of the former owner.
        fighters.clear();
        skillsOf.clear();
    }
}

TEST_F(WholeFight, WhoeverHasADeathEffectShowsAllOfItUnmirroredAndGoes) {
    int tried = 0;
    for (const MonsterRow& row : the<Tables>().TB_monster) {
        if (!row.dieEffect) continue;
        SCOPED_TRACE(row.mosterId);
        ++tried;
        // The weak pointer turns empty when the body is destroyed, which is how the checks below
        // see it go.
        const engine::Weak<Monster> monster =
            &put(Monster::create(*stage, {.id = getLocalEntityId(),
                                          .monsterId = row.mosterId,
                                          .position = {2000, 200},
                                          .direction = ELEMENTDIRE::RIGHT}));
        monster->updateInfoInstance.updateHp(0);
        // The scale is compared with its sign: an effect mirrored along with its owner would have
        // a negative scaleX and would not be counted.
        const auto isEffect = [&](const auto& child) {
            const auto* effect = dynamic_cast<const engine::Armature*>(child.get());
            return effect && effect->data().name == row.dieEffect->armature &&
                   effect->scaleX() == static_cast<float>(row.dieEffect->scale);
        };
        const auto isShown = [&] {
            return monster && std::ranges::any_of(monster->children(), isEffect);
        };
        // First the effect appears, then it ends, then the body goes. isShown is false for a
        // missing body as well, so the check that the monster still exists tells an effect that
        // ended from one that was lost with it.
        EXPECT_TRUE(passUntil(isShown));
        EXPECT_TRUE(passUntil([&] { return !isShown(); }));
        EXPECT_TRUE(monster) << "the effect is cut short when the body goes first";
        EXPECT_TRUE(passUntil([&] { return !monster; }));
    }
    // Without this the test would pass on a table in which no monster has a death effect.
    EXPECT_GT(tried, 0);
}

}  // namespace
}  // namespace game

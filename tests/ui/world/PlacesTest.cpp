/*
 * Tries out the barriers of the real maps: what sets each off, whom it hurts, and whether it stays
 * or opens the ground. A test enters a map with the monsters held still, moves hero and monster to
 * measured places around a barrier, strikes it or waits, and watches hit points, entities and
 * walkable areas. The last tests use the same maps for auto-fight, the runner's feet and loot.
 */
#include "src/world/ground/Ground.h"
#include "tests/ui/InFight.h"

namespace game {

namespace {

/// The barriers of the real tables with their real figures, in the practice server's fights.
class PlacesLongTest : public InFight {
protected:
    static constexpr int Camp = 18010002;
    static constexpr int Stockade = 18010004;
    static constexpr int Street = 18010005;
    static constexpr int Temple = 18010009;
    static constexpr int Crypt = 18010010;

    // Runs before each test, so every one begins logged in at level 60.
    PlacesLongTest() { logInAsHero(60); }

    /// Nobody attacks there.
    void enterLevel(int level) {
        enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", level}}));
        // Held before the 3 seconds pass, so nobody walks off or strikes while the map settles.
        mStill = the<AiMgr>().hold();
        passSeconds(3);
    }

    static constexpr int Keg = 13060012;
    static constexpr int Cask = 13060013;
    static constexpr int Post = 13060014;
    static constexpr int Grate = 13060015;
    static constexpr int Lamp = 13060016;
    static constexpr int Stakes = 13060017;

    // Null also once the barrier is gone, which the tests take as the sign that it has broken.
    static Entity* barrier(int id) {
        for (Entity* one : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::BARRIER)) {
            if (one->barrierData->id == id) return one;
        }
        return nullptr;
    }
    /// Puts a monster there; the answer tells whether it has been hurt or slain since.
    static std::function<bool()> bystanderAt(engine::Point place) {
        Entity* monster = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER).at(0);
        monster->setPosition(place);
        // Keeps the id and not the pointer, since the monster may be slain and removed before the
        // answer is asked for.
        return [id = monster->entityId] {
            const Entity* left = the<SceneMgr>().getEntity(id);
            return left == nullptr || isHurt(*left);
        };
    }
    static bool isHurt(const Entity& one) {
        return one.attribute[Attr::hp] < one.attribute[Attr::maxHp];
    }
    // The number of separate pieces of walkable ground: 2 while the stakes bar the way, 1 when
    // they have burnt down.
    static int walkAreas() { return the<SceneMgr>().getMap()->stage().ground().areas().area(); }

    /// From the left.
    void strike(int id) {
        // A failed ASSERT leaves this method but not the test that called it.
        ASSERT_NE(barrier(id), nullptr);
        // From 110 to the left he faces the barrier, and what he sets rolling goes to the right.
        hero().setPosition(barrier(id)->position() - engine::Point{110, 0});
        play("press j");
    }

private:
    // The monsters rest as long as this lives, which is from enterLevel to the end of the test.
    Minds::Hold mStill;
};

}  // namespace

TEST_F(PlacesLongTest, APowderKegGoesOffUnderFriendAndFoe) {
    enterLevel(Camp);
    // The monster stands 150 to the right and the hero will stand 110 to the left, so one blast
    // has to reach both.
    const auto isCaught = bystanderAt(barrier(Keg)->position() + engine::Point{150, 0});
    strike(Keg);
    passSeconds(1);
    // A second after the blow the monster is still whole: the keg doesn't go off at once, and the
    // blow itself hasn't reached him.
    EXPECT_FALSE(isCaught());
    ASSERT_TRUE(passUntil([] { return isHurt(hero()); }, 5));
    play("picture keg.png");
    EXPECT_TRUE(passUntil([&] { return isCaught() && !barrier(Keg); }, 3));
}

TEST_F(PlacesLongTest, ThePracticePostHitsBackAndStays) {
    enterLevel(Camp);
    strike(Post);
    EXPECT_TRUE(passUntil([] { return isHurt(hero()); }, 5));
    play("wait 1\npicture post.png");
    EXPECT_NE(barrier(Post), nullptr);
}

TEST_F(PlacesLongTest, ACaskRollsAheadAndOverAMonster) {
    enterLevel(Street);
    // Far beyond the hero's blow, and on the side to which the cask rolls.
    const auto isCaught = bystanderAt(barrier(Cask)->position() + engine::Point{400, 0});
    strike(Cask);
    EXPECT_TRUE(passUntil(isCaught, 3));
    play("picture cask.png");
    EXPECT_FALSE(isHurt(hero()));
}

TEST_F(PlacesLongTest, TheMonksLampHurtsOnlyMonsters) {
    enterLevel(Temple);
    // With the 3 seconds of enterLevel, 7 have passed in which the lamp must not have reached the
    // monsters where they lie.
    passSeconds(4);
    for (const Entity* sleeper : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER))
        EXPECT_FALSE(isHurt(*sleeper));
    const engine::Point lamp = barrier(Lamp)->position();
    hero().setPosition(lamp - engine::Point{90, 0});
    // Hero and monster stand 90 from the lamp on either side, so distance can't be why only one of
    // them is hurt.
    const auto isCaught = bystanderAt(lamp + engine::Point{90, 0});
    EXPECT_TRUE(passUntil(isCaught, 5));
    play("picture lamp.png");
    EXPECT_FALSE(isHurt(hero()));
}

TEST_F(PlacesLongTest, AGrateSpitsAtWhoeverStandsOnIt) {
    enterLevel(Crypt);
    hero().setPosition(barrier(Grate)->position());
    // He neither strikes nor moves; standing there has to be enough.
    EXPECT_TRUE(passUntil([] { return isHurt(hero()); }, 6));
    play("picture grate.png");
}

TEST_F(PlacesLongTest, TheBurningStakesPartTheGroundUntilTheyHaveBurntDown) {
    enterLevel(Stockade);
    EXPECT_EQ(walkAreas(), 2);
    const engine::Point stakes = barrier(Stakes)->position();
    hero().setPosition(stakes - engine::Point{200, 0});
    // He walks towards the stakes from 200 away and must still be on their left after two seconds.
    play("hold d 2\npicture stakes.png");
    EXPECT_LT(hero().x(), stakes.x);
    EXPECT_TRUE(passUntil([] { return walkAreas() == 1; }));
}

TEST_F(PlacesLongTest, AutoFightGoesOnToTheDoorAfterTheStakesHaveStoppedIt) {
    enterLevel(Stockade);
    const int first = the<SceneMgr>().getSceneId();
    play("tap btnAutoFight");
    ASSERT_TRUE(passUntil([] {
        for (Entity* monster : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER)) {
            // Done at each look, so monsters that come later fall too. Those of another team are
            // spared.
            if (monster->team == ENTITYTEAM::MONSTER) monster->updateInfoInstance.addHurt(1e6);
        }
        // With his foes gone, running means that he is on his way to the door.
        return hero().state == ROLESTATE_RUN;
    }));
    // If the stakes had already burnt down, nothing would be in his way and the test would prove
    // nothing.
    ASSERT_EQ(walkAreas(), 2);
    EXPECT_TRUE(passUntil([first] { return the<SceneMgr>().getSceneId() != first; }, 60));
}

TEST_F(PlacesLongTest, TheFootOnWhichARunnerStandsSlidesLittleHoweverFastHeIsAndWhoeverMovesHim) {
    enterLevel(Camp);
    const auto feet = [] {
        const auto place = [](const char* name) {
            // The difference of two world points drops what the camera adds; put on the hero's
            // position, it gives the foot's place on the ground.
            return hero().position() + hero().armature()->bone(name)->toWorld({}) -
                   hero().toWorld({});
        };
        return std::array{place("foot1"), place("foot2")};
    };
    const auto slideOver = [&](double seconds) {
        constexpr float Sole = 12;
        double slide = 0, way = 0;
        for (double left = seconds; left > 0; left -= engine::Director::StepSeconds) {
            const float from = hero().x();
            const auto before = feet();
            steps(1);
            const auto after = feet();
            for (const std::size_t foot : {0, 1}) {
                // A foot counts as standing if it is at most 12 above the hero's own height both
                // before and after the step.
                if (std::max(before[foot].y, after[foot].y) > hero().y() + Sole) continue;
                slide += std::abs(after[foot].x - before[foot].x);
                way += std::abs(hero().x() - from);
            }
        }
        // At 0.12 a standing foot slips 12 for every 100 that he moves. If he never moved, the
        // quotient would be infinite or not a number, and the comparison would fail as it should.
        return slide / way;
    };
    play("finger down 200 150\nfinger move 300 150\nwait 0.2");
    EXPECT_LT(slideOver(1), 0.12);
    play("finger up\nwait 1");
    for (const float speed : {200.0f, 500.0f}) {
        hero().armature()->play(ROLEACTION_RUN);
        // Now an action moves him instead of the finger: 1.2 seconds to the left, which is 240 at
        // speed 200 and 600 at 500. The measuring runs from 0.2 to 1.1 seconds, so start and end
        // stay out of it.
        hero().runAction(engine::act::moveBy(1.2, {-1.2f * speed, 0}));
        passSeconds(0.2);
        EXPECT_LT(slideOver(0.9), 0.12) << speed;
        passSeconds(0.2);
    }
}

TEST_F(PlacesLongTest, EveryKindOfLootLiesOnTheGroundAndIsTaken) {
    enterLevel(Camp);
    Entity* monster = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER).at(0);
    // Far enough away that the loot isn't taken as soon as it falls.
    monster->setPosition(hero().position() + engine::Point{420, 20});
    const auto drops = [] { return the<SceneMgr>().getEntitiesByType(ENTITYTYPE::DROPITEM); };
    play(R"(server pushes COMMON_MONSTER_DROP {"lock_gold": 5, "money": 30, "HP": {"1": 20}, )"
         R"("item": {"14020301": 1}, "equip": {"15090003": 1, "15090007": 1}, )"
         R"("soul": {"12010001": 1, "12010005": 1}, "monster_system_id": )" +
         std::to_string(monster->id) + "}\nwait 1.5\npicture loot.png");
    // Bound gold, money, hit points and the item make four, and two pieces of gear and two souls
    // make eight.
    EXPECT_EQ(drops().size(), 8U);
    play("wait 1.2\npicture souls.png");
    // The two souls go by themselves, before he has taken a step.
    EXPECT_TRUE(passUntil([&] { return drops().size() == 6; }, 5));
    while (!drops().empty()) {
        // A copy, because the entity it is read from will be gone when it is looked up.
        const std::string drop = drops().front()->entityId;
        hero().setPosition(drops().front()->position());
        // Each round must clear the drop that he stands on, or the test ends here; the loop can't
        // run for ever.
        ASSERT_TRUE(passUntil([&] { return !the<SceneMgr>().getEntity(drop); }, 2));
    }
    play("picture taken.png");
}

}  // namespace game

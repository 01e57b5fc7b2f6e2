/*
 * Tests what a skill lets loose: effects, projectiles, the marks that warn of them, and a few
 * related sprites and movements. Most tests describe components in the text form of the skill
 * tables, have the hero cast them, and step the stage while they watch positions, hits and
 * lifetimes. Offsets are written for an owner who faces left, so a negative xDistance leads
 * forward, and both are mirrored when he faces right. Time passes only through the stepping
 * helpers, which is why places and durations can be worked out beforehand.
 */
#include "src/base/GeometryHelpers.h"
#include "src/world/components/AttItemSprite.h"
#include "src/world/components/Effect.h"
#include "src/world/components/FlyProp.h"
#include "src/world/components/FlyPropTips.h"
#include "src/world/components/SmokeAction.h"
#include "tests/world/OwnRows.h"

namespace game {
namespace {

using engine::Point;

/// The hero stands at (1000, 200) and faces left.
class SkillComponentTest : public WithOwnRows {
protected:
    SkillComponentTest() : hero(putHero({1000, 200})) {
        // Components name these rows by their last four digits, so id: 9002 is row 25009002. That
        // one bursts at a scale of 2 by 3, while 25009007 asks for a movement that cannot be
        // played.
        addRows(the<Tables>().TB_flyprop, R"(
25009001
    hurt_number: 1
    pauseHitTime: 0
    perDamageCount: 1
    weight: 600
25009002 like 25009001
    dieArmature: puppet, short, (2, 3)
25009003 like 25009001
    isCanBeHit: 1
    beHitArmature: puppet, cast
25009004 like 25009003
    damageCount: 1
25009005 like 25009001
    aimCount: 3
25009006 like 25009001
    tipsType: action
25009007 like 25009001
    dieArmature: puppet, unknown)");
    }

    /// Teaches the skill "test", which lets these components loose, and has the hero cast it. Those
    /// of frame 0 are there on return.
    void cast(const std::string& components) {
        // Both rows are needed: the skill "test" names cast_puppet, and the entry of that name in
        // SkillsData holds the components. The step afterwards is what sets those of frame 0 free.
        addRows(the<Tables>().TB_skilldata, "test\n    name: cast_puppet");
        addRows(the<Tables>().SkillsData,
                "puppet\n    cast_puppet: roleAttr: (action: cast), puppet: (" + components + ")");
        hero.cast("test");
        steps(1);
    }

    FlyProp& projectile() const { return *all<FlyProp>().at(0); }
    template <class Kind>
    double secondsUntilNo() {
        // Gives up after 400 steps, so something that never ends yields a large number instead of
        // a hanging test; callers have to compare the result. If there is none to begin with, the
        // result is 0.
        int count = 0;
        for (; !all<Kind>().empty() && count < 400; ++count) steps(1);
        return count * engine::Director::StepSeconds;
    }
    /// Where the projectile is last seen.
    Point landing() {
        // The shared pointer keeps the projectile alive after the stage has dropped it, so its
        // last position can still be read. The wait is for all projectiles, not just for this one.
        const auto flying = projectile().shared_from_this();
        secondsUntilNo<FlyProp>();
        return flying->position();
    }
    static void expectNear(Point found, Point wanted) {
        EXPECT_LT(distanceBetween(found, wanted), 0.1) << found.x << ", " << found.y;
    }

    Caster& hero;
};

TEST_F(SkillComponentTest, EachComesOnceAtItsFrameAndADelayedOneOutlastsTheSkill) {
    // A moveTime of 9 outlasts the test, so the count of effects is the count of those that have
    // come.
    cast(R"((startFrame: 6, action: stand, moveTime: 9, isEffect: 1),
            (startFrame: 6, delayTime: 0.2, action: stand, moveTime: 9, isEffect: 1),
            (startFrame: 12, action: stand, moveTime: 9, isEffect: 1))");
    ASSERT_TRUE(passUntil([&] { return !all<Effect>().empty(); }));
    EXPECT_EQ(hero.getCurrentFrameIndex(), 6);
    steps(3);
    EXPECT_EQ(all<Effect>().size(), 1U);

    // Ends the work on the skill's frames. The delayed effect, already due, still comes, but that
    // of frame 12 does not, even after another second.
    hero.skillFrame.updateFrameInfo(false);
    pass(0.15);
    EXPECT_EQ(all<Effect>().size(), 2U);
    pass(1);
    EXPECT_EQ(all<Effect>().size(), 2U);
}

TEST_F(SkillComponentTest, ItStartsScaledAndMirroredWithItsOwner) {
    hero.setScale(1.2f);
    hero.setDirection(1);
    cast("(action: stand, position: (40, 20, 40), rotation: 30, moveTime: 1, xDistance: -100)");
    // The offset is scaled and mirrored: 1000 - 40 * 1.2 = 952 and 200 + 20 * 1.2 = 224. The
    // height of 40 is not scaled, nor is the way, which is mirrored and leads from 952 to 1052.
    expectNear(projectile().position(), {952, 224});
    EXPECT_EQ(projectile().getZPoint(), 40);
    EXPECT_EQ(projectile().display().rotation(), -30);
    EXPECT_EQ(projectile().display().scaleX(), -1);
    EXPECT_EQ(projectile().scaleX(), 1.2f);
    expectNear(landing(), {1052, 224});
}

TEST_F(SkillComponentTest, AnEffectEndsWithItsMovementOrWithBothLoopAndWay) {
    cast(R"((action: short, moveTime: 2, isEffect: 1), (action: stand, moveTime: 0.2, isEffect: 1),
            (action: stand, moveTime: 1, isEffect: 1))");
    // The waits add up to 0.15, 0.25, 0.35, 0.45, 0.95 and 1.05 seconds. The short movement is
    // over after about 0.2, long before its moveTime of 2. The second effect has finished its way
    // by then but stays until its loop is through, and the third stays for its way of one second.
    for (const auto& [seconds, left] :
         {std::pair{0.15, 3U}, {0.1, 2U}, {0.1, 2U}, {0.1, 1U}, {0.5, 1U}, {0.1, 0U}}) {
        pass(seconds);
        EXPECT_EQ(all<Effect>().size(), left);
    }
}

TEST_F(SkillComponentTest, ABoundEffectFollowsItsOwnerAndRestsInHisHitStop) {
    cast(R"((action: stand, position: (-30, 0, 0), moveTime: 5, isEffect: 1, isBindRole: 1),
            (action: stand, moveTime: 1, xDistance: -400, isEffect: 1))");
    const auto effects = all<Effect>();
    hero.setPosition({1200, 100});
    hero.setDirection(1);
    steps(2);
    // The offset keeps the side it had at the cast, 1200 - 30, although the effect itself turns
    // with him; mirrored it would be at 1230.
    expectNear(effects[0]->position(), {1170, 100});
    EXPECT_TRUE(effects[0]->isReverseDirection());

    hero.playActionInstance.pauseWithHit();
    steps(4);
    // At 400 a second, 20 is the way of the 0.05 seconds before the hit stop. The four steps since
    // then added nothing, even for this effect, which is not bound to him.
    expectNear(effects[1]->position(), {980, 200});
    steps(4);
    EXPECT_LT(effects[1]->x(), 980);
}

TEST_F(SkillComponentTest, AProjectileStrikesItsOwnersEnemiesAndBurstsAtTheEndOfItsWay) {
    const Caster& foe = putFoe({800, 200});
    cast("(action: strike, position: (0, 0, 30), moveTime: 0.5, xDistance: -400, id: 9002)");
    pass(0.55);
    EXPECT_EQ(foe.hitsTaken, 1);
    EXPECT_LT(foe.attribute[Attr::hp], 1000);
    EXPECT_EQ(hero.hitsTaken, 0);
    // After 0.55 seconds the way of 0.5 is over and the burst is playing, at the height of the
    // projectile and in the scale of its row. The projectile's own picture is hidden meanwhile.
    // What remains of the burst is about 0.15 seconds.
    ASSERT_TRUE(projectile().skillArmature);
    EXPECT_EQ(projectile().skillArmature->y(), 30);
    EXPECT_EQ(projectile().skillArmature->scaleY(), 3);
    EXPECT_FALSE(projectile().display().isVisible());
    EXPECT_NEAR(secondsUntilNo<FlyProp>(), 0.15, 0.05);
}

TEST_F(SkillComponentTest, ThatOfABigOwnerStrikesWhereItIsSeen) {
    hero.setScale(2);
    const Caster& foe = putFoe({800, 200});
    // The two differ in nothing but their height, 60 and 40, so a single hit shows that height
    // decides.
    cast(R"((action: strike, position: (0, 0, 60), moveTime: 0.5, xDistance: -400, id: 9001),
            (action: strike, position: (0, 0, 40), moveTime: 0.5, xDistance: -400, id: 9001))");
    pass(0.55);
    EXPECT_EQ(foe.hitsTaken, 1) << "only the lower one is not above his head";
}

TEST_F(SkillComponentTest, WithoutAWayItEndsWithItsMovementEvenIfItsBurstCannotBePlayed) {
    cast("(action: short, id: 9002), (action: short, id: 9007)");
    pass(0.25);
    // Both movements have ended. The projectile of 9007 left at once, as its burst cannot be
    // played, so the one found here is that of 9002.
    ASSERT_EQ(all<FlyProp>().size(), 1U);
    EXPECT_TRUE(projectile().skillArmature);
    EXPECT_LT(secondsUntilNo<FlyProp>(), 0.25);
}

TEST_F(SkillComponentTest, APassiveSkillsProjectileNeedsItsOwnerAndHasNoBurst) {
    const auto record = getSkillComponentEntityDataByAuto(hero, "puppet#25009002@short");
    put(SkillComponent::create(*stage, record));
    // The movement takes 0.2 seconds, and a burst would add to that, although row 25009002 has
    // one.
    EXPECT_NEAR(secondsUntilNo<FlyProp>(), 0.2, 0.03);

    stage->removeEntity(hero.entityId);
    EXPECT_FALSE(SkillComponent::create(*stage, record));
    stage->preview = true;
    EXPECT_TRUE(SkillComponent::create(*stage, record));
}

TEST_F(SkillComponentTest, OnceShotDownItNeitherHitsNorIsHit) {
    Caster& foe = putFoe({700, 200});
    cast("(action: strike, moveTime: 5, xDistance: -1500, id: 9003)");
    foe.skillWeight = 500;
    ASSERT_TRUE(foe.isBeHitValid(projectile()));
    projectile().turnToBeHit(foe, {}, {});
    EXPECT_FALSE(foe.isBeHitValid(projectile()));
    // It goes after about a second instead of flying for its 5. At 300 a second, that time would
    // have brought it from 1000 to 700, where the foe stands, so the missing hit means something.
    EXPECT_NEAR(secondsUntilNo<FlyProp>(), 1, 0.05);
    EXPECT_EQ(foe.hitsTaken, 0);
}

TEST_F(SkillComponentTest, ASpentSeekerDoesNotStrikeAgainWhileItBursts) {
    const Caster& foe = putFoe({800, 260});
    cast("(action: strike, moveTime: 3, xDistance: -900, isFollow: 1, id: 9004)");
    // Its way would take 3 seconds. It ends sooner because row 25009004 allows one hit, and it
    // must not use the rest of its stay beside the foe for a second.
    EXPECT_LT(secondsUntilNo<FlyProp>(), 2);
    EXPECT_EQ(foe.hitsTaken, 1);
}

TEST_F(SkillComponentTest, AnAimedOneTakesTheNearestEnemyInFrontAndWithinItsReach) {
    const std::string aimed = "action: stand, moveTime: 0.5, xDistance: -400, isCurTarget: 1";
    const struct {
        const char* what;
        std::string more;
        Point foe, landing;
    } cases[] = {
        {"flies its whole way", "", {760, 380}, {680, 440}},
        {"an arc lands on him", ", isYCurve: 1", {760, 380}, {760, 380}},
        {"one from above too", ", isVertical: 1", {760, 380}, {760, 380}},
        {"just out of reach", "", {680, 440}, {600, 200}},
        {"behind", "", {1100, 200}, {600, 200}},
        {"behind, and may", ", isHitBehind: 1", {1100, 200}, {1400, 200}},
        {"on the spot", "", {1000, 200}, {1000, 200}},
        {"on the spot, in an arc", ", isYCurve: 1", {1000, 200}, {1000, 200}},
    };
    std::string components;
    // Frame 99 keeps them from coming during the step of cast; the loop below creates them one at
    // a time. The bare entry at the end closes the list after the last comma.
    for (const auto& c : cases) components += "(startFrame: 99, " + aimed + c.more + "), ";
    cast(components + "(startFrame: 99)");
    for (int number = 1; const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Caster& foe = putFoe(c.foe);
        const auto record =
            getSkillComponentEntityData(hero, "test#puppet#" + std::to_string(number++));
        put(SkillComponent::create(*stage, record.value()));
        expectNear(landing(), c.landing);
        // Leaves the next case with its own foe as the only enemy to aim at.
        stage->removeEntity(foe.entityId);
    }
}

TEST_F(SkillComponentTest, AMarkWarnsAtOnceIsWhereItLandsAndFadesAfterIt) {
    Caster& foe = putFoe({1150, 120});
    cast(R"((delayTime: 0.5, action: stand, position: (0, 0, 300), moveTime: 0.5, xDistance: -400,
            zDistance: -300, isCurTarget: 1, isVertical: 1, id: 9006))");
    const FlyPropTips& mark = *all<FlyPropTips>().at(0);
    // The foe is behind the hero, but one that comes from above takes him even without
    // isHitBehind. The mark is there although the projectile is still delayed by half a second.
    expectNear(mark.position(), {1150, 120});
    EXPECT_EQ(mark.zOrder(), 102);
    // The mark stands on the stage as well, but must not count as an enemy.
    EXPECT_EQ(getEnemysByEntity(foe), std::vector<Entity*>{&hero});

    // The place was fixed at the cast, so neither the mark nor the landing follows him.
    foe.setPosition({900, 200});
    ASSERT_TRUE(passUntil([&] { return !all<FlyProp>().empty(); }));
    pass(0.25);
    // Half of the fall is over: 300 - 300 * 0.25 / 0.5 = 150.
    EXPECT_NEAR(projectile().getZPoint(), 150, 1);
    expectNear(landing(), {1150, 120});
    steps(2);
    EXPECT_EQ(mark.getCurrentMovementID(), "die");
    EXPECT_LT(secondsUntilNo<FlyPropTips>(), 1);
}

TEST_F(SkillComponentTest, AMarkGoesWithItsOwnerButTheProjectileFliesOn) {
    hero.setDirection(1);
    cast("(action: stand, moveTime: 1, xDistance: -300, id: 9006)");
    expectNear(all<FlyPropTips>().at(0)->position(), {1300, 200});
    stage->removeEntity(hero.entityId);
    steps(2);
    EXPECT_TRUE(all<FlyPropTips>().empty());
    expectNear(landing(), {1300, 200});
}

TEST_F(SkillComponentTest, ASeekerGoesFromEnemyToEnemyUpToItsLimit) {
    std::vector<Caster*> foes;
    // The jumps are about 209, 156, 161 and 112 long, all within the findRadius of 220. The fourth
    // foe is therefore spared by the aimCount of 3 and not by distance.
    for (const Point place : {Point{800, 260}, {700, 140}, {560, 220}, {450, 200}}) {
        foes.push_back(&putFoe(place));
    }
    cast("(action: strike, moveTime: 4, xDistance: -1200, isFollow: 1, findRadius: 220, id: 9005)");
    EXPECT_LT(secondsUntilNo<FlyProp>(), 3);
    for (std::size_t i = 0; i < foes.size(); ++i) EXPECT_EQ(foes[i]->hitsTaken, i < 3 ? 1 : 0) << i;
}

TEST_F(SkillComponentTest, ASeekerChasesTwiceAsFastAndKeepsItsCourseWhenTheEnemyIsGone) {
    const Caster& foe = putFoe({1900, 200});
    cast("(action: stand, moveTime: 1, xDistance: -500, isFollow: 1, findRadius: 2000)");
    steps(2);
    const float turn = projectile().x();
    // At 500 a second it first flies 0.05 seconds to the left, to 975, before it turns to the foe.
    EXPECT_NEAR(turn, 975, 13);
    pass(0.2);
    EXPECT_NEAR(projectile().x(), turn + 200, 26);
    EXPECT_TRUE(projectile().isReverseDirection());

    stage->removeEntity(foe.entityId);
    pass(0.5);
    // It chases at 1000 a second, and goes on at that speed without the foe: 200 and then 500
    // more. The 0.3 seconds left make up its moveTime of 1 again, counted from the turn.
    EXPECT_NEAR(projectile().x(), turn + 700, 26);
    EXPECT_NEAR(secondsUntilNo<FlyProp>(), 0.3, 0.03);
}

TEST_F(SkillComponentTest, ASeekerWithoutSpeedOrTimeKeepsAPlaceAndEnds) {
    putFoe({950, 200});
    cast(R"((action: stand, moveTime: 0.5, isFollow: 1),
            (action: stand, xDistance: -80, isFollow: 1))");
    // Fetched while it is still on the stage, since it ends almost at once. With no time to fly
    // in, it goes straight to the end of its way, 80 ahead; the other has time but no way, and
    // stays where it began despite the foe nearby.
    const auto atOnce = all<FlyProp>().at(1)->shared_from_this();
    expectNear(landing(), {1000, 200});
    expectNear(atOnce->position(), {920, 200});
    EXPECT_TRUE(all<FlyProp>().empty());
}

TEST_F(SkillComponentTest, AChaseOfSomebodyGivenStopsAtHisSide) {
    const Caster& foe = putFoe({700, 200});
    int arrivals = 0;
    FollowAction chase(hero, {.duration = 5, .moveBy = {}}, [] {});
    chase.start({foe.entityId, 400, 50, [&] { ++arrivals; }});
    pass(2);
    // Time runs on after he has arrived, but the callback comes once, and he stays 40 short of the
    // foe, on the side he came from.
    EXPECT_EQ(arrivals, 1);
    expectNear(hero.position(), {740, 200});
}

TEST_F(SkillComponentTest, AnItemSpriteIsSeenWhileItPlays) {
    int ends = 0;
    auto* sprite =
        hero.add(engine::make<AttItemSprite>(hero, std::vector<std::string>{"13030203", "13030204"},
                                             AttItemSprite::ITEMSPRITE_SKILL, [&] { ++ends; }));
    EXPECT_FALSE(sprite->isVisible());
    sprite->PlayerAction();
    EXPECT_TRUE(sprite->isVisible());
    pass(2);
    EXPECT_FALSE(sprite->isVisible());
    EXPECT_EQ(ends, 1);
}

TEST_F(SkillComponentTest, SmokeLeavesWhenAPuffHasPlayed) {
    // The weak handle does not keep the smoke alive, so it turns false when the stage lets go of
    // it.
    const engine::Weak<SmokeAction> smoke =
        stage->add(engine::make<SmokeAction>(SmokeAction::Mixed));
    EXPECT_GE(smoke->children().size(), 3U);
    const auto movementOf = [](const auto& puff) {
        return static_cast<const engine::Armature&>(*puff).currentMovement();
    };
    // Movements are compared as text, which works while their numbers have a single digit: up to
    // "action3" they are red, from "action4" on black.
    EXPECT_LE(movementOf(smoke->children().front()), "action3") << "a red one";
    EXPECT_GE(movementOf(smoke->children().back()), "action4") << "a black one";
    pass(0.2);
    EXPECT_TRUE(smoke);
    pass(1);
    EXPECT_FALSE(smoke);
}

}  // namespace
}  // namespace game

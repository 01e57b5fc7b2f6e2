/*
 * Passive skills are tested by wounding the hero by shares of his full life, or by letting him
 * fight by himself, and then reading attributes, buffs and cooldowns. The fixture brings him into
 * the scene at level 100 and waits for foes, so every test starts with opponents present. Time has
 * to pass after each wound before its effects are read.
 */
#include "src/rules/fight/BuffMgr.h"
#include "tests/ui/world/Runs.h"

namespace game {

namespace {

/// A hero who has learned his whole book, among the wolves of the practice server.
class BookPassivesTest : public Runs {
protected:
    BookPassivesTest() {
        logInAsHero(100);
        enterQuietly();
        // A fixed seed makes the chance-driven effects repeatable.
        the<engine::Random>().seed(2);
        passUntil([] { return !foes().empty(); });
    }

    static bool hasBuffOf(const Entity& entity, int buffId) {
        // Buffs are stored under their group, so the id has to be translated before the lookup.
        return entity.buffInfoInstance.buffData().contains(the<BuffMgr>().getGroupId(buffId));
    }
    static double life() { return hero().attribute[Attr::hp] / hero().attribute[Attr::maxHp]; }
    // The share is of full life, not of what is left: 2 is a deadly blow and a negative share
    // heals.
    void lose(double share) {
        hero().updateInfoInstance.addHurt(std::floor(hero().attribute[Attr::maxHp] * share));
        passSeconds(0.5);
    }
};

}  // namespace

TEST_F(BookPassivesTest, WithHisBackToTheRiverHeStrikesHarderUntilHeIsHealed) {
    const double attack = hero().attribute[Attr::physicalAttack];
    lose(0.6);
    EXPECT_EQ(hero().attribute[Attr::physicalAttack], attack);
    // After 0.6 he has 40% left and gains nothing; now at 20% his attack rises by a tenth or more.
    // Healing by half brings him to 70% and ends it.
    lose(0.2);
    EXPECT_GE(hero().attribute[Attr::physicalAttack], attack * 1.1);
    lose(-0.5);
    EXPECT_EQ(hero().attribute[Attr::physicalAttack], attack);
}

TEST_F(BookPassivesTest, HeOutlivesOneDeadlyBlowAndCannotBeTouchedForAMoment) {
    lose(2);
    EXPECT_FALSE(hero().isDead());
    EXPECT_GE(life(), 0.09);
    EXPECT_LT(life(), 0.35);
    EXPECT_TRUE(hero().attribute.is(Attr::unbeatable));
    EXPECT_TRUE(passUntil([] { return !hero().attribute.is(Attr::unbeatable); }, 3));
    lose(2);
    EXPECT_TRUE(hero().isDead());
}

TEST_F(BookPassivesTest, HisBlowsBreakArmourAndHisKillsHealHimAndEndHisCooldowns) {
    constexpr int BrokenArmour = 70000205;
    constexpr int Mending = 70000206;
    const std::string resting = "1101";
    // The cooldown is long enough that a value below 100 later means it was cut short.
    hero().skillCDInstance.setCD(resting, true, 1000);
    bool hasBroken = false;
    bool hasMended = false;
    bool hasRefreshed = false;
    mQuiet.reset();
    // They have a chance at each blow, so a short fight can end without one of them.
    for (int fights = 0; fights < 10 && !(hasBroken && hasMended && hasRefreshed); ++fights) {
        if (fights > 0) {
            enterBy(protocolno::COMMON_SCENE_CHANGE, {});
            enterBamboo();
        }
        the<UIMainMgr>().isAutoFight = true;
        the<UIMainMgr>().autoFight(false);
        playOut("with the whole book", [&] {
            // The flags gather over the whole fight, since a buff may be gone again before it
            // ends.
            for (const Entity* foe : foes()) hasBroken |= hasBuffOf(*foe, BrokenArmour);
            hasMended |= hasBuffOf(hero(), Mending);
            hasRefreshed |= hero().skillCDInstance.getCD(resting) < 100;
        });
    }
    EXPECT_TRUE(hasBroken);
    EXPECT_TRUE(hasMended);
    EXPECT_TRUE(hasRefreshed);
}

}  // namespace game

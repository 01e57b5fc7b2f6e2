/*
 * Measures how long a hero who does nothing survives among a dungeon's foes. Each run logs in,
 * seeds the random numbers, lets auto-fight bring him to a wave of at least three, walks him into
 * its middle and then only counts time. The test takes the mean over each chapter's dungeons and
 * seeds.
 */
#include "tests/ui/world/Runs.h"

namespace game {

namespace {

/// Somebody lays the phone aside in the middle of a fight. He is of the level that the dungeon asks
/// for, and has what the story gives.
class StandingStillLongTest : public Runs, public testing::WithParamInterface<int> {
protected:
    StandingStillLongTest() { mHasTrained = false; }

    /// Until a third of his life is left, or a minute is over.
    double secondsToDanger(int dungeon, int seed) {
        logInAsHero(the<Tables>().TB_gamelevel.find(dungeon)->needRoleLevel, GetParam());
        // Seeded after the login, so that whatever the login draws does not shift the numbers of
        // the fight.
        the<engine::Random>().seed(seed);
        enterDungeon(dungeon);
        meetAFullWave();
        walkIntoTheirMiddle();
        const auto& attribute = hero().attribute;
        double seconds = 0;
        // The attributes are held by reference and so are read afresh at each step. Of 900 points,
        // 300 or fewer end the count.
        while (seconds < 60 && attribute[Attr::hp] > attribute[Attr::maxHp] / 3) {
            passSeconds(engine::Director::StepSeconds);
            seconds += engine::Director::StepSeconds;
        }
        return seconds;
    }

private:
    /// Whoever comes with fewer than three falls by himself.
    void meetAFullWave() {
        setAutoFight(true);
        const auto comeAtLeastThree = [] {
            constexpr std::size_t few = 2;
            const std::vector<Entity*> wave = foes();
            if (wave.size() > few) return true;
            // A wave of one or two is reported to the server as hurt by 1e9 each, which makes room
            // for the next wave.
            for (const Entity* foe : wave) {
                the<GnetMgr>().send(protocolno::COMMON_MONSTER_HURT,
                                    Value::list({Value::list({foe->entityId, 1e9, 1})}));
            }
            return false;
        };
        ASSERT_TRUE(passUntil(comeAtLeastThree, 60));
        setAutoFight(false);
    }

    static void setAutoFight(bool isOn) {
        the<UIMainMgr>().isAutoFight = isOn;
        the<UIMainMgr>().autoFight(false);
    }

    void walkIntoTheirMiddle() {
        const auto isThere = [this] {
            const std::vector<Entity*> wave = foes();
            engine::Point middle;
            // Each foe adds his share of the mean: for three at 100, 200 and 600 the middle is
            // 300. A hero at 290 is within 20 of that and no longer steers sideways.
            for (const Entity* foe : wave) middle += foe->position() * (1.0f / wave.size());
            const engine::Point way = middle - hero().position();
            const engine::Point left{std::abs(way.x) > 20 ? way.x : 0,
                                     std::abs(way.y) > 20 ? way.y : 0};
            steer(left);
            return left == engine::Point();
        };
        passUntil(isThere, 10);
        // The walk may also end because its ten seconds are over, and then he would still be
        // steering.
        steer({});
    }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Profession, StandingStillLongTest, testing::Values(1, 2));

TEST_P(StandingStillLongTest, IsDangerousFromTheSecondChapterOn) {
    constexpr int chapters = 9;
    constexpr int seeds = 2;
    for (int chapter = 1; chapter <= chapters; ++chapter) {
        const std::vector<int>& dungeons = chapterOf(chapter).charpterLevelID;
        double mean = 0;
        for (const int dungeon : dungeons) {
            for (int seed = 1; seed <= seeds; ++seed) {
                // With five dungeons and two seeds each run weighs a tenth.
                mean += secondsToDanger(dungeon, seed) / dungeons.size() / seeds;
            }
        }
        tellOfChapter(chapter, GetParam(), "in danger after " + rounded(mean) + " s");
        if (chapter > 1) {
            // A run without danger counts about 60, so a chapter in which nobody is ever in danger
            // fails.
            EXPECT_LT(mean, 55) << chapter;
        }
    }
}

}  // namespace game

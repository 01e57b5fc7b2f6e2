/*
 * Fights out the dungeons of the practice server on auto-fight, once with each of two professions,
 * and sets bounds to deaths, helplessness and the hero's share of the damage. A test takes the
 * level from the tables, logs in, prepares what the server believes, enters, and lets playOut run
 * the fight to its end. Logging in also seeds the random numbers, and it reads mHasTrained, so
 * that flag must be set before it. Where the share counts, watchBlows listens to the traffic in
 * both directions.
 */
#include "practice/guild/Guilds.h"
#include "practice/server/Session.h"
#include "tests/ui/world/Runs.h"

namespace game {

namespace {

/// Auto-fight, with a hero of each profession at the level that a dungeon asks for. Those of the
/// story are won with what the story gives. SEED=7 in the environment plays other fights.
class DungeonsLongTest : public Runs, public testing::WithParamInterface<int> {
protected:
    void logInAt(int level) {
        logInAsHero(level, GetParam());
        // Seeded at each login, so a fight doesn't depend on how many numbers the fights before it
        // have drawn. Without SEED the seed is 1; a SEED that isn't a number makes std::stoul
        // throw.
        const char* seed = std::getenv("SEED");
        the<engine::Random>().seed(seed ? std::stoul(seed) : 1);
    }

    // Expects the hero to be inside already. The step given to playOut is empty, since auto-fight
    // does the steering. A lost fight is reported without ending the test, so the dungeons after
    // it are still played.
    Run expectToWin(int dungeon, int level, int mostDeaths = 0) {
        SCOPED_TRACE(dungeon);
        the<UIMainMgr>().isAutoFight = true;
        the<UIMainMgr>().autoFight(false);
        const Run run =
            playOut(std::to_string(dungeon) + " at level " + std::to_string(level), [] {});
        EXPECT_TRUE(run.isWon);
        EXPECT_LE(run.deaths, mostDeaths);
        return run;
    }

    /// Both give the hero's level.
    int enterLevel(int id) {
        const int level = the<Tables>().TB_gamelevel.find(id)->needRoleLevel;
        logInAt(level);
        enterDungeon(id);
        return level;
    }
    int enterElite(const CreamlevelRow& row) {
        const int level = levelOf(row.levelID.back());
        logInAt(level);
        // One hero has tries and stamina for a few fights a day.
        setTruth("tries", {});
        play("server sets energy 100");
        enterBy(protocolno::CHANLLENGE_CREAM_INSTANCE, Value::table({{"copy_id", row.fubenID}}));
        return level;
    }

    void playChapter(int number) {
        // Must come before the login in enterLevel, because enterAs takes halo, mount and books
        // away while he logs in.
        mHasTrained = false;
        const std::vector<int>& dungeons = chapterOf(number).charpterLevelID;
        double lifeLost = 0;
        for (const int id : dungeons) {
            const int level = enterLevel(id);
            // The first chapter forgives no death at all; later ones forgive one, and that only in
            // a dungeon with a boss.
            const int mostDeaths = number > 1 && hasBoss(id) ? 1 : 0;
            // Adds up to the mean over the chapter: two dungeons that cost 0.5 and 1.5 lives give
            // 1, which is told as 100 %. A fight can cost more than 1, as he may heal and get up
            // again.
            lifeLost += expectToWin(id, level, mostDeaths).lifeLost / dungeons.size();
        }
        tellOfChapter(number, GetParam(), "auto-fight costs " + rounded(100 * lifeLost) + " %");
    }

    /// Sums up what monsters lose from now on, and what the hero's own client has dealt of it.
    void watchBlows() {
        mDealt = mTaken = 0;
        // The hit points last told of each monster, by its id. Both listeners use the map after
        // this method has returned, so they share its ownership.
        const auto life = std::make_shared<std::map<std::int64_t, double>>();
        server->setCourier([=, this](const Value& message) {
            for (const auto& [place, monster] : message["p"]["monster"].entries())
                (*life)[monster[1].whole()] = monster[3].number();
            if (message["m"].whole() == protocolno::COMMON_MONSTER_HP) {
                const Value& hp = message["p"][1];
                // std::exchange stores the new figure and returns the old one: from 100 to 70 adds
                // 30.
                mTaken += std::exchange((*life)[hp[1].whole()], hp[2].number()) - hp[2].number();
            }
            // Passed on unchanged and at once; this courier merely reads along.
            return std::vector<practice::Server::Delivery>{{message}};
        });
        server->overhear([=, this](const practice::Request& request) {
            if (request.message != protocolno::COMMON_MONSTER_HURT) return;
            for (const auto& [place, hurt] : request.payload.entries())
                mDealt += std::min(hurt[2].number(), (*life)[hurt[1].whole()]);
        });
    }

    // Hit points since the last watchBlows. The tests use their quotient, the hero's share, which
    // is read when the fight is over.
    double mDealt = 0;
    double mTaken = 0;

    /// That of the strongest monster, where the dungeon's row names none.
    static int levelOf(int map) {
        const Tables& tables = the<Tables>();
        // A map without monsters counts as level 1.
        int level = 1;
        for (const auto& wave :
             tables.ScenesGridAndDistributeData.find(map)->monsterDistribuiteData) {
            for (const auto& [_, place] : wave) {
                level = std::max(level, tables.TB_monster.find(place.id)->mosterLevel);
            }
        }
        return level;
    }
};

}  // namespace

// The labyrinth relies on one odd and one even number here to have all its floors played.
INSTANTIATE_TEST_SUITE_P(Profession, DungeonsLongTest, testing::Values(1, 2));

// No death is forgiven here, not even at a boss.
TEST_P(DungeonsLongTest, TheBambooSeaIsWonWithoutADeath) {
    playChapter(1);
}

TEST_P(DungeonsLongTest, TheHarbourIsWon) {
    playChapter(2);
}

TEST_P(DungeonsLongTest, TheLandUnderTheCliffIsWon) {
    playChapter(3);
}

TEST_P(DungeonsLongTest, TheKilnsAreWon) {
    playChapter(4);
}

TEST_P(DungeonsLongTest, TheRegistryIsWon) {
    playChapter(5);
}

TEST_P(DungeonsLongTest, TheNightFerryAndTheSnowRoadAreWon) {
    playChapter(6);
}

TEST_P(DungeonsLongTest, TheLandBeyondThePassIsWon) {
    playChapter(7);
}

TEST_P(DungeonsLongTest, TheGateInTheLongWallIsWon) {
    playChapter(8);
}

TEST_P(DungeonsLongTest, TheOtherSideOfTheCliffIsWon) {
    playChapter(9);
}

TEST_P(DungeonsLongTest, TheEliteIsWon) {
    for (const CreamlevelRow* row : the<Tables>().TB_creamlevel.byId()) {
        // enterElite is an argument, so he is logged in and inside before expectToWin begins.
        // mHasTrained keeps its default, and no death is allowed.
        expectToWin(row->fubenID, enterElite(*row));
    }
}

TEST_P(DungeonsLongTest, LeaveNobodyHelplessForLong) {
    constexpr int seeds = 10;
    // Stakes rise under whoever lies there, and borrowed faces don't let go of him.
    for (const int dungeon : {18010010, 18050019, 18010021, 18010023, 18010024}) {
        // Null for a dungeon of the story. That decides both how he enters and whether he has
        // trained, and the latter must be settled before the login.
        const CreamlevelRow* elite = the<Tables>().TB_creamlevel.find(dungeon);
        mHasTrained = elite != nullptr;
        double mean = 0;
        for (int seed = 1; seed <= seeds; ++seed) {
            const int level = elite ? enterElite(*elite) : enterLevel(dungeon);
            // Has to follow the login, which has just set the same seed for every round.
            the<engine::Random>().seed(seed);
            // The mean of the longest spells, so a single bad fight may pass: nine of 5 seconds
            // and one of 20 give 6.5.
            mean += expectToWin(dungeon, level, 1).longestHelpless / seeds;
        }
        EXPECT_LT(mean, 7) << dungeon;
    }
}

TEST_P(DungeonsLongTest, TheLabyrinthIsWonFloorByFloor) {
    for (const MazeRow* floor : the<Tables>().TB_maze.byId()) {
        // The two heroes take turns.
        if (floor->lev % 2 != GetParam() % 2) continue;
        const int level = levelOf(floor->levelID.back());
        logInAt(level);
        // The server is told that today he has come as far as the floor before, so that this one
        // is next.
        setTruth("maze", Value::table({{"today_lev", floor->lev - 1}, {"maze", Value::table()}}));
        enterBy(protocolno::MAZE_LOGIN_IN_LEV, Value::table({{"maze_lev", floor->lev}}));
        expectToWin(floor->id, level);
    }
}

TEST_P(DungeonsLongTest, TeamDungeonsAreWonWithResidents) {
    for (const TeamdataRow* row : the<Tables>().TB_teamdata.byId()) {
        logInAt(row->fubenlv);
        ask(protocolno::TEAM_CREATE, Value::list({row->fubenlv, row->id}));
        // Time for the residents to join before the fight is started.
        passSeconds(15);
        watchBlows();
        enterBy(protocolno::TEAM_START_FIGHT, {});
        expectToWin(row->gamecopyID, row->fubenlv, 1);
        std::printf("    he dealt %s %% of it\n", rounded(100 * mDealt / mTaken).c_str());
        EXPECT_GT(mDealt / mTaken, 1 / 3.0);
    }
}

TEST_P(DungeonsLongTest, WorldBossesLeaveEachOfTenHisShare) {
    for (const int level : {35, 60, 100}) {
        for (const WorldbossRow* boss : the<Tables>().TB_worldboss.inOrder()) {
            logInAt(level);
            // The hour and minute come from the boss's own row, and the clock is set before he
            // asks to enter.
            server->setTime(MkTime(2024, 5, 1, boss->optime.hour, boss->optime.minute, 0));
            enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", boss->mapID}}));
            watchBlows();
            the<UIMainMgr>().isAutoFight = true;
            the<UIMainMgr>().autoFight(false);
            // Goes straight to playOut, since a win isn't asked for here, only few deaths and a
            // fair share.
            const std::string name = boss->bossName + " at level " + std::to_string(level);
            // The last one returns until the time is up.
            EXPECT_LE(playOut(name, [] {}).deaths, 3) << name;
            std::printf("    he dealt %s %% of it\n", rounded(100 * mDealt / mTaken).c_str());
            // An even share among ten is 0.1; between half and double of that will do.
            EXPECT_GT(mDealt / mTaken, 0.05) << name;
            EXPECT_LT(mDealt / mTaken, 0.2) << name;
        }
    }
}

TEST_P(DungeonsLongTest, TheGuildsContestIsNoWalkAtAnyLevel) {
    // A Friday.
    int day = 3;
    for (const int level : {20, 60, 100}) {
        logInAt(level);
        auto& guilds = server->shared<practice::Guilds>();
        // He must belong to a guild before he can sign it up.
        guilds.admit(*guilds.find(1), playerId);
        server->setTime(MkTime(2024, 5, day, 19, 9, 0));
        ask(protocolno::GUILD_BLOOD_SIGN_UP, {});
        // Signing up and entering have different times, so the clock is moved between the two
        // requests.
        server->setTime(MkTime(2024, 5, day, 19, 11, 50));
        enterBy(protocolno::GUILD_BLOOD_READY_BATTLE, {});
        watchBlows();
        const int contest = the<SceneMgr>().getSceneId();
        // Ninety seconds is a lower bound: a contest won sooner would be too easy.
        EXPECT_GT(expectToWin(contest, level, 1).seconds, 90);
        std::printf("    he dealt %s %% of it\n", rounded(100 * mDealt / mTaken).c_str());
        // The Friday after: the three levels fight on the 3rd, the 10th and the 17th.
        day += 7;
    }
}

TEST_P(DungeonsLongTest, WorldEventsAreWon) {
    for (const WorldEventRow* row : the<Tables>().TB_worldEvent.byId()) {
        logInAt(row->degree);
        enterBy(protocolno::WORLD_EVENTS_CHALLENGE, Value::table({{"id", row->id}}));
        // One death fewer than the row's dieCount: a row with 3 allows 2.
        expectToWin(row->id, row->degree, row->dieCount - 1);
    }
}

}  // namespace game

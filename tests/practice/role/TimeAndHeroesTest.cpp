/*
 * Covers what time does to a player's record and what state ready-made heroes are in. The first
 * tests move the server's clock by `step` or `setTime` and read the record from the world
 * afterwards. The others make heroes of many levels and compare them with the quests and dungeons
 * in the tables, so that whoever starts with one can go on playing at once.
 */
#include "practice/role/Growth.h"
#include "practice/role/Heroes.h"
#include "src/rules/quests/QuestRules.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

TEST(PracticeTimeTest, StaminaReturnsByTheMinuteAlsoWhileNobodyPlays) {
    Server server;
    std::int64_t id = 0;
    const auto stamina = [&] { return server.world().player(id)["basic"]["energy"].whole(); };
    {
        Client client(server);
        id = client.enterAsHero(20);
        // An hour passes before the stamina is lowered, to show that time spent at full stamina
        // earns nothing for later.
        server.step(3600);
        server.world().player(id).at("basic").set("energy", 10);
        // 150 seconds are two full minutes, so 10 becomes 12. The 30 seconds left over are kept,
        // and the next 30 complete the third minute.
        server.step(150);
        EXPECT_EQ(stamina(), 12) << "a full hour is not saved up";
        server.step(30);
        EXPECT_EQ(stamina(), 13);
    }
    server.step(0);
    server.setTime(server.calendar().now() + game::SecondsOfDay);
    Client again(server);
    again.enterAsHero(20);
    EXPECT_EQ(again.hear(protocolno::PLAYER_UPDATE_BASIC)["p"]["name"].text(), "沈青崖");
    // The day away has 1440 minutes, far more than he lacked, so this also shows that the return
    // stops at 100.
    EXPECT_EQ(stamina(), 100);
}

TEST(PracticeTimeTest, TheDayTurnsAtTheClientsMidnight) {
    Server server({.now = Calendar::timeOf("2024-05-01 23:59:00")});
    // This moment is 15:59 in UTC, so the calendar's day runs eight hours ahead of it.
    EXPECT_EQ(server.calendar().now(), 1714579140);
    EXPECT_EQ(server.calendar().secondsLeftToday(), 60);
    Client client(server);
    const std::int64_t id = client.enterAs("小梅");
    server.world().player(id).at("basic").set("buy_energy", 2);
    // Now it is 23:59:30 and the count must still stand; the second half minute reaches midnight
    // and clears it.
    server.step(30);
    EXPECT_EQ(server.world().player(id)["basic"]["buy_energy"].whole(), 2);
    server.step(30);
    EXPECT_EQ(server.world().player(id)["basic"]["buy_energy"].whole(), 0);
    // A day that does not exist yields no time, rather than one moved into March.
    EXPECT_FALSE(Calendar::timeOf("2024-02-30 0:0:0"));
}

TEST(PracticeTimeTest, AfterAClockThatWasAheadNobodyWaitsForHours) {
    Server server;
    Client client(server);
    const std::int64_t id = client.enterAsHero(20);
    Value& hero = server.world().player(id);
    const game::Time now = server.calendar().now();
    // Both waits are set to end a day from now, as if they had been noted by a clock that was
    // since put back. After 301 seconds they must be over all the same.
    hero.set("lottery", Value::table({{"turns", 0}, {"freeTurnAt", now + game::SecondsOfDay}}));
    hero.set("anvilCoolAt", now + game::SecondsOfDay).at("basic").set("strgcd_status", 0);
    server.step(1);
    server.step(300);
    EXPECT_EQ(server.world().player(id)["lottery"]["turns"].whole(), 1);
    EXPECT_EQ(server.world().player(id)["basic"]["strgcd_status"].whole(), 1);
}

TEST(PracticeHeroesTest, AReadyMadeHeroIsDressedAndHasTheNextQuestBeforeHim) {
    Server server({.tables = packagedTables()});
    for (const int level : {20, 60, 100, 130}) {
        Client client(server);
        // This is a copy from before the requests below, so the books in it can be walked through
        // while the server changes the record.
        const Value hero = server.world().player(client.enterAsHero(level));
        EXPECT_EQ(levelOf(server.tables(), hero), level);
        EXPECT_EQ(hero["worn"].size(), 8u);
        EXPECT_LE(hero["bag"].size(), 40u) << "there is room for loot";
        EXPECT_TRUE(std::ranges::any_of(hero["quests"].entries(), [&](const Value::Entry& quest) {
            return server.tables().TB_plotQuest.find(whole(quest.first))->questType ==
                       game::TASK_TYEP_MAIN &&
                   quest.second["state"].whole() == game::QUEST_STATUS_AVAILABLE;
        }));
        EXPECT_EQ(hero["icons"].has("yingxionglu"), level >= 60);
        if (level < 60) continue;
        // He is given nothing for this, so success shows that a hero from level 60 on already owns
        // what the next improvements cost.
        EXPECT_EQ(client.ask(protocolno::HALO_UP)["r"].whole(), msgno::SUCCESS);
        for (const auto& [book, exp] : hero["books"].entries()) {
            const Value about = Value::table({{"tid", whole(book)}});
            EXPECT_EQ(client.ask(protocolno::TPROMOTE_UP, about)["r"].whole(),
                      msgno::TPROMOTE_UP_SUC);
        }
        const Value weapon = Value::table({{"idx", 1}});
        EXPECT_EQ(client.ask(protocolno::EQUIP_UP_QUALITY, weapon)["r"].whole(), msgno::SUCCESS);
    }
    Client again(server);
    again.logIn("hero20");
    EXPECT_EQ(again.ask(protocolno::ACCOUNT_ROLES_GET)["p"]["listrole"].length(), 2u);
}

TEST(PracticeHeroesTest, AReadyMadeHerosNextDungeonIsOpenAndNewToHim) {
    using game::PlotQuestRow;
    Server server({.tables = packagedTables()});
    const std::vector<const PlotQuestRow*> quests = server.tables().TB_plotQuest.byId();
    for (int level = 1; level <= 130; ++level) {
        const Value hero =
            server.world().player(addReadyMade(server, {"account", "小梅", 1, level}));
        // The quests are in order of id, so the first main quest that sends him to a scene and is
        // not done is the next one.
        const auto next = std::ranges::find_if(quests, [&](const PlotQuestRow* quest) {
            return quest->questType == PlotQuestRow::QuestTypeIs::main &&
                   quest->followType == PlotQuestRow::FollowTypeIs::scene &&
                   !hero["questLog"]["done"].has(quest->refid);
        });
        // Whoever has done them all has no next dungeon to check.
        if (next == quests.end()) continue;
        const auto* dungeon = server.tables().TB_gamelevel.find((*next)->follow);
        EXPECT_FALSE(hero["copies"].has(dungeon->fubenID)) << level;
        // If the dungeon has a precondition, he must have done that one. If it is 0 there is none,
        // and then 0 must not stand among his copies either.
        EXPECT_NE(hero["copies"].has(dungeon->precondition), dungeon->precondition == 0) << level;
    }
}

TEST(PracticeHeroesTest, ADungeonWithoutAQuestIsNewToTheHeroOfExactlyItsLevel) {
    constexpr int NewDungeon = 18019999, FirstFight = 18110001;
    const ChangedTables tables;
    // The new row takes over the fields of 18010001 except for the level, and no quest has been
    // added that leads there.
    tables.add("TB_gamelevel",
               std::to_string(NewDungeon) + " like 18010001\n    needRoleLevel: 50");
    Server server({.package = tables});
    for (const int level : {1, 50, 51}) {
        const Value hero =
            server.world().player(addReadyMade(server, {"account", "小梅", 1, level}));
        // At 50 the dungeon is just open to him and still new; from 51 on it counts as done.
        EXPECT_EQ(hero["copies"].has(NewDungeon), level > 50) << level;
        EXPECT_TRUE(hero["copies"].has(FirstFight)) << "he begins in town";
    }
}

}  // namespace practice

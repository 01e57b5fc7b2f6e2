/*
 * Plays a server in the test's own process through Adventurer clients and checks what a town tells
 * those in it: who stands, moves and leaves there, which maps open, and where a traveller or
 * returning player is put down. Each test builds its own server, so roles and positions carry over
 * only within a test. An Adventurer leaves when its scope closes, which is how logouts are staged.
 * Messages are taken in the order in which they were pushed, so the order of the checks matters as
 * much as their content.
 */
#include <limits>

#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

// Takes Values rather than numbers, so that a test can also send text or NaN as a coordinate.
void walkTo(Client& client, const Value& x, const Value& y) {
    client.say(protocolno::COMMON_CHANGE_POS, Value::table({{"x", x}, {"y", y}}));
}

}  // namespace

TEST(PracticeTownTest, PeopleSeeEachOtherComeWalkChangeAndGo) {
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 20);
    {
        Adventurer qing(server, 21);
        // Two messages greet the newcomer: first who is there, then where they stand. Both have to
        // be taken here, because the last check on qing expects that none is left.
        EXPECT_EQ(qing.told(protocolno::COMMON_SYNC_DATA)["add_player"],
                  Value::list({mei.sceneRecord}));
        // Lists count from 1. A step is the id followed by x and y, which a scene record holds in
        // places 6 and 7.
        EXPECT_EQ(qing.told(protocolno::COMMON_SYNC_DATA)["move_player"][1],
                  Value::list({mei.id, mei.sceneRecord[6], mei.sceneRecord[7]}));
        EXPECT_EQ(mei.told(protocolno::COMMON_SYNC_DATA)["add_player"],
                  Value::list({qing.sceneRecord}));

        // Nobody is put down on somebody else.
        constexpr int X = 6;
        EXPECT_NE(qing.sceneRecord[X], mei.sceneRecord[X]);

        // Text and NaN are dropped without a word to the others: the next thing mei hears is the
        // step to 512.5.
        walkTo(qing, "far", 90);
        walkTo(qing, 500, std::numeric_limits<double>::quiet_NaN());
        walkTo(qing, 512.5, 90);
        EXPECT_EQ(mei.told(protocolno::COMMON_SYNC_DATA)["move_player"][1],
                  Value::list({qing.id, 512.5, 90}));
        // A place outside the town is not passed on as it was sent; mei hears an x above 0 instead
        // of -4000.
        walkTo(qing, -4000, 90);
        EXPECT_GT(mei.told(protocolno::COMMON_SYNC_DATA)["move_player"][1][2].number(), 0);

        // The halo is written straight into the record, without any request, and mei still hears
        // of the change.
        qing.record().set("halo", Value::table({{"cur_halo_id", 11}}));
        const Value update = mei.told(protocolno::COMMON_SYNC_DATA)["update_player"][1];
        EXPECT_EQ(update["player_id"].whole(), qing.id);
        EXPECT_EQ(update["halo_data"]["cur_halo_id"].whole(), 11);
        // Neither her own steps nor her new halo are told back to qing.
        EXPECT_TRUE(qing.hear(protocolno::COMMON_SYNC_DATA).isNothing());
    }
    EXPECT_EQ(mei.told(protocolno::COMMON_SYNC_DATA)["del_player"].length(), 1u);
}

TEST(PracticeTownTest, ItsPeopleAreThereAndItsDoorsOpen) {
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 1);
    EXPECT_EQ(mei.sceneRecord.length(), 15u);
    EXPECT_GT(mei.needs["npc"].length(), 0u);
    EXPECT_EQ(mei.told(protocolno::COMMON_FLASH_NPC).length(), mei.needs["npc"].length());
    EXPECT_EQ(
        mei.told(protocolno::COMMON_ACTIVE_DOOR).length(),
        server.tables().ScenesGridAndDistributeData.find(MoyaTown)->doorDistributeData.size());
}

TEST(PracticeTownTest, WhoIsFoundAtTheEndOfTheStoryIsInTownForHerFinderAlone) {
    constexpr int Xiaoman = 11000812;
    // Both calls play the same role on one server, so the copies of the earlier call are wiped
    // first. Gives whether the town's list of people has Xiaoman in it.
    const auto isThere = [](Server& server, std::vector<int> passed) {
        Adventurer mei(server, 130);
        mei.record().set("copies", {});
        for (const int level : passed) {
            mei.record().at("copies").set(level, Value::list({1, 3}));
        }
        // The list told at login was made before the copies were set, so the town has to be
        // entered again to get a new one.
        mei.goBack();
        for (const auto& [_, person] : mei.needs["npc"].entries()) {
            if (person.whole() == Xiaoman) return true;
        }
        return false;
    };
    Server server({.tables = packagedTables()});
    // With 18010035 alone she is absent; once 18010036 is passed too, she is there.
    EXPECT_FALSE(isThere(server, {18010035}));
    EXPECT_TRUE(isThere(server, {18010035, 18010036}));
}

TEST(PracticeTownTest, OnlyOpenTownsCanBeTravelledTo) {
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 1);
    // A town still closed to level 1, the map of a level, a number without a map, a text, and a
    // number far too large for an int all get the same answer.
    for (const Value& map :
         {Value(HarbourTown), Value(18020001), Value(7), Value("x"), Value(1e18)}) {
        EXPECT_EQ(mei.triesMap(map), msgno::SCENE_CLOSED) << map.text();
    }

    // Far along the old town, so that the last check can tell that this x of 2500 is not carried
    // over into the next town.
    walkTo(mei, 2500, 100);
    // The experience alone opens the next town, and the server says so without being asked.
    mei.hold("exp", server.tables().TB_player_lev.find(10001013)->up_exp);
    EXPECT_EQ(mei.told(protocolno::WORLD_MAP_UPDATE)[2].whole(), HarbourTown);
    EXPECT_EQ(mei.triesMap(HarbourTown), msgno::SUCCESS);
    // While she loads, she still speaks of the town before.
    walkTo(mei, 2500, 100);
    EXPECT_EQ(mei.arrive(), HarbourTown);
    EXPECT_LT(mei.sceneRecord[6].number(), 1000);
}

TEST(PracticeTownTest, FriendsWhoTravelTogetherLandBesideEachOther) {
    Server server({.tables = packagedTables()});
    // A deque leaves its elements in place as it grows, so the reference to the newest stays good,
    // and all of them stay in town until the test ends.
    std::deque<Adventurer> friends;
    std::set<double> places;
    for (int level = 100; level < 105; ++level) {
        // Their numbers would lead them all to the same place.
        while (server.world().newId() % 3 != 0) {
        }
        Adventurer& next = friends.emplace_back(server, level);
        next.triesMap(HarbourTown);
        EXPECT_EQ(next.arrive(), HarbourTown);
        const double place = next.sceneRecord[6].number();
        // Each newcomer is held against all who came before, which makes 0 + 1 + 2 + 3 + 4 = 10
        // pairs for the five friends.
        for (const double other : places) EXPECT_GT(std::abs(place - other), 112) << "their names";
        places.insert(place);
    }
}

TEST(PracticeTownTest, ATownMayOpenWithAQuestWhateverTheLevel) {
    const ChangedTables tables;
    // The one row written here opens its map by quest and names no level. Under the packaged
    // tables a role of level 30 does get into this town, so the refusal below comes from the row.
    tables.write("data/TB_worldMap.txt",
                 "id | activeType | activeQuestId\n18029001 | byQuest | 16000060\n");
    Server server({.package = tables});
    Adventurer mei(server, 30);
    EXPECT_EQ(mei.triesMap(HarbourTown), msgno::SCENE_CLOSED);
    // The quest log is read anew at each try, so no new login is needed.
    mei.record().at("questLog").at("done").set(16000060, 1);
    EXPECT_EQ(mei.triesMap(HarbourTown), msgno::SUCCESS);
}

TEST(PracticeTownTest, WhoAsksForHisTownIsSentThereOnceHoweverOftenHeAsksWhileItLoads) {
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 1);
    mei.ask(protocolno::COMMON_SCENE_CHANGE);
    EXPECT_EQ(mei.told(protocolno::COMMON_ENTER_GAME)["map_id"].whole(), MoyaTown);
    // She has not arrived yet, so the second request must not start the loading over.
    mei.ask(protocolno::COMMON_SCENE_CHANGE);
    EXPECT_TRUE(mei.hear(protocolno::COMMON_ENTER_GAME).isNothing());
}

TEST(PracticeTownTest, WhoSeesHisTownAndAsksForItCantShowItAndComesToTheFirst) {
    Server server({.tables = packagedTables()});
    {
        Adventurer mei(server, 30);
        mei.triesMap(HarbourTown);
        ASSERT_EQ(mei.arrive(), HarbourTown);
    }
    // The same number brings back the same role, which left while in the harbour town and is
    // therefore told that town again.
    Adventurer again(server, 30);
    ASSERT_EQ(whole(again.needs["map_id"]), HarbourTown);
    // A client that cannot show this town would get nowhere if it were sent there again, so it
    // comes to the first one.
    EXPECT_EQ(again.goBack(), MoyaTown);
}

TEST(PracticeTownTest, ALoginBeginsInTownBesideTheDoorThatWasTaken) {
    Server server({.tables = packagedTables()});
    for (const game::DoorPlace& door :
         server.tables().ScenesGridAndDistributeData.find(MoyaTown)->doorDistributeData) {
        {
            // She leaves the game inside the level, after a walk there. The next login must use
            // the door in town and neither the level nor its 900, 100.
            Adventurer mei(server, 5);
            walkTo(mei, door.pos.x, door.pos.y);
            mei.triesLevel(18010001);
            EXPECT_EQ(mei.arrive(), 18020001);
            walkTo(mei, 900, 100);
        }
        Adventurer again(server, 5);
        EXPECT_EQ(again.needs["map_id"].whole(), MoyaTown);
        // Tiles are 20 wide and count from 1, so an x of 250 lies in tile 250 / 20 + 1 = 13.
        const game::GridCell tile = {whole(again.sceneRecord[6]) / 20 + 1,
                                     whole(again.sceneRecord[7]) / 20 + 1};
        // Beside the door means on none of its own tiles, yet within 250 of it.
        EXPECT_EQ(std::ranges::count(door.grids, tile), 0);
        EXPECT_NEAR(again.sceneRecord[6].number(), door.pos.x, 250);
    }
}

TEST(PracticeTownTest, ANewRoleBeginsInItsFirstFightWhenTheServerIsToldSo) {
    Server server({.tables = packagedTables(), .firstFights = true});
    // The second login enters the same role, whose fight was left unfinished, and has to begin in
    // that fight again.
    for (int login = 0; login < 2; ++login) {
        Client mei(server);
        mei.enterAs("小梅");
        EXPECT_EQ(mei.hear(protocolno::COMMON_ENTER_GAME)["p"]["map_id"].whole(), 18029020);
        // The game is closed after the first robber has fallen.
        mei.say(protocolno::COMMON_SCENE_COMPLETE);
        // The first value of the first monster is what a hit has to name as its target.
        const Value robber = mei.hear(protocolno::COMMON_FLASH_MONSTER)["p"]["monster"][1][1];
        mei.say(protocolno::COMMON_MONSTER_HURT, Value::list({Value::list({robber, 1e9, 1})}));
        EXPECT_FALSE(mei.hear(protocolno::COMMON_MONSTER_HP).isNothing());
    }
    EXPECT_EQ(Adventurer(server, 1).needs["map_id"].whole(), MoyaTown);
}

}  // namespace practice

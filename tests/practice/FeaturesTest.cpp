/*
 * Drives a whole server through wire clients and checks friends, chat, the bag, data tables and
 * the rewards of a level. The server moves only when a client waits for a message, so each test
 * runs in one thread without real delays. State that no request can create is written straight
 * into the world inside between, and results are read from answers, pushes or the stored record. A
 * client drops every message that came before the one it was waiting for, so asks and hears must
 * follow the order in which the messages arrive.
 */
#include "practice/copies/Copies.h"
#include "tests/TempFolder.h"
#include "tests/practice/Client.h"

namespace practice {

namespace {

Value target(std::int64_t id) {
    return Value::table({{"target_player_id", id}});
}

}  // namespace

TEST(PracticeFriendsTest, TwoRolesBecomeFriendsAndVisitEachOther) {
    Server server;
    Client mei(server);
    const std::int64_t meiId = mei.enterAs("小梅");
    Client qing(server);
    const std::int64_t qingId = qing.enterAs("阿青");

    // The search goes by name, but everything after it addresses a role by id.
    const Value found =
        mei.ask(protocolno::FIND_FRINED_BY_COLUMN, Value::table({{"find_column", "阿青"}}));
    EXPECT_EQ(found["p"]["id"].whole(), qingId);
    // A visit needs a friendship, and a request that is merely open does not count as one.
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::FAILED);
    EXPECT_EQ(mei.ask(protocolno::ADD_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(qing.hear(protocolno::PUSH_ASKING_FRIEND)["p"]["name"].text(), "小梅");

    // The answer names the one who asked, and action 1 accepts.
    Value agree = target(meiId);
    agree.set("action", 1);
    EXPECT_EQ(qing.ask(protocolno::ASKING_ACTION_FRIEND, agree)["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["id"].whole(), qingId);

    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS);
    // A second visit to the same friend has its own code and adds nothing: the host below collects
    // 1 for the two attempts, then 0, because collecting empties the account.
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(),
              msgno::FRIEND_VISITED);
    EXPECT_EQ(qing.ask(protocolno::VISITOR_GETAWARD_FRIEND)["p"]["sp_count"].whole(), 1);
    EXPECT_EQ(qing.ask(protocolno::VISITOR_GETAWARD_FRIEND)["p"]["sp_count"].whole(), 0);

    // One side is enough to end a friendship for both: Mei deletes, and Qing's visit is refused.
    mei.ask(protocolno::DEL_FRIEND, target(qingId));
    EXPECT_EQ(qing.ask(protocolno::VISIT_FRIEND, target(meiId))["r"].whole(), msgno::FAILED);

    // Both ask: that is an agreement, and the first one hears of it.
    mei.ask(protocolno::ADD_FRIEND, target(qingId));
    EXPECT_EQ(qing.ask(protocolno::ADD_FRIEND, target(meiId))["r"].whole(),
              msgno::ADD_FRIEND_SUCCESS);
    // The push of the first agreement has already left the queue above, so it cannot be mistaken
    // for this one.
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["action"].whole(), 1);
    EXPECT_EQ(mei.ask(protocolno::ADD_FRIEND, target(qingId))["r"].whole(), msgno::FRIEND_ALREADY);
}

TEST(PracticeFriendsTest, AFriendHasAFightingPower) {
    Server server({.package = PACKAGE_FOLDER});
    Client mei(server);
    mei.enterAs("小梅");
    // She looks for herself, which the search allows, so one role is enough here.
    const Value found =
        mei.ask(protocolno::FIND_FRINED_BY_COLUMN, Value::table({{"find_column", "小梅"}}));
    EXPECT_GT(found["p"]["fight"].whole(), 0);
}

TEST(PracticeChatTest, WordsReachAllOrOne) {
    Server server;
    Client mei(server);
    const std::int64_t meiId = mei.enterAs("小梅");
    Client qing(server);
    qing.enterAs("阿青");

    // The name in the payload is a false one: the server must publish the name of the role behind
    // the line.
    mei.say(protocolno::CHAT_WORLD,
            Value::table({{"name", "somebody else"}, {"message", "大家好"}}));
    const Value heard = qing.hear(protocolno::CHAT_WORLD_PUBLISH)["p"];
    EXPECT_EQ(heard["message"].text(), "大家好");
    EXPECT_EQ(heard["name"].text(), "小梅");
    EXPECT_EQ(heard["player_id"].whole(), meiId);

    const Value whisper = Value::table({{"chat_name", "小梅"}, {"message", "你好"}});
    EXPECT_EQ(qing.ask(protocolno::CHAT_PRIVATE, whisper)["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(mei.hear(protocolno::CHAT_PRIVATE_PUBLISH)["p"]["message"].text(), "你好");
    const Value lost = Value::table({{"chat_name", "nobody"}, {"message", "?"}});
    EXPECT_EQ(qing.ask(protocolno::CHAT_PRIVATE, lost)["r"].whole(), msgno::CHAT_NOT_PEOPLE);
}

TEST(PracticeBagTest, EquipmentChangesPlaces) {
    Server server({.package = PACKAGE_FOLDER});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    const auto item = [](int kind) { return Value::list({kind, 1, 0, 0, 0}); };
    constexpr int knife = 15090001;
    constexpr int stone = 14010001;
    // Both places are overwritten so that starting gear cannot disturb the numbers. The gaps
    // between grids 3, 5 and 7 give the collating something to close.
    server.between([&] {
        server.world().player(id).set("worn", Value::table());
        server.world().player(id).set(
            "bag", Value::table({{3, item(stone)}, {5, item(knife)}, {7, item(stone)}}));
    });
    const auto keeps = [&](const char* feature) { return server.world().players()[id][feature]; };

    const auto wear = [&](int grid, int slot) {
        return mei.ask(protocolno::BAG_EQUIP_ITEM, Value::list({grid, slot}))["r"].whole();
    };
    EXPECT_EQ(wear(3, 1), msgno::BAG_NOT_ITEM);
    EXPECT_EQ(wear(5, 2), msgno::BAG_CANNOT_WEAR);
    // Said and not asked: ask would drop whatever arrives before the answer, perhaps the very
    // update that is awaited next.
    mei.say(protocolno::BAG_EQUIP_ITEM, Value::list({5, 1}));
    EXPECT_EQ(mei.hear(protocolno::PLAYER_EQUIP_UPDATE)["p"], Value::list({item(knife)}));
    EXPECT_EQ(keeps("worn"), Value::list({item(knife)}));

    EXPECT_EQ(mei.ask(protocolno::BAG_UNEQUIP_ITEM, Value::list({1}))["r"].whole(),
              msgno::BAG_UNEQUIP_ITEM_SUC);
    const Value collated = mei.ask(protocolno::BAG_COLLATING_ITEM_LIST, Value::list({}));
    // The knife takes grid 1, and the two single stones become one stack of 2 in grid 2.
    EXPECT_EQ(keeps("bag"), Value::list({item(knife), Value::list({stone, 2, 0, 0, 0})}));
    EXPECT_EQ(collated["p"][7][2].whole(), 0);
}

TEST(PracticeTablesTest, SayHowRolesGrowAndWhoStandsInTown) {
    const TempFolder package;
    package.write("data/TB_player_lev.txt", R"(
10001001
    profession: 1
    lv: 1
    up_exp: 100
    skill_list: 20000001
    maxHp: 420

10001002 like 10001001
    lv: 2
    up_exp: 300
    skill_list: 20000001, 20000002
    maxHp: 500
)");
    package.write("data/TB_npc.txt", R"(
11000921
    npcname: 掌柜
    sceneId: 18029000
11000922
    sceneId: 18029001
)");
    // The tables have to lie in the folder before the server is built from it.
    Server server({.package = package});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    // The skills must be heard before the entry, as hearing the entry first would drop them.
    EXPECT_EQ(mei.hear(protocolno::SKILL_QUERY)["p"], Value::table({{20000001, 1}}));
    // Only the first of the two stands in the scene where a new role arrives.
    EXPECT_EQ(mei.hear(protocolno::COMMON_ENTER_GAME)["p"]["npc"], Value::list({11000921}));

    // Exactly the up_exp of level 1, so reaching the number is enough to rise to level 2.
    server.between([&] { server.world().player(id).at("basic").set("exp", 100); });
    mei.say(protocolno::COMMON_SCENE_COMPLETE);
    const Value shown = mei.hear(protocolno::COMMON_FIRST_IN_SCENE)["p"];
    EXPECT_EQ(shown[4].whole(), 2);
}

TEST(PracticeCopiesTest, PayTheMostForTheFirstTimeAndWithoutAScratch) {
    const TempFolder package;
    package.write("data/TB_gamelevel.txt", R"(
18010001
    dropexp: 40
    dropSP: 2
    dropitem: 14010009, 1
    first_through: 14010009, 10
    first_reward: 14010009, 100
    levelID: 18020001, 18020002
)");
    package.write("data/TB_propsItem.txt", R"(
14010009
    name: 石
    count: 999
)");
    Server server({.package = package});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    // Passes the level with so many deaths and gives the rating from the statistics that follow.
    const auto pass = [&](int deaths) {
        server.between(
            [&] { passLevel(*server.playing(id), 18010001, {.deaths = deaths, .seconds = 60}); });
        return mei.hear(protocolno::SCENE_STATISTICS_UPDATE)["p"]["scene_type_one"][18010001][2];
    };
    mei.hear(protocolno::COMMON_ENTER_GAME);
    const auto stones = [&] { return server.world().players()[id]["bag"][1][2].whole(); };
    EXPECT_EQ(pass(2).whole(), 1);
    // One stone as the usual drop and 10 for the first passage: 1 + 10 = 11.
    EXPECT_EQ(stones(), 11);
    EXPECT_EQ(pass(0).whole(), 3);
    // The first passage without a death adds 100 to the usual one: 11 + 1 + 100 = 112.
    EXPECT_EQ(stones(), 112);
    // A worse run leaves the best rating of 3 and brings just the usual stone.
    EXPECT_EQ(pass(1).whole(), 3);
    EXPECT_EQ(stones(), 113);
    // Experience has no first-time share: 3 runs of 40 make 120.
    EXPECT_EQ(server.world().players()[id]["basic"]["exp"].whole(), 120);
}

}  // namespace practice

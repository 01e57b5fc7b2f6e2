#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"
#include "tests/support/TempFolder.h"

namespace practice {

// older.world is what an older version has written: a hero of level 55 who has been down the
// labyrinth, has made himself a knife for level 60, and for whom world events opened at 30. Whoever
// changes what is stored sees here what it does to players; a world of today goes beside it then.

class OldWorldTest : public testing::Test {
protected:
    OldWorldTest() {
        std::filesystem::copy(PROJECT_FOLDER "/tests/practice/server/older.world",
                              folder / "world");
        before = World(folder / "world").players();
    }

    const TempFolder folder;
    Value before;
};

TEST_F(OldWorldTest, NobodyLosesAnythingToAnUpdate) {
    constexpr int Knife = 15090007;
    constexpr int LetterOfTheLabyrinth = 6;
    // The labyrinth's week has ended since.
    Server server({.worldFile = folder / "world",
                   .tables = packagedTables(),
                   .now = game::MkTime(2023, 11, 20, 12, 0, 0)});
    Client client(server);
    Role& hero = *server.playing(client.enterAsHero(55));
    for (const char* owned : {"worn", "skills", "copies", "souls", "books", "halo", "mount"}) {
        const std::vector<Value::Entry> things = before[hero.id][owned].entries();
        EXPECT_FALSE(things.empty()) << owned;
        // The update may have brought more, such as a new skill.
        for (const auto& [id, thing] : things)
            EXPECT_EQ(hero.kept(owned)[id], thing) << owned << " " << id.text();
    }
    const Value icons = client.hear(protocolno::PLAYER_GET_OPEN_ICON)["p"];
    EXPECT_TRUE(icons.has("shijieboss"));
    EXPECT_FALSE(icons.has("shijieshijian")) << "there is nothing behind it before level 60";

    EXPECT_EQ(hero.kept("maze")["total_point"].whole(), 0);
    const std::string title = server.tables().TB_mail.find(LetterOfTheLabyrinth)->mailTittle;
    EXPECT_TRUE(std::ranges::any_of(hero.kept("mail").entries(), [&](const Value::Entry& letter) {
        return letter.second["title"].text() == title;
    }));

    while (hero.level() < 60) earn(hero, Value::table({{"exp", 1000000}}));
    EXPECT_TRUE(client.hear(protocolno::PUSH_HIGHFIGHTING_EQUIP)["p"].has(Knife));
    EXPECT_EQ(Belongings(hero).count(Knife), 1);
}

TEST_F(OldWorldTest, WhatTheTablesNoLongerHaveIsLetGoOf) {
    constexpr int Gone = 99999900;
    constexpr int Sweep = 10050400;
    constexpr int Letter = 1;
    const Value thing = Value::list({Gone, 1, 0, 0, 0});
    World old(folder / "world");
    for (const auto& [id, player] : before.entries()) {
        Value& hero = old.player(id.whole());
        hero.at("quests").set(Gone, Value::table({{"state", 4}}));
        hero.at("bag").set(45, thing);
        hero.at("worn").set(8, thing);
        hero.at("mount").set("cur_mount_id", Gone);
        hero.at("skills").set(Sweep, 99).set(Gone, 7);
        hero.at("seats")
            .set("normal", Value::list({std::to_string(Gone + 1), "10050501"}))
            .set("ultimate", Value::list({std::to_string(Gone + 1), "10060101"}));
        const Value attached = Value::table({{"itemRefId", Gone}, {"itemCount", 1}});
        hero.at("mail").set(
            Letter,
            Value::table({{"read_state", 1}, {"money", 7}, {"item", Value::list({attached})}}));
    }
    ASSERT_TRUE(old.save());
    std::filesystem::copy(folder / "world", folder / "copy");

    Server server({.worldFile = folder / "copy", .tables = packagedTables()});
    Client client(server);
    Role& hero = *server.playing(client.enterAsHero(55));
    EXPECT_FALSE(client.hear(protocolno::BAG_GET_ITEM_LIST)["p"].has(45));
    EXPECT_FALSE(hero.kept("worn").has(8));
    EXPECT_FALSE(client.hear(protocolno::QUEST_QUERY_LIST)["p"].has(Gone));
    EXPECT_EQ(hero.kept("mount")["cur_mount_id"].whole(), 0);
    EXPECT_EQ(hero.kept("skills")[Sweep].whole(),
              server.tables().TB_skill_lev.find(Sweep + 1)->max_lev);
    EXPECT_EQ(hero.kept("skills")[Gone].whole(), 7) << "it may come back";
    EXPECT_EQ(hero.kept("seats")["normal"], Value::list({"10050501"}));
    EXPECT_EQ(hero.kept("seats")["ultimate"], Value::list({"0", "10060101"}));
    // All else in a letter can still be had.
    const std::int64_t money = hero.kept("basic")["money"].whole();
    client.ask(protocolno::MAIL_READ, Value::table({{"mail_id", Letter}}));
    EXPECT_EQ(hero.kept("basic")["money"].whole(), money + 7);
}

TEST_F(OldWorldTest, AMistakeThatEmptiesATableCostsNobodyWhatHeHas) {
    const auto tables = std::make_shared<game::Tables>(*packagedTables());
    tables->TB_propsItem.read("nonsense");
    tables->TB_plotQuest.read("nonsense");
    tables->TB_skill_lev.read("nonsense");
    Server server({.worldFile = folder / "world", .tables = tables});
    Role& hero = *server.playing(Client(server).enterAsHero(55));
    for (const char* owned : {"bag", "quests", "skills"})
        EXPECT_EQ(hero.kept(owned), before[hero.id][owned]) << owned;
}

TEST_F(OldWorldTest, TheLabyrinthsWeekGoesOnToItsEnd) {
    const game::Time end = game::MkTime(2023, 11, 18, 17, 0, 0);
    Server server({.worldFile = folder / "world", .tables = packagedTables(), .now = end - 100});
    Client client(server);
    Role& hero = *server.playing(client.enterAsHero(55));
    const auto points = [&] { return hero.kept("maze")["total_point"].whole(); };
    server.step(1);
    EXPECT_GT(points(), 0);
    server.setTime(end + 1);
    server.step(1);
    EXPECT_EQ(points(), 0);
}

}  // namespace practice

/*
 * Opens a stored world with the server of today and checks that its hero keeps what he had, under
 * good tables, under tables that lack rows and under tables left empty. Each test works on a copy
 * in its own temporary folder and compares against the players as they were read before any server
 * touched them. Time is set by hand where the end of the labyrinth's week matters. What the client
 * is told and what is kept are checked apart, since the two may differ.
 */
#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

// older.world is what an older version has written: a hero of level 55 who has been down the
// labyrinth, has made himself a knife for level 60, and for whom world events opened at 30. Whoever
// changes what is stored sees here what it does to players; a world of today goes beside it then.

class OldWorldTest : public testing::Test {
protected:
    // The copy keeps the stored file as it is, whatever a server writes. The players are read by a
    // World of their own, which is gone before any server opens the file.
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
        // An empty list would let the loop below pass without comparing anything.
        EXPECT_FALSE(things.empty()) << owned;
        // The update may have brought more, such as a new skill.
        for (const auto& [id, thing] : things)
            EXPECT_EQ(hero.kept(owned)[id], thing) << owned << " " << id.text();
    }
    const Value icons = client.hear(protocolno::PLAYER_GET_OPEN_ICON)["p"];
    EXPECT_TRUE(icons.has("shijieboss"));
    EXPECT_FALSE(icons.has("shijieshijian")) << "there is nothing behind it before level 60";

    // The points of the ended week are gone, and a letter has come for them; it is known by the
    // title in its table row.
    EXPECT_EQ(hero.kept("maze")["total_point"].whole(), 0);
    const std::string title = server.tables().TB_mail.find(LetterOfTheLabyrinth)->mailTittle;
    EXPECT_TRUE(std::ranges::any_of(hero.kept("mail").entries(), [&](const Value::Entry& letter) {
        return letter.second["title"].text() == title;
    }));

    while (hero.level() < 60) earn(hero, Value::table({{"exp", 1000000}}));
    // Reaching level 60 announces the knife, and a count of 1 shows that he neither lost it nor
    // got it twice.
    EXPECT_TRUE(client.hear(protocolno::PUSH_HIGHFIGHTING_EQUIP)["p"].has(Knife));
    EXPECT_EQ(Belongings(hero).count(Knife), 1);
}

TEST_F(OldWorldTest, WhatTheTablesLackIsToldToNobodyAndComesBackWithItsRow) {
    // No packaged table has this id, so whatever bears it stands for something whose row was taken
    // away.
    constexpr int Gone = 99999900;
    constexpr int Sweep = 10050400;
    constexpr int Letter = 1;
    // Values other than 0 for strength and step, so that a piece made anew from its row could not
    // pass for this one.
    const Value worked = Value::list({Gone, 1, 0, 7, 2});
    const Value quest = Value::table({{"state", 3}, {"order", Value::list({5})}});
    // Seats name a skill by its id plus 1, here 99999901 beside a skill that exists.
    const Value seats =
        Value::table({{"normal", Value::list({std::to_string(Gone + 1), "10050501"})},
                      {"ultimate", Value::list({std::to_string(Gone + 1), "10060101"})}});
    World old(folder / "world");
    for (const auto& [id, player] : before.entries()) {
        Value& hero = old.player(id.whole());
        hero.at("quests").set(Gone, quest);
        hero.at("bag").set(45, worked);
        hero.at("worn").set(7, worked).set(8, worked);
        hero.at("mount").set("cur_mount_id", Gone);
        // Level 99 is above what the skill allows, and the other skill has no row at all.
        hero.at("skills").set(Sweep, 99).set(Gone, 7);
        hero.set("seats", seats);
        const Value attached = Value::table({{"itemRefId", Gone}, {"itemCount", 3}});
        hero.at("mail").set(
            Letter,
            Value::table({{"read_state", 1}, {"money", 7}, {"item", Value::list({attached})}}));
    }
    ASSERT_TRUE(old.save());
    // The old World still exists, so the servers get a file of their own.
    std::filesystem::copy(folder / "world", folder / "copy");
    {
        Server server({.worldFile = folder / "copy", .tables = packagedTables()});
        Client client(server);
        Role& hero = *server.playing(client.enterAsHero(55));
        EXPECT_FALSE(client.hear(protocolno::PLAYER_GET_EQUIP_DATA)["p"].has(8));
        EXPECT_FALSE(client.hear(protocolno::BAG_GET_ITEM_LIST)["p"].has(45));
        const Value skills = client.hear(protocolno::SKILL_QUERY)["p"];
        // He is told the highest level that the table allows, not the 99 that is stored.
        EXPECT_EQ(skills[Sweep].whole(), server.tables().TB_skill_lev.find(Sweep + 1)->max_lev);
        EXPECT_FALSE(skills.has(Gone));
        const Value buttons = client.hear(protocolno::PLAYER_GET_KEY_SEAT_INFOR)["p"];
        // The normal row closes the gap, while the ultimate row fills it with "0", so that
        // 10060101 stays in second place.
        EXPECT_EQ(buttons["normal"], Value::list({"10050501"}));
        EXPECT_EQ(buttons["ultimate"], Value::list({"0", "10060101"}));
        EXPECT_FALSE(client.hear(protocolno::QUEST_QUERY_LIST)["p"].has(Gone));
        EXPECT_EQ(hero.kept("mount")["cur_mount_id"].whole(), 0);
        // All else in a letter can be had at once.
        const std::int64_t money = hero.kept("basic")["money"].whole();
        client.ask(protocolno::MAIL_READ, Value::table({{"mail_id", Letter}}));
        EXPECT_EQ(hero.kept("basic")["money"].whole(), money + 7);
        // Another piece takes one place meanwhile.
        Belongings items(hero);
        // Takes body place 8, where the piece without a row is still kept though the client is not
        // told of it. That piece has to give way without being lost.
        items.put({Belongings::Place::Body, 8}, {.itemID = 15090007, .itemCount = 1});
        items.settle();
        server.step(1);
    }

    // The equipment and the quest get their rows back, as copies of existing ones. The skill gets
    // none, and the last two checks show that it and its seats are kept all the same.
    const ChangedTables tables;
    tables.add("TB_equipment", std::to_string(Gone) + " like 15090007");
    tables.add("TB_plotQuest", std::to_string(Gone) + " like 16000001");
    Server server({.worldFile = folder / "copy", .package = tables});
    Client client(server);
    Role& hero = *server.playing(client.enterAsHero(55));
    const Value bag = client.hear(protocolno::BAG_GET_ITEM_LIST)["p"];
    EXPECT_EQ(bag[45], worked);
    EXPECT_EQ(hero.kept("worn")[7], worked);
    // One from bag place 45, one that gave way at body place 8 and three from the letter make 5.
    // The one still worn in place 7 is not counted.
    EXPECT_EQ(Belongings(hero).count(Gone), 1 + 1 + 3) << "with the other piece and the letter's";
    EXPECT_EQ(client.hear(protocolno::QUEST_QUERY_LIST)["p"][Gone], quest);
    EXPECT_EQ(hero.kept("skills")[Gone].whole(), 7);
    EXPECT_EQ(hero.kept("seats"), seats);
}

TEST_F(OldWorldTest, AMistakeThatEmptiesATableCostsNobodyWhatHeHas) {
    // A copy of its own, because the packaged tables are shared and must not be emptied for
    // others.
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
    // The server starts 100 before the end, so the first step still lies within the week.
    const game::Time end = game::MkTime(2023, 11, 18, 17, 0, 0);
    Server server({.worldFile = folder / "world", .tables = packagedTables(), .now = end - 100});
    Client client(server);
    Role& hero = *server.playing(client.enterAsHero(55));
    // Reads the points anew at each call, since the steps between the checks change them.
    const auto points = [&] { return hero.kept("maze")["total_point"].whole(); };
    server.step(1);
    EXPECT_GT(points(), 0);
    // Setting the clock is followed by a step, in which the server gets to end the week.
    server.setTime(end + 1);
    server.step(1);
    EXPECT_EQ(points(), 0);
}

}  // namespace practice

/*
 * Plays the card game through a client against a server with the packaged tables, stepping the
 * clock to see turns spent, regained and bought.
 */
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"

namespace practice {

TEST(PracticeCardsTest, AFreeTurnComesFiveMinutesAfterTheFirstAndBoughtOnesStay) {
    Server server({.tables = packagedTables()});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    const auto turns = [&] {
        return mei.ask(protocolno::TURN_CARD_GET_DATA)["p"]["left_turn_times"].whole();
    };
    const auto open = [&](int card) {
        return mei.ask(protocolno::TURN_CARD_TURN_A_CARD, Value::table({{"position", card}}))["r"]
            .whole();
    };
    server.step(1000);
    ASSERT_EQ(turns(), 3);
    EXPECT_EQ(open(1), msgno::SUCCESS);
    EXPECT_EQ(open(1), msgno::FAILED) << "it is open";
    // 200 s bring nothing; the next 100 make 300 s since the first card, though only 100 since the
    // last two.
    server.step(200);
    EXPECT_EQ(turns(), 2);
    EXPECT_EQ(open(2), msgno::SUCCESS);
    EXPECT_EQ(open(3), msgno::SUCCESS);
    EXPECT_EQ(open(4), msgno::SCENE_NOT_TIMES);
    server.step(100);
    EXPECT_EQ(turns(), 1);

    server.world().player(id).at("basic").set("gold", 50);
    mei.ask(protocolno::TURN_CARD_BUY_TURN_TIMES, Value::table({{"times", 5}}));
    server.step(1000);
    // 1 left and 5 bought make 6. The 1000 s that pass neither add a free turn nor cut the count
    // back to 3.
    EXPECT_EQ(turns(), 6);
}

TEST(PracticeCardsTest, TheCardsDiffer) {
    Server server({.tables = packagedTables()});
    Client mei(server);
    mei.enterAs("小梅");
    const Value cards = mei.ask(protocolno::TURN_CARD_GET_DATA)["p"]["cards"];
    EXPECT_EQ(cards.length(), 6u);
    EXPECT_FALSE(cards[1] == cards[2] && cards[2] == cards[3]);
}

}  // namespace practice

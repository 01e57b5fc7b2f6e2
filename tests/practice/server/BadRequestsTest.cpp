/*
 * Sends requests that are malformed, far too large or impossible and checks that they are answered
 * with a code and leave no trace in the world. The fixture gives each test a new server with one
 * role already in the game. Where a request alone could not bring about the bad state, the test
 * writes it into the world directly and then asks. The last test does without a server and holds
 * the world file itself to the same rule.
 */
#include "practice/bag/Belongings.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"
#include "tests/support/TempFolder.h"

namespace practice {

namespace {

// Builds lists within lists around a 1, so nested(2) is {{1}}. The depths used below are more than
// the world can store.
Value nested(int depth) {
    return depth == 0 ? Value(1) : Value::list({nested(depth - 1)});
}

}  // namespace

class BadRequestsTest : public testing::Test {
protected:
    // Waits for the answer and gives its code, which stands under "r".
    std::int64_t codeOf(int message, const Value& payload) {
        return mei.ask(message, payload)["r"].whole();
    }

    // The order of these three matters, since members are built as declared: the client needs the
    // server, and the id comes from entering with that client.
    Server server{{.tables = packagedTables()}};
    Client mei{server};
    const std::int64_t meiId = mei.enterAs("小梅");
};

TEST_F(BadRequestsTest, OnlyCheckedSeatsAreKept) {
    const auto save = [&](const Value& seats) {
        return codeOf(protocolno::PLAYER_SET_KEY_SEAT_INFOR, Value::table({{"key_seat", seats}}));
    };
    EXPECT_EQ(save(Value::table({{"normal", nested(120)}})), msgno::FAILED);
    EXPECT_EQ(save(Value::table({{"assist", Value::list({-5})}})), msgno::FAILED);
    // An unknown row is dropped, however deep, and does not spoil the request. The number 0 is
    // kept as the text "0", and rows that were not sent are stored as empty lists.
    EXPECT_EQ(save(Value::table({{"normal", Value::list({0})}, {"more", nested(120)}})),
              msgno::SUCCESS);
    const Value none = Value::list({});
    EXPECT_EQ(server.world().player(meiId)["seats"],
              Value::table({{"normal", Value::list({"0"})}, {"ultimate", none}, {"assist", none}}));
}

TEST_F(BadRequestsTest, ALineKeepsItsAccount) {
    EXPECT_EQ(codeOf(protocolno::AUTH_REGISTER, Value::table({{"plat", 0}, {"token", "other"}})),
              msgno::FAILED);
    EXPECT_EQ(server.playing(meiId)->player()->account, "account of 小梅");
}

TEST_F(BadRequestsTest, WhatTheWorldCannotKeepIsAnsweredAsFailed) {
    // Put there by hand, so that the handler itself meets something that cannot be stored. The
    // player must still get an answer.
    server.world().player(meiId).set("mail", nested(120));
    EXPECT_EQ(codeOf(protocolno::MAIL_OPEN, {}), msgno::FAILED);
}

TEST_F(BadRequestsTest, AWorldDoesNotGrowByAccountsThatOnlyLookIn) {
    // Logs in and asks for the roles but makes none. The code tells whether the login was
    // accepted.
    const auto enrolAs = [&](const std::string& account) {
        Client stranger(server);
        stranger.logIn(account);
        return stranger.ask(protocolno::ACCOUNT_ROLES_GET)["r"].whole();
    };
    const Value before = server.world().accounts();
    EXPECT_EQ(enrolAs(std::string(60000, 'x')), msgno::AUTH_NOT_LOGIN);
    EXPECT_EQ(enrolAs("passer-by"), msgno::SUCCESS);
    EXPECT_EQ(enrolAs("hero131"), msgno::SUCCESS);
    EXPECT_EQ(server.world().accounts(), before);
}

TEST_F(BadRequestsTest, ANameIsMadeOfCharacters) {
    // Among these are broken UTF-8, control characters, line breaks, a mere blank, accents without
    // a letter, a space of no width and a mark that turns the writing direction.
    for (const std::string& name :
         {std::string(40000, '\x80'), std::string("阿\x80"), std::string("阿\n青"),
          std::string(" "), std::string("阿\x7f"), std::string("阿\u0085青"),
          std::string("阿\u2028青"), std::string("\u0301\u0301"), std::string("\u200b"),
          std::string("\u202e青阿")}) {
        // Which code it is does not matter here, as failures are negative.
        EXPECT_LT(codeOf(protocolno::ACCOUNT_ROLES_CREATE,
                         Value::table({{"name", name}, {"profession", 1}})),
                  0);
    }
    EXPECT_EQ(server.world().playerNamed("阿\x80"), 0);
}

TEST_F(BadRequestsTest, VisitingADeletedFriendMakesNoRole) {
    constexpr int Deleted = 777;
    // No player has this id, just as if the friend had been deleted after the two met.
    server.world().player(meiId).at("contacts").at("friends").set(Deleted, 1);
    EXPECT_EQ(codeOf(protocolno::VISIT_FRIEND, Value::table({{"target_player_id", Deleted}})),
              msgno::PLAYER_OBJ_ERR);
    EXPECT_FALSE(server.world().players().has(Deleted));
    Client again(server);
    again.enterAs("小梅");
    EXPECT_EQ(again.hear(protocolno::CONTACT_LIST)["p"]["friend_list"].length(), 0u);
}

TEST_F(BadRequestsTest, AnHeirLosesNothingAndOneWhoGainsNothingCostsNothing) {
    constexpr int Sword = 15090103, RuneForBoth = 14010103, Bag = Belongings::Place::Bag;
    // Strength and step are the fourth and fifth values of a stored item.
    const auto item = [](int id, int strength, int step) {
        return Value::list({id, 1, 0, strength, step});
    };
    // Lays out the bag anew for each try: the heir in place 1, the giver in place 2 and the rune
    // in place 3.
    const auto codeWith = [&](const Value& giver) {
        server.world().player(meiId).set(
            "bag", Value::list({item(Sword, 5, 1), giver, item(RuneForBoth, 0, 0)}));
        return codeOf(protocolno::EQUIPMENT_MIGRATE, Value::list({Bag, 1, Bag, 2, RuneForBoth}));
    };
    // A giver with 5 and 0 has nothing to add to an heir with 5 and 1, so all three items stay.
    EXPECT_EQ(codeWith(item(Sword, 5, 0)), msgno::EQUIP_AT_TOP);
    EXPECT_EQ(server.world().player(meiId)["bag"].size(), 3u);
    // The heir takes the better of each value: 5 over 2 for strength, 2 over 1 for step. Giver and
    // rune are used up.
    EXPECT_EQ(codeWith(item(Sword, 2, 2)), msgno::EQUIP_MIGRATE_SUC);
    EXPECT_EQ(server.world().player(meiId)["bag"], Value::list({item(Sword, 5, 2)}));
}

TEST(WorldTest, NeverWritesWhatItCouldNotRead) {
    const TempFolder folder;
    {
        World world(folder / "world");
        world.common("guilds") = "kept";
        EXPECT_TRUE(world.save());
        // Too deep to be read back, so save() refuses it and the file keeps what the first save
        // wrote. The block ends the first World before the file is read again.
        world.common("guilds") = nested(200);
        EXPECT_FALSE(world.save());
    }
    EXPECT_EQ(World(folder / "world").common("guilds").text(), "kept");
}

}  // namespace practice

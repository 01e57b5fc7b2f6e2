/*
 * Checks the mailbox of one hero through messages and through the saved record: letters with
 * something attached, opened letters, and a mailbox too big for one message. Reading a letter is
 * what hands over its contents, so deleting is refused until then.
 */
#include <optional>

#include "practice/social/Mail.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

// The hero sits in an optional so that a test can end her connection while the server runs on. Her
// id is copied out at the start and stays usable afterwards.
class PracticeMailTest : public testing::Test {
protected:
    static Value letter(const Value& id) { return Value::table({{"mail_id", id}}); }
    Value letters() { return server.world().player(id)["mail"]; }

    Server server{{.tables = packagedTables()}};
    std::optional<Adventurer> mei{std::in_place, server, 20};
    const std::int64_t id = mei->id;
};

}  // namespace

TEST_F(PracticeMailTest, WhatHangsOnALetterArrivesOrStaysThere) {
    const int soul = (*server.tables().TB_soul.begin()).id;
    const auto souls = [&] { return mei->record()["souls"]["owned"][soul].whole(); };
    const std::int64_t before = souls();
    // Its text has no blank for the number.
    sendMail(*server.playing(id), 3, {{soul, 2}}, {}, {1});
    const Value parcel = mei->told(protocolno::MAIL_SEND_TO_PLAYER)["mail_id"];
    EXPECT_EQ(mei->tries(protocolno::MAIL_DELET, letter(parcel)), msgno::FAILED);
    EXPECT_EQ(mei->tries(protocolno::MAIL_READ, letter(parcel)), msgno::SUCCESS);
    EXPECT_EQ(souls(), before + 2);
    EXPECT_EQ(mei->tries(protocolno::MAIL_DELET, letter(parcel)), msgno::SUCCESS);

    // With a full bag the first call still empties the letter that holds money. What is left needs
    // room, so the second call is refused.
    mei->fillBag();
    EXPECT_EQ(mei->ask(protocolno::MAIL_READ_ALL)["p"].length(), 1u) << "money needs no room";
    EXPECT_EQ(mei->tries(protocolno::MAIL_READ_ALL), msgno::BAG_FULL);
}

TEST_F(PracticeMailTest, AnOpenedLetterStaysOpenedAndNoneIsMadeByOpeningIt) {
    const Value before = letters();
    const std::int64_t first = before.entries().begin()->first.whole();
    // No letter has the id 777. Opening it must not add an entry to the record, hence the
    // comparison of sizes.
    for (const std::int64_t one : {first, std::int64_t{777}})
        mei->ask(protocolno::MAIL_OPEN, letter(one));
    EXPECT_EQ(letters()[first]["state"].whole(), 1);
    EXPECT_EQ(letters().size(), before.size());
}

TEST_F(PracticeMailTest, EachLetterOfAFullMailboxIsToldOnceAtTheLogin) {
    // The same letter under 400 numbers.
    Value many = Value::table();
    const Value one = letters().entries().begin()->second;
    for (int number = 1; number <= 400; ++number) many.set(number, one);
    mei->record().set("mail", many);
    // Her first connection has to end before the login that is tested.
    mei.reset();
    Client again(server);
    again.enterAsHero(20);
    // The list sent at login holds a part of the letters and single messages bring the rest.
    // Together they must come to 400: a letter left out or sent twice would change the sum.
    std::size_t told = again.hear(protocolno::MAIL_SHOW)["p"].size();
    EXPECT_LT(told, many.size());
    while (again.hear(protocolno::MAIL_SEND_TO_PLAYER).isTable()) ++told;
    EXPECT_EQ(told, many.size());
}

}  // namespace practice

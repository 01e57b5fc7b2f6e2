/*
 * Follows friendships from the request to the daily visit by sending messages from two clients and
 * reading the answer codes, the pushes to the other side and the saved records. Residents, whom
 * the server plays itself, fill the lists where many friends are needed. Friendship is mutual: it
 * starts with an agreement and ends for both when one deletes it. Limits on friends and visits are
 * checked at their edge, one below and one above.
 */
#include "practice/residents/Residents.h"
#include "practice/social/Friends.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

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

    const Value found =
        mei.ask(protocolno::FIND_FRINED_BY_COLUMN, Value::table({{"find_column", "阿青"}}));
    EXPECT_EQ(found["p"]["id"].whole(), qingId);
    // A visit before the friendship is refused with the same code as one after it has ended.
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::FRIEND_GONE);
    EXPECT_EQ(mei.ask(protocolno::ADD_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(qing.hear(protocolno::PUSH_ASKING_FRIEND)["p"]["name"].text(), "小梅");

    Value agree = target(meiId);
    // Action 1 means yes to the request; the same number comes back in the push when both have
    // asked.
    agree.set("action", 1);
    EXPECT_EQ(qing.ask(protocolno::ASKING_ACTION_FRIEND, agree)["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["id"].whole(), qingId);

    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(),
              msgno::FRIEND_VISITED);
    // Asking for the reward also takes it, so a second call gives 0 until somebody new has
    // visited. The stamina has to be noted before the first call.
    const auto collected = [&] {
        return qing.ask(protocolno::VISITOR_GETAWARD_FRIEND)["p"]["sp_count"].whole();
    };
    const auto stamina = [&] { return server.world().player(qingId)["basic"]["energy"].whole(); };
    const std::int64_t before = stamina();
    EXPECT_EQ(collected(), 1);
    EXPECT_EQ(stamina(), before + 1);
    // Goes past the message and its check for a second visit. Even so, nothing more may be there
    // to collect on the same day.
    payVisit(server, meiId, qingId);
    EXPECT_EQ(collected(), 0) << "she has been there today";

    // The clock is set a whole day ahead, and the step lets the server notice it. The new day
    // brings no reward by itself; it lets mei visit again.
    server.setTime(server.calendar().now() + game::SecondsOfDay);
    server.step(1);
    EXPECT_EQ(collected(), 0);
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS)
        << "at midnight everybody can be visited again";

    // Mei deletes, and it is qing who is turned away: the friendship has gone from both lists.
    mei.ask(protocolno::DEL_FRIEND, target(qingId));
    EXPECT_EQ(qing.ask(protocolno::VISIT_FRIEND, target(meiId))["r"].whole(), msgno::FRIEND_GONE);

    // Both ask: that is an agreement, and the first one hears of it.
    mei.ask(protocolno::ADD_FRIEND, target(qingId));
    EXPECT_EQ(qing.ask(protocolno::ADD_FRIEND, target(meiId))["r"].whole(),
              msgno::ADD_FRIEND_SUCCESS);
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["action"].whole(), 1);
    EXPECT_EQ(mei.ask(protocolno::ADD_FRIEND, target(qingId))["r"].whole(), msgno::FRIEND_ALREADY);
}

TEST(PracticeFriendsTest, NobodyBefriendsHimselfANobodyOrWhoeverHasNotAsked) {
    constexpr int Nobody = 777;
    Server server;
    Client mei(server);
    const std::int64_t meiId = mei.enterAs("小梅");
    Client qing(server);
    const std::int64_t qingId = qing.enterAs("阿青");
    // Message, payload and expected code. In order: herself, an id that nobody has, agreeing with
    // somebody who hasn't asked, and a search for that unused id.
    const std::tuple<int, Value, int> refused[] = {
        {protocolno::ADD_FRIEND, target(meiId), msgno::PLAYER_OBJ_ERR},
        {protocolno::ADD_FRIEND, target(Nobody), msgno::PLAYER_OBJ_ERR},
        {protocolno::ASKING_ACTION_FRIEND, target(qingId).set("action", 1), msgno::FAILED},
        {protocolno::FIND_FRINED_BY_COLUMN, Value::table({{"find_column", Nobody}}),
         msgno::FRIEND_UNKNOWN}};
    for (const auto& [message, payload, code] : refused)
        EXPECT_EQ(mei.ask(message, payload)["r"].whole(), code) << protocolno::nameOf(message);
    mei.say(protocolno::QUICK_ADD_FRIEND);
    EXPECT_TRUE(qing.hear(protocolno::PUSH_ASKING_FRIEND).isTable());
    EXPECT_TRUE(mei.hear(protocolno::PUSH_ASKING_FRIEND).isNothing()) << "she doesn't ask herself";
}

TEST(PracticeFriendsTest, AHundredFriendsAndTenVisitsADayAreTheMost) {
    Server server;
    Client mei(server);
    const std::int64_t meiId = mei.enterAs("小梅");
    Client qing(server);
    const std::int64_t qingId = qing.enterAs("阿青");
    const std::vector<std::int64_t>& residents = Residents::all();
    // A reference into the live record, so set below changes what the server itself works with.
    const auto friends = [&]() -> Value& {
        return server.world().player(meiId).at("contacts").at("friends");
    };
    // Fills 99 of 100 places with residents 0 to 98. Those asked later, 110 to 112, are outside
    // this range and therefore not friends yet.
    for (int number = 0; number < 99; ++number) friends().set(residents[number], number + 1);
    const auto add = [&](std::int64_t who) {
        return mei.ask(protocolno::ADD_FRIEND, target(who))["r"].whole();
    };
    // Both of them would agree, and there is room for one.
    for (const int number : {110, 111}) EXPECT_EQ(add(residents[number]), msgno::SUCCESS);
    // Gives both residents time to answer. The first to agree takes the last place, and the other
    // must not make it 101.
    pass(server, 5);
    EXPECT_EQ(friends().size(), 100u);

    EXPECT_EQ(add(residents[112]), msgno::FRIEND_LIST_FULL);
    // Others may still ask her while her list is full; it is her agreement that is refused.
    EXPECT_EQ(qing.ask(protocolno::ADD_FRIEND, target(meiId))["r"].whole(), msgno::SUCCESS);
    const Value agree = target(qingId).set("action", 1);
    EXPECT_EQ(mei.ask(protocolno::ASKING_ACTION_FRIEND, agree)["r"].whole(),
              msgno::FRIEND_LIST_FULL);

    // Residents 1 to 11 are all friends from the filled list and differ from each other, so the
    // eleventh visit can fail by the daily limit alone.
    for (int visit = 1; visit <= 11; ++visit) {
        const Value answer = mei.ask(protocolno::VISIT_FRIEND, target(residents[visit]));
        EXPECT_EQ(answer["r"].whole(), visit <= 10 ? msgno::SUCCESS : msgno::MAX_VISTOR_NUM);
    }
}

TEST(PracticeFriendsTest, AFriendHasAFightingPower) {
    Server server({.tables = packagedTables()});
    Client mei(server);
    mei.enterAs("小梅");
    const Value found =
        mei.ask(protocolno::FIND_FRINED_BY_COLUMN, Value::table({{"find_column", "小梅"}}));
    EXPECT_GT(found["p"]["fight"].whole(), 0);
}

}  // namespace practice

#include "tests/practice/Client.h"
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
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::FRIEND_GONE);
    EXPECT_EQ(mei.ask(protocolno::ADD_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(qing.hear(protocolno::PUSH_ASKING_FRIEND)["p"]["name"].text(), "小梅");

    Value agree = target(meiId);
    agree.set("action", 1);
    EXPECT_EQ(qing.ask(protocolno::ASKING_ACTION_FRIEND, agree)["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["id"].whole(), qingId);

    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(),
              msgno::FRIEND_VISITED);
    EXPECT_EQ(qing.ask(protocolno::VISITOR_GETAWARD_FRIEND)["p"]["sp_count"].whole(), 1);
    EXPECT_EQ(qing.ask(protocolno::VISITOR_GETAWARD_FRIEND)["p"]["sp_count"].whole(), 0);

    server.setTime(server.calendar().now() + game::SecondsOfDay);
    server.step(1);
    EXPECT_EQ(mei.ask(protocolno::VISIT_FRIEND, target(qingId))["r"].whole(), msgno::SUCCESS)
        << "at midnight everybody can be visited again";

    mei.ask(protocolno::DEL_FRIEND, target(qingId));
    EXPECT_EQ(qing.ask(protocolno::VISIT_FRIEND, target(meiId))["r"].whole(), msgno::FRIEND_GONE);

    // Both ask: that is an agreement, and the first one hears of it.
    mei.ask(protocolno::ADD_FRIEND, target(qingId));
    EXPECT_EQ(qing.ask(protocolno::ADD_FRIEND, target(meiId))["r"].whole(),
              msgno::ADD_FRIEND_SUCCESS);
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["action"].whole(), 1);
    EXPECT_EQ(mei.ask(protocolno::ADD_FRIEND, target(qingId))["r"].whole(), msgno::FRIEND_ALREADY);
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

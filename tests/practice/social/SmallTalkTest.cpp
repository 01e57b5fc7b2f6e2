#include "practice/residents/Residents.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"

namespace practice {

TEST(SmallTalkTest, ResidentsKeepOnePlayerCompany) {
    Server server(
        {.tables = packagedTables(), .smallTalk = true, .now = game::MkTime(2024, 5, 1, 12, 0, 0)});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    for (const std::int64_t resident : {Residents::Away, std::int64_t{1001}})
        mei.ask(protocolno::ADD_FRIEND, Value::table({{"target_player_id", resident}}));
    EXPECT_EQ(mei.hear(protocolno::PUSH_ACTION_FRIEND)["p"]["id"].whole(), 1001);

    for (int second = 0; second < 300; ++second) server.step(1);
    EXPECT_TRUE(Residents::has(mei.hear(protocolno::CHAT_WORLD_PUBLISH)["p"]["player_id"].whole()));
    const Value contacts = server.world().players()[id]["contacts"];
    EXPECT_EQ(contacts["friends"].size(), 1u);
    EXPECT_TRUE(contacts["visitors"].has(1001));
    EXPECT_GE(contacts["applicants"].size(), 1u);
    EXPECT_FALSE(server.world().players().has(1001)) << "nothing of a resident is saved";
}

TEST(SmallTalkTest, AGuildsLineStaysInTheGuild) {
    Server server({.tables = packagedTables()});
    Client mei(server), qing(server);
    server.world().player(mei.enterAs("小梅")).set("guild", Value::table({{"id", 7}}));
    qing.enterAs("阿青");
    mei.say(protocolno::CHAT_SOCIATY, Value::table({{"message", "开会"}}));
    EXPECT_EQ(mei.hear(protocolno::CHAT_SOCIATY_PUBLISH)["p"]["message"].text(), "开会");
    EXPECT_TRUE(qing.hear(protocolno::CHAT_SOCIATY_PUBLISH).isNothing());
}

}  // namespace practice

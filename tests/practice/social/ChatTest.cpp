#include "tests/practice/Client.h"

namespace practice {
namespace {

TEST(PracticeChatTest, WordsReachAllOrOne) {
    Server server;
    Client mei(server);
    const std::int64_t meiId = mei.enterAs("小梅");
    Client qing(server);
    qing.enterAs("阿青");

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

}  // namespace
}  // namespace practice

/*
 * Plays several clients against one in-process server and checks who receives which chat message.
 * A client sends with say or ask, and what the server pushes is then read from the other client's
 * line with hear, so reads must follow the order of the sends. The horn and level cases drive a
 * role through its items and experience and watch what the chat or the quest makes of it.
 */
#include "practice/role/Purse.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {
namespace {

TEST(PracticeChatTest, WordsReachAllOrOne) {
    Server server;
    Client mei(server);
    const std::int64_t meiId = mei.enterAs("小梅");
    Client qing(server);
    qing.enterAs("阿青");

    // The payload claims a false name. The listener must get mei's own name and id, so the server
    // has to take the sender from the role and not from the message.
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
    // Fourth private message in a row without time passing between them; the next one is refused.
    // Sent with say because its own answer doesn't matter here.
    qing.say(protocolno::CHAT_PRIVATE, whisper);
    EXPECT_EQ(qing.ask(protocolno::CHAT_PRIVATE, whisper)["r"].whole(),
              msgno::SEND_MESSAGE_FREQUENTLY);

    // An empty text is not published. Nothing is left over from the first world message, since
    // qing has read it above.
    mei.say(protocolno::CHAT_WORLD, Value::table({{"message", ""}}));
    EXPECT_TRUE(qing.hear(protocolno::CHAT_WORLD_PUBLISH).isNothing());
}

TEST(PracticeChatTest, AHornCountsForTheQuestThatAsksForIt) {
    constexpr int BlowAHorn = 16999001;
    const ChangedTables tables;
    tables.add("TB_plotQuest",
               "16999001\n    target: (orderType: use, itemRefId: 14000021, itemCount: 1)");
    Server server({.package = tables});
    Adventurer mei(server, 20);
    mei.accept(BlowAHorn);
    const int horns = mei.carries(14000021);
    // Runs until a call uses up a horn. The quest must still be open at the start of each pass, so
    // it is the paid call that completes it. A refused call leaves the test through ASSERT_EQ
    // instead of looping for good.
    while (mei.carries(14000021) == horns) {
        EXPECT_FALSE(mei.hasDone(BlowAHorn)) << "the first calls of a day are free";
        ASSERT_EQ(mei.tries(protocolno::CHAT_VOICE, Value::table({{"message", "喂"}})),
                  msgno::SUCCESS);
    }
    EXPECT_TRUE(mei.hasDone(BlowAHorn));
}

TEST(PracticeChatTest, ARiseIsToldOnceAndARoundLevelToEverybody) {
    Server server({.tables = packagedTables()});
    Client mei(server);
    Role& role = *server.playing(mei.enterAs("小梅"));
    Client qing(server);
    qing.enterAs("阿青");
    // Gives an empty text when no message waits, which the checks for silence below rely on.
    const auto told = [](Client& client) {
        return client.hear(protocolno::CHAT_SYSTEM_PUBLISH)["p"]["message"].text();
    };
    // The greetings are read here so that the next system message is about a level.
    for (Client* const one : {&mei, &qing}) one->say(protocolno::COMMON_SCENE_COMPLETE);
    EXPECT_EQ(told(mei), "小梅，欢迎来到墨崖。");
    EXPECT_EQ(told(qing), "阿青，欢迎来到墨崖。");

    // Earns just what is missing to the threshold in the row below the wanted level. For level 8
    // that is the row with lv 7: if its up_exp were 500 and 120 were kept, 380 would be earned.
    const auto riseTo = [&role](int level) {
        for (const game::PlayerLevRow& row : role.tables().TB_player_lev) {
            if (row.profession != role.profession() || row.lv != level - 1) continue;
            earn(role, Value::table({{"exp", row.up_exp - role.kept("basic")["exp"].whole()}}));
        }
    };
    // The first pair spells out the type for the whole list; the others follow it.
    for (const auto& [level, isForAll] :
         {std::pair(8, false), {10, true}, {19, false}, {22, true}}) {
        riseTo(level);
        const std::string words = told(mei);
        EXPECT_NE(words.find("升到了" + std::to_string(level) + "级"), std::string::npos) << words;
        EXPECT_EQ(told(mei), "") << "once is enough";
        // Where the rise is for all, qing gets the very words mei got; otherwise she gets nothing.
        EXPECT_EQ(told(qing), isForAll ? words : "");
    }
}

}  // namespace
}  // namespace practice

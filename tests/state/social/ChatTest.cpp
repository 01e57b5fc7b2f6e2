/*
 * Checks the way of a chat line: from the server to an open screen or into the cache, with
 * notifications for unread lines and the marquee, and from the player through the outbox to its
 * fate. Lines are also kept for a role over a logout and are back after ENTERED. The last tests
 * cover the cleaning of foreign text and its division into words and expressions.
 */
#include "src/base/NotifyMgr.h"
#include "src/base/PlayerSettings.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatMgr.h"
#include "src/state/social/ChatOutbox.h"
#include "src/state/social/ChatText.h"
#include "tests/practice/Client.h"
#include "tests/state/Played.h"

namespace game {
namespace {

// Takes the place of the chat screen and writes down the lines that it is given.
struct OpenChat : engine::Node, ChatScreen {
    std::vector<std::string> lines;
    void updateMsg(const ChatMessage& line) override { lines.push_back(line.message); }
    void onFate(const ChatHistory::Line&) override {}
    void onAnswered(const ChatHistory::Line&, const Value&) override {}
};

class ChatTest : public Played {
protected:
    ChatTest() {
        chat.clearCacheMsg();
        for (const char* event : {ChatMgr::UNREAD, ChatMgr::MARQUEE}) {
            the<NotifyMgr>().reg(event, engine::callback<&ChatTest::onEvent>(this));
        }
    }
    void say(int channel, const std::string& name, const std::string& words) {
        push(channel, Value::table({{"name", name}, {"message", words}}));
    }
    // Names are joined, so an event too many shows in the text just as a missing one does.
    void onEvent(const NotifyEvent& event) { heard += event.name; }

    ChatMgr& chat = the<ChatMgr>();
    std::string heard;
};

TEST_F(ChatTest, EachChannelGoesItsWay) {
    using namespace protocolno;
    // 小梅 is the player himself: his own lines are dropped on the world and guild channels, while
    // system and private lines under his name are kept. Voice runs over the marquee without being
    // kept.
    const struct {
        int push;
        const char* name;
        const char* event;
        std::size_t kept;
    } cases[] = {
        {CHAT_WORLD_PUBLISH, "阿青", "", 1},
        {CHAT_WORLD_PUBLISH, "小梅", "", 0},
        {CHAT_SYSTEM_PUBLISH, "小梅", ChatMgr::MARQUEE, 1},
        {CHAT_SOCIATY_PUBLISH, "阿青", ChatMgr::UNREAD, 1},
        {CHAT_SOCIATY_PUBLISH, "小梅", "", 0},
        {CHAT_PRIVATE_PUBLISH, "小梅", ChatMgr::UNREAD, 1},
        {CHAT_VOICE_PUBLISH, "小梅", ChatMgr::MARQUEE, 0},
    };
    for (const auto& one : cases) {
        chat.clearCacheMsg();
        heard.clear();
        say(one.push, one.name, "你好");
        EXPECT_EQ(heard, one.event) << one.push << one.name;
        EXPECT_EQ(chat.getCacheAllMsg().size(), one.kept) << one.push << one.name;
    }
}

TEST_F(ChatTest, AnOpenScreenTakesTheLinesAndTheMarqueeCanBeSwitchedOff) {
    const auto& screen = show<OpenChat>("UIChat");
    the<PlayerSettings>().isOpenRollShow = false;
    // The open screen gets the line instead of the cache, so nothing is unread. The system line
    // would call the marquee, which is switched off here.
    say(protocolno::CHAT_SOCIATY_PUBLISH, "阿青", "一");
    say(protocolno::CHAT_SYSTEM_PUBLISH, "", "二");
    EXPECT_EQ(screen.lines, (std::vector<std::string>{"一", "二"}));
    EXPECT_EQ(heard, "");
    EXPECT_TRUE(chat.getCacheAllMsg().empty());
}

TEST_F(ChatTest, KeepsTheNewestThirtyUntilTheLogout) {
    say(protocolno::CHAT_SOCIATY_PUBLISH, "阿青", "guild");
    for (int n = 1; n <= 31; ++n) say(protocolno::CHAT_WORLD_PUBLISH, "阿青", std::to_string(n));
    EXPECT_EQ(chat.getCacheMsg(ChatChannel::World).front().message, "2");
    EXPECT_EQ(chat.getCacheAllMsg().front().message, "2");
    EXPECT_EQ(chat.getCacheMsg(ChatChannel::Guild).size(), 1u);
    cleanStateAtLogout();
    EXPECT_TRUE(chat.getCacheMsg(ChatChannel::Guild).empty());
}

TEST_F(ChatTest, WhatCameUnreadWaitsForTheSameRoleAndNoOther) {
    const auto kept = [] { return the<ChatHistory>().of(ChatChannel::Guild).size(); };
    the<NotifyMgr>().push(DTRole::ENTERED);
    say(protocolno::CHAT_SOCIATY_PUBLISH, "阿青", "今晚开战");
    // 小梅 comes first, so 小兰 logs in right after those lines were restored and must find none of
    // them.
    for (const std::string name : {"小梅", "小兰"}) {
        cleanStateAtLogout();
        logIn(name);
        the<NotifyMgr>().push(DTRole::ENTERED);
        const bool isSame = name == "小梅";
        EXPECT_EQ(kept(), isSame ? 1u : 0u);
        EXPECT_EQ(chat.hasUnread(), isSame);
    }
}

TEST_F(ChatTest, AWhisperAheadOfTheLoginsAnswerIsUnread) {
    the<NotifyMgr>().push(DTRole::ENTERED);
    cleanStateAtLogout();
    logIn("小兰");
    // This line arrives between the login and ENTERED; bringing back the history must neither wipe
    // it nor count it as read.
    say(protocolno::CHAT_PRIVATE_PUBLISH, "阿青", "来了？");
    the<NotifyMgr>().push(DTRole::ENTERED);
    EXPECT_TRUE(chat.hasUnread());
}

TEST_F(ChatTest, WhoTurnsBackAtTheChoiceOfRolesFindsHisLinesAgain) {
    the<NotifyMgr>().push(DTRole::ENTERED);
    say(protocolno::CHAT_SOCIATY_PUBLISH, "阿青", "今晚开战");
    cleanStateAtLogout();
    // An id of 0 means that nobody is chosen. The second logout must not store what came in this
    // state over the lines kept for 小梅.
    the<DTRole>().mPlayerID = 0;
    say(protocolno::CHAT_SYSTEM_PUBLISH, "", "灯会开了");
    cleanStateAtLogout();
    logIn("小梅");
    the<NotifyMgr>().push(DTRole::ENTERED);
    EXPECT_EQ(the<ChatHistory>().of(ChatChannel::Guild).size(), 1u);
}

// A second client on the same server plays 阿青, to whom the whispers go.
class WhisperTest : public ChatTest {
protected:
    WhisperTest() { qing.enterAs("阿青"); }
    // The line is returned as a handle: its fate changes later, with the answer, and can still be
    // read after a logout.
    static ChatHistory::Line whisper() {
        return the<ChatOutbox>().say(protocolno::CHAT_PRIVATE,
                                     Value::table({{"chat_name", "阿青"}, {"message", "在吗"}}));
    }
    void pass(int seconds) {
        // The clocks of server and client advance one second at a time with settle() between, so
        // that delays and timeouts fall in their order. One big step could pass several of them at
        // once.
        for (int second = 0; second < seconds; ++second) {
            server->step(1);
            the<engine::Scheduler>().step(1);
            settle();
        }
    }
    practice::Client qing{*server};
};

TEST_F(WhisperTest, StaysDeliveredAfterTheNextLoginAndOneOnItsWayHasNotArrived) {
    const auto first = whisper();
    settle();
    EXPECT_EQ(first->fate, ChatMessage::Fate::Said);
    EXPECT_FALSE(chat.hasUnread());
    // Without settle() this one is still on its way when the logout comes.
    const auto second = whisper();
    logOut();
    logIn("小梅");
    EXPECT_EQ(first->fate, ChatMessage::Fate::Said);
    EXPECT_EQ(second->fate, ChatMessage::Fate::Undelivered);
}

TEST_F(WhisperTest, IsSaidAfterAllWhenAnAnswerComesForWhichNobodyWaitsAnyMore) {
    // Whisper messages take 15 seconds, others none. After 13 the client has given up; after 13 +
    // 4 = 17 the late answer is in and corrects the fate.
    server->setCourier([](const Value& message) {
        const double seconds = message["m"].whole() == protocolno::CHAT_PRIVATE ? 15 : 0;
        return std::vector<practice::Server::Delivery>{{message, seconds}};
    });
    const auto line = whisper();
    pass(13);
    EXPECT_EQ(line->fate, ChatMessage::Fate::Undelivered);
    EXPECT_TRUE(chat.hasUnread());
    pass(4);
    EXPECT_EQ(line->fate, ChatMessage::Fate::Said);
}

TEST_F(WhisperTest, NothingSeemsSaidWithoutALine) {
    the<GnetMgr>().closeConnect();
    // Without a connection no line is made, so nothing can look as if it were sent.
    EXPECT_EQ(whisper(), nullptr);
    EXPECT_EQ(the<ChatOutbox>().say(protocolno::CHAT_WORLD, Value::table({{"message", "谁来"}})),
              nullptr);
}

TEST(ChatTextTest, WhatOthersWroteIsWholeOnOneLineAndBounded) {
    // The byte 0xff is not valid UTF-8 and becomes U+FFFD, the line break becomes a space, and
    // 9000 characters are cut to 200.
    const Value line = Value::table({{"name", "a\xff\nb"}, {"message", std::string(9000, 'x')}});
    const ChatMessage message = ChatMessage::of(Value::table({{"p", line}}));
    EXPECT_EQ(message.name, "a\uFFFD b");
    EXPECT_EQ(message.message.size(), 200u);
}

TEST(ChatTextTest, MarksBecomeExpressions) {
    const ChatPiece fifth{.img = "res/ui/Chat/expression/05.png"};
    // The two digits of a known expression make a picture, as 05 does. 31, 00 and a single 5
    // remain text, as pieces of their own.
    const std::pair<const char*, std::vector<ChatPiece>> cases[] = {
        {"ab/05/cd", {{"ab"}, fifth, {"cd"}}}, {"/31/x", {{"/31/"}, {"x"}}},
        {"a/00/", {{"a"}, {"/00/"}}},          {"/5/", {{"/5/"}}},
        {"/好//05/", {{"/好/"}, fifth}},
    };
    for (const auto& [text, pieces] : cases) EXPECT_EQ(analyzeExpression(text), pieces) << text;
    // A unit is one whole UTF-8 character or one whole mark, so cutting between units never splits
    // either.
    EXPECT_EQ(chatUnits("/好é/07/😀"), (std::vector<std::string_view>{"/", "好", "é", "/07/", "😀"}));
    // The text has 1 + 3 + 4 = 8 bytes, so the 7 is not its length in bytes; countSpoken() gives
    // 3, one for each unit.
    EXPECT_EQ(countChar("a好/07/"), 7);
    EXPECT_EQ(countSpoken("a好/07/"), 3);
}

}  // namespace
}  // namespace game

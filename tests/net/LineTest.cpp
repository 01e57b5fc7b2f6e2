/*
 * Drives the game's connection from both ends. The fixture connects `GnetMgr` to a local server,
 * reads what the game writes and sends back frames built by hand, while the tests step the
 * scheduler themselves, so a minute of waiting takes no real minute. Answers land in an `Asker`,
 * trapped errors in `errors` and questions to the player in `screens`. Frames arrive in order, so
 * several tests send a harmless push last: once it is heard, what went before it has been dealt
 * with. The later fixture adds `Requests`, which tells a caller when an answer stays away.
 */
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/base/Services.h"
#include "engine/data/MessagePack.h"
#include "engine/scene/Scheduler.h"
#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"
#include "src/net/HeartMgr.h"
#include "src/net/Requests.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "tests/support/LoopbackServer.h"
#include "tests/support/Pretended.h"

using engine::callback;
using engine::Services;
using engine::the;
using engine::Value;

namespace game {
namespace {

// Puts the length of the body in front as two bytes, the higher one first: 300 bytes give 0x01
// 0x2C. The length does not count these two bytes, and a body above 65535 would not fit into them.
std::string frame(const std::string& body) {
    return std::string{static_cast<char>(body.size() >> 8), static_cast<char>(body.size())} + body;
}

std::string frame(const Value& message) {
    return frame(engine::packMessage(message));
}

// Builds what the server says: `m` is the number of the message, `g` the id of the request it
// answers, `r` the result and `p` the payload. The tests pass 0 as the id where nothing was asked.
Value answer(std::int64_t number, std::int64_t id, const Value& payload = {}) {
    return Value::table({{"m", number}, {"g", id}, {"r", 1}, {"p", payload}});
}

/// A screen that asks and listens.
class Asker : public engine::Owner {
public:
    // Notes the payload before it calls `then`, so a `then` that throws or replaces the line finds
    // its message already in `heard`.
    void onAnswer(const Value& message) {
        heard.push_back(message["p"].whole());
        if (then) then();
    }
    // The minus sign tells in `heard` which of the two handlers was called.
    void onOther(const Value& message) { heard.push_back(-message["p"].whole()); }

    std::vector<std::int64_t> heard;
    std::function<void()> then;
};

class LineTest : public testing::Test {
protected:
    // The order matters: the address has to be set before `init` connects, and the server can
    // accept only after that. `server` is a member and therefore has its port before this body
    // runs.
    LineTest() {
        screens = &PretendedScreens::provide();
        the<engine::ErrorTrap>().setReport(
            [this](const std::string& text, const std::string&) { errors.push_back(text); });
        the<GnetMgr>().setIPAndPort("127.0.0.1", server.port());
        the<GnetMgr>().init();
        server.accept();
    }
    // Runs before the members are destroyed, so the error report, which holds `this`, is gone
    // before `errors` is.
    ~LineTest() override { Services::clear(); }

    /// Lets the game poll the line, with its clock standing still, until something has happened.
    template <class Condition>
    void pollUntil(const Condition& hasHappened) {
        while (!hasHappened()) the<engine::Scheduler>().step(0);
    }

    // Steps of 0.025 s. The 0.01 s taken off absorbs the rounding of the sum, so `pass(10)` makes
    // 400 steps and not 401.
    void pass(double seconds) {
        for (double passed = 0; passed < seconds - 0.01; passed += 0.025) {
            the<engine::Scheduler>().step(0.025);
        }
    }

    // Reads one frame, or gives an empty value when no header comes. The casts to unsigned are
    // needed because `char` may be signed, and a length byte from 0x80 up would turn negative.
    Value request() {
        const std::string header = server.receive(2);
        if (header.size() < 2) return {};
        const int size =
            static_cast<unsigned char>(header[0]) << 8 | static_cast<unsigned char>(header[1]);
        return engine::unpackMessage(server.receive(static_cast<std::size_t>(size)));
    }

    // The result says whether the request was let through; the tests use it to see who is still
    // waiting.
    bool ask(Asker& who, int number = protocolno::BAG_SELL_ITEM) {
        return the<GnetMgr>().send(number, Value::list({3, 1}), callback<&Asker::onAnswer>(&who));
    }

    LoopbackServer server;
    PretendedScreens* screens = nullptr;
    std::vector<std::string> errors;
    Asker asker;
};

TEST_F(LineTest, SendsARequestAsTheServerReadsIt) {
    ASSERT_TRUE(ask(asker));
    const Value sent = request();
    EXPECT_EQ(sent, Value::table({{"m", protocolno::BAG_SELL_ITEM},
                                  {"g", protocolno::GLOBAL_START_ID + 1},
                                  {"p", Value::list({3, 1})}}));
    EXPECT_TRUE(the<GnetMgr>().send(protocolno::COMMON_DO_HEART, Value::table()));
    // The first two bytes announce the 16 that follow: a map of three keys, the id 0x186A2 as four
    // bytes, the number 0x01F4 as two, and an empty list for the empty table. The length 18 is
    // given because the text contains zero bytes.
    const std::string wire("\x00\x10\x83\xA1g\xD2\x00\x01\x86\xA2\xA1m\xD1\x01\xF4\xA1p\x90", 18);
    EXPECT_EQ(server.receive(wire.size()), wire);
}

TEST_F(LineTest, CutsFramesHoweverTheyArrive) {
    the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onAnswer>(&asker));
    std::string all;
    for (int i = 1; i <= 3; ++i) all += frame(answer(protocolno::BAG_ITEM_CHANGE, 0, i));
    // A step after each byte makes the reader face each possible cut, even inside the length.
    // Afterwards the same three frames arrive together with a large one, which tests the opposite
    // case.
    for (const char byte : all) {
        server.send({&byte, 1});
        the<engine::Scheduler>().step(0);
    }
    pollUntil([&] { return asker.heard.size() == 3; });
    const std::string large(60000, 'x');
    server.send(all +
                frame(Value::table({{"m", protocolno::BAG_ITEM_CHANGE}, {"x", large}, {"p", 4}})));
    pollUntil([&] { return asker.heard.size() == 7; });
    EXPECT_EQ(asker.heard, (std::vector<std::int64_t>{1, 2, 3, 1, 2, 3, 4}));
}

TEST_F(LineTest, ABrokenMessageCostsOnlyItself) {
    the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onAnswer>(&asker));
    asker.then = [this] {
        if (asker.heard.back() == 2) throw engine::Error("broken handler");
    };
    const auto good = [](int i) { return frame(answer(protocolno::BAG_ITEM_CHANGE, 0, i)); };
    // Between the good frames come an empty body, 0xC1, which MessagePack leaves unused, 60000
    // lists nested in each other, a message whose handler throws and a bare number instead of a
    // table. The throwing handler has noted its 2 already, so three messages are heard, and the
    // last of them proves that the reader is still in step.
    server.send(good(1) + frame(std::string()) + frame(std::string("\xC1")) +
                frame(std::string(60000, '\x91')) + good(2) + frame(Value(5)) + good(3));
    pollUntil([&] { return asker.heard.size() == 3; });
    EXPECT_EQ(errors.size(), 4u);
    EXPECT_TRUE(the<GnetMgr>().isConnect());
}

TEST_F(LineTest, RefusesWhatDoesNotFitIntoAFrame) {
    const auto sendText = [](std::size_t size) {
        return the<GnetMgr>().send(protocolno::CHAT_WORLD, std::string(size, 'x'));
    };
    // The frame around a long text: length, map, three keys, number, id, head of the text.
    const std::size_t around = 2 + 1 + 3 * 2 + 3 + 5 + 3;
    // `around` is 20, so a text of 65479 bytes makes a frame of 65499, the largest that passes.
    // One byte more is refused and reported.
    EXPECT_TRUE(sendText(65499 - around));
    EXPECT_EQ(request()["p"].text().size(), 65499 - around);
    EXPECT_FALSE(sendText(65500 - around));
    EXPECT_EQ(errors, std::vector<std::string>{"gnet>send ERROR: message is too large"});
    // What never left is not waited for.
    const std::string tooLarge(66000, 'x');
    // Had a refused request been entered as waiting, the `ask` after this loop would be turned
    // down.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(the<GnetMgr>().send(protocolno::CHAT_WORLD, tooLarge,
                                         callback<&Asker::onAnswer>(&asker)));
    }
    EXPECT_TRUE(ask(asker, protocolno::CHAT_WORLD));
    EXPECT_FALSE(server.receive(2).empty());
    // A registered handler changes how waiting is kept, so the same is checked again for a number
    // that has one.
    the<GnetMgr>().reg(protocolno::CHAT_WORLD, callback<&Asker::onOther>(&asker));
    EXPECT_FALSE(
        the<GnetMgr>().send(protocolno::CHAT_WORLD, tooLarge, callback<&Asker::onAnswer>(&asker)));
    EXPECT_TRUE(ask(asker, protocolno::CHAT_WORLD));
}

TEST_F(LineTest, EachAnswerFindsItsRequest) {
    Asker other;
    ASSERT_TRUE(ask(asker));
    ASSERT_TRUE(ask(other));
    const std::int64_t first = request()["g"].whole();
    const std::int64_t second = request()["g"].whole();
    // The answers come in the wrong order, followed by a second answer to the first id and one to
    // an id that was not given out. The payload 9 marks these two, and it must reach nobody.
    server.send(frame(answer(protocolno::BAG_SELL_ITEM, second, 2)) +
                frame(answer(protocolno::BAG_SELL_ITEM, first, 1)) +
                frame(answer(protocolno::BAG_SELL_ITEM, first, 9)) +
                frame(answer(protocolno::BAG_SELL_ITEM, second + 1, 9)));
    pollUntil([&] { return !asker.heard.empty() && !other.heard.empty(); });
    EXPECT_EQ(asker.heard, std::vector<std::int64_t>{1});
    EXPECT_EQ(other.heard, std::vector<std::int64_t>{2});
}

TEST_F(LineTest, WhatIsOnlyToldMayCarryTheIdOfARequest) {
    the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onOther>(&asker));
    ASSERT_TRUE(ask(asker));
    const std::int64_t id = request()["g"].whole();
    // The push borrows the id of the open request. It has to go to the handler of its own number,
    // heard as -1, and leave the request waiting for its real answer, heard as 2.
    server.send(frame(answer(protocolno::BAG_ITEM_CHANGE, id, 1)) +
                frame(answer(protocolno::BAG_SELL_ITEM, id, 2)));
    pollUntil([&] { return !asker.heard.empty(); });
    EXPECT_EQ(asker.heard, (std::vector<std::int64_t>{-1, 2}));
}

TEST_F(LineTest, ANewLineOwesNoAnswersOfTheFormer) {
    ASSERT_TRUE(ask(asker));
    pass(10.1);
    EXPECT_EQ(request()["m"].whole(), protocolno::BAG_SELL_ITEM);
    EXPECT_EQ(request()["m"].whole(), protocolno::COMMON_DO_HEART);
    // The former line still owes an answer and a beat. After `init` both are forgotten: the same
    // asker may ask again, and the next beat is due ten seconds later instead of the line being
    // given up.
    the<GnetMgr>().init();
    server.accept();
    EXPECT_TRUE(ask(asker));
    pass(10.1);
    EXPECT_EQ(request()["m"].whole(), protocolno::BAG_SELL_ITEM);
    EXPECT_EQ(request()["m"].whole(), protocolno::COMMON_DO_HEART);
    EXPECT_TRUE(screens->asked.empty());
}

TEST_F(LineTest, AsksOnceUntilAnswered) {
    ASSERT_TRUE(ask(asker));
    EXPECT_FALSE(ask(asker));
    // Waiting belongs to the callback and not to the number: the same method of the same object is
    // refused even for another message, while its other method may ask for the same one.
    EXPECT_FALSE(ask(asker, protocolno::BAG_USE_ITEM));
    EXPECT_TRUE(
        the<GnetMgr>().send(protocolno::BAG_SELL_ITEM, {}, callback<&Asker::onOther>(&asker)));
    server.send(frame(answer(protocolno::BAG_SELL_ITEM, request()["g"].whole(), 1)));
    pollUntil([&] { return asker.heard.size() == 1; });
    EXPECT_TRUE(ask(asker));
    // The refused requests used up no ids. The one for `onOther` has the second, and the one sent
    // after the answer has the third.
    EXPECT_EQ(request()["g"].whole(), protocolno::GLOBAL_START_ID + 2);
    EXPECT_EQ(request()["g"].whole(), protocolno::GLOBAL_START_ID + 3);
}

// With a handler registered for the number, the answer goes there, heard as -5, and not to the
// callback of the request. It still ends the waiting, so the next request is let through.
TEST_F(LineTest, APushHandlerTakesTheAnswers) {
    the<GnetMgr>().reg(protocolno::ADD_FRIEND, callback<&Asker::onOther>(&asker));
    EXPECT_TRUE(ask(asker, protocolno::ADD_FRIEND));
    EXPECT_FALSE(ask(asker, protocolno::ADD_FRIEND));
    server.send(frame(answer(protocolno::ADD_FRIEND, request()["g"].whole(), 5)));
    pollUntil([&] { return !asker.heard.empty(); });
    EXPECT_EQ(asker.heard, std::vector<std::int64_t>{-5});
    EXPECT_TRUE(ask(asker, protocolno::ADD_FRIEND));
}

TEST_F(LineTest, AnAnswerForSomebodyGoneReachesNobody) {
    auto gone = std::make_unique<Asker>();
    ASSERT_TRUE(ask(*gone));
    ASSERT_TRUE(ask(asker));
    const std::int64_t first = request()["g"].whole();
    const std::int64_t second = request()["g"].whole();
    // Two ways to stop listening: one asker is destroyed, the other is signed off but lives on.
    // Neither answer may be delivered, and the push behind them shows that both have been passed
    // over.
    gone.reset();
    the<GnetMgr>().unregWithObj(&asker);
    the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onAnswer>(&asker));
    server.send(frame(answer(protocolno::BAG_SELL_ITEM, first, 1)) +
                frame(answer(protocolno::BAG_SELL_ITEM, second, 2)) +
                frame(answer(protocolno::BAG_ITEM_CHANGE, 0, 3)));
    pollUntil([&] { return !asker.heard.empty(); });
    EXPECT_EQ(asker.heard, std::vector<std::int64_t>{3});
}

TEST_F(LineTest, StopsDeliveringWhenAHandlerReplacesTheLine) {
    the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onAnswer>(&asker));
    // The handler replaces the line while a second push and the first five bytes of a third are
    // still to come. These belong to the old line. If any of them were kept, the push over the new
    // line would be counted wrongly or cut in the wrong place.
    asker.then = [] { the<GnetMgr>().init(); };
    const std::string push = frame(answer(protocolno::BAG_ITEM_CHANGE, 0, 1));
    server.send(push + push + push.substr(0, 5));
    pollUntil([&] { return !asker.heard.empty(); });
    server.accept();
    asker.then = nullptr;
    server.send(push);
    pollUntil([&] { return asker.heard.size() == 2; });
    EXPECT_TRUE(screens->asked.empty());
}

TEST_F(LineTest, ALineCutAnywhereLeadsBackToTheLogin) {
    the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onAnswer>(&asker));
    const std::string push = frame(answer(protocolno::BAG_ITEM_CHANGE, 0, 1));
    // Tries each prefix of a frame from nothing to the whole, ending by turns with an orderly
    // close and a reset. Each loss asks the player exactly once, and a request made meanwhile is
    // refused. Only the whole frame is heard, hence the single message at the end.
    for (std::size_t cut = 0; cut <= push.size(); ++cut) {
        server.send(push.substr(0, cut));
        if (cut % 2 == 0) {
            server.hangUp();
        } else {
            server.reset();
        }
        pollUntil([&] { return screens->asked.size() == cut + 1; });
        EXPECT_FALSE(the<GnetMgr>().isConnect());
        EXPECT_FALSE(ask(asker));
        the<GnetMgr>().connectAgain();
        server.accept();
    }
    EXPECT_EQ(asker.heard.size(), 1u);
    EXPECT_EQ(screens->asked.back(), "服务器已断开连接");
    screens->confirm();
    EXPECT_EQ(screens->logins, std::vector<bool>{true});
}

TEST_F(LineTest, AServerThatStopsReadingIsLost) {
    const std::string large(60000, 'x');
    // The server reads nothing, so the buffers fill up until a send is refused. That counts as a
    // lost line, and the player is asked once.
    while (the<GnetMgr>().send(protocolno::CHAT_WORLD, large)) {
    }
    EXPECT_FALSE(the<GnetMgr>().isConnect());
    EXPECT_EQ(screens->asked.size(), 1u);
}

TEST_F(LineTest, BeatsWhoeverElseTalks) {
    // Five messages, 1.95 s apart, fill 9.75 s without a beat. The 0.4 s below cross the tenth
    // second, and the beat comes although the game has been talking all the time.
    for (int i = 0; i < 5; ++i) {
        ASSERT_TRUE(the<GnetMgr>().send(protocolno::COMMON_CHANGE_POS));
        pass(1.95);
    }
    for (int i = 0; i < 5; ++i) EXPECT_EQ(request()["m"].whole(), protocolno::COMMON_CHANGE_POS);
    EXPECT_FALSE(server.hasMail());
    pass(0.4);
    const Value beat = request();
    EXPECT_EQ(beat["m"].whole(), protocolno::COMMON_DO_HEART);
    EXPECT_TRUE(beat["p"].isTable());

    // Answered, the next one follows ten seconds later; unanswered, the line is lost then.
    the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onAnswer>(&asker));
    // The push behind the answer makes sure that the beat counts as answered before the clock
    // moves on.
    server.send(frame(answer(protocolno::COMMON_DO_HEART, beat["g"].whole())) +
                frame(answer(protocolno::BAG_ITEM_CHANGE, 0)));
    pollUntil([&] { return !asker.heard.empty(); });
    pass(10);
    EXPECT_EQ(request()["m"].whole(), protocolno::COMMON_DO_HEART);
    EXPECT_TRUE(screens->asked.empty());
    pass(10.1);
    EXPECT_EQ(screens->asked.size(), 1u);
    // A lost line stays quiet: no second question and no further beat.
    pass(60);
    EXPECT_EQ(screens->asked.size(), 1u);
    EXPECT_FALSE(server.hasMail());
}

TEST_F(LineTest, GivesUpAnUnansweredBeatWhileOthersTalk) {
    ASSERT_TRUE(the<GnetMgr>().send(protocolno::COMMON_CHANGE_POS));
    pass(10.1);
    // The beat goes out at 10 s and stays unanswered. As long as the game keeps sending, the line
    // is held at 39.1 s and given up by 40.1 s, thirty seconds after the beat instead of ten.
    for (int i = 0; i < 29; ++i) {
        the<GnetMgr>().send(protocolno::COMMON_CHANGE_POS);
        pass(1);
    }
    EXPECT_TRUE(screens->asked.empty());
    pass(1);
    EXPECT_EQ(screens->asked.size(), 1u);
}

// An open request earns the same thirty seconds as talking does: the beat goes out at 10 s, the
// line holds at 39.1 s and is lost by 40.2 s.
TEST_F(LineTest, WhoeverAwaitsAnAnswerHasThePatienceOfAFight) {
    ASSERT_TRUE(ask(asker));
    pass(10.1);
    pass(29);
    EXPECT_TRUE(screens->asked.empty());
    pass(1.1);
    EXPECT_EQ(screens->asked.size(), 1u);
}

/// The codes and payloads that its requests have heard.
class LostAnswerTest : public LineTest {
protected:
    // `about` is also the payload, which lets `serve` tell the requests apart.
    bool send(int about) {
        return requests.send(protocolno::BAG_SELL_ITEM, about, [this, about](const Value& message) {
            const bool isLost = isUnanswered(message);
            heard += std::to_string(about) + (isLost ? " lost, " : " answered, ");
        });
    }
    /// Answers what the game has sent since, but no request about anything in `lost`.
    void serve(const std::set<std::int64_t>& lost = {}) {
        while (server.hasMail()) {
            const Value asked = request();
            // The id is kept even for a request that stays unanswered, so a test can answer it
            // late.
            ids[asked["p"].whole()] = asked["g"].whole();
            if (lost.contains(asked["p"].whole())) continue;
            server.send(frame(answer(asked["m"].whole(), asked["g"].whole())));
        }
    }
    // Answers at least every half second, beats included. Otherwise the line itself would be lost
    // before a long wait is over.
    void passServed(double seconds, const std::set<std::int64_t>& lost) {
        for (double passed = 0; passed < seconds; passed += 0.5) {
            pass(0.5);
            serve(lost);
        }
    }
    // Returns once all that the server sent before has been delivered, as its own push comes last.
    void settle() {
        bool isTold = false;
        asker.then = [&] { isTold = true; };
        the<GnetMgr>().reg(protocolno::BAG_ITEM_CHANGE, callback<&Asker::onAnswer>(&asker));
        server.send(frame(answer(protocolno::BAG_ITEM_CHANGE, 0)));
        pollUntil([&] { return isTold; });
    }

    HeardTips& tips = HeardTips::provide();
    Requests requests;
    std::string heard;
    /// The number of the last request about each thing.
    std::map<std::int64_t, std::int64_t> ids;
};

TEST_F(LostAnswerTest, WhoWaitsInVainIsToldSoAndHearsTheAnswerThatComesAfterAll) {
    ASSERT_TRUE(send(1));
    ASSERT_TRUE(send(2)) << "it is about something else";
    EXPECT_FALSE(send(1)) << "a button pressed twice buys once";
    // After nine seconds the first request is still open, and pressing again now brings a notice,
    // where the press at the start brought none. Three seconds later it is given up and the caller
    // is told.
    passServed(9, {1});
    EXPECT_EQ(heard, "2 answered, ");
    EXPECT_TRUE(tips.notices.empty());
    EXPECT_FALSE(send(1));
    EXPECT_EQ(std::exchange(tips.notices, {}),
              std::vector<std::string>{"服务器还没有回应，请稍候"});
    EXPECT_TRUE(requests.isWaiting());
    passServed(3, {1});
    EXPECT_EQ(heard, "2 answered, 1 lost, ");
    EXPECT_FALSE(requests.isWaiting());
    EXPECT_EQ(tips.notices, std::vector<std::string>{"服务器没有回应，请确认未成功再重试"});

    // Has to be kept before the next `send`, because `serve` will overwrite `ids[1]` with the new
    // id.
    const std::int64_t first = ids[1];
    EXPECT_TRUE(send(1));
    serve();
    server.send(frame(answer(protocolno::BAG_SELL_ITEM, first)));
    settle();
    EXPECT_EQ(heard, "2 answered, 1 lost, 1 answered, 1 answered, ");
}

TEST_F(LostAnswerTest, AnAnswerThatComesAfterANewerOneBringsNothingBack) {
    int level = 0;
    const auto train = [&](int skill) {
        return requests.send(protocolno::SKILL_UPGRADE, skill, [&](const Value& message) {
            // A list counts from 1, so this is the level that the server has reported.
            if (!isUnanswered(message)) level = static_cast<int>(message["p"][1].whole());
        });
    };
    const auto answerWith = [&](std::int64_t id, int reached) {
        server.send(frame(answer(protocolno::SKILL_UPGRADE, id, Value::list({reached}))));
        settle();
    };
    ASSERT_TRUE(train(1));
    ASSERT_TRUE(train(2));
    passServed(12, {1, 2});
    const std::int64_t first = ids[1];
    ASSERT_TRUE(train(1));
    // Reads the new request only to learn its id; the answers are sent by hand below, the newer
    // one first.
    serve({1});
    answerWith(ids[1], 6);
    EXPECT_EQ(level, 6);
    answerWith(first, 5);
    EXPECT_EQ(level, 6);
    // This id is older than the one answered first, but it is about the other skill. Age is
    // compared only among requests about the same thing.
    answerWith(ids[2], 3);
    EXPECT_EQ(level, 3) << "what is said of something else is still true";
}

TEST_F(LostAnswerTest, OthersThatGoOnTalkingDoNotKeepItFromHim) {
    ASSERT_TRUE(send(1));
    for (int second = 0; second < 12; ++second) {
        the<GnetMgr>().send(protocolno::COMMON_CHANGE_POS, 99);
        // The second request starts at nine seconds. When the loop ends the first has waited
        // twelve and is lost, the second only three. After ten more it is lost as well, while the
        // line itself stays up.
        if (second == 9) {
            EXPECT_TRUE(send(2));
        }
        passServed(1, {1, 2, 99});
    }
    EXPECT_EQ(heard, "1 lost, ") << "nobody gives up what was asked a moment ago";
    passServed(10, {1, 2});
    EXPECT_EQ(heard, "1 lost, 2 lost, ");
    EXPECT_TRUE(screens->asked.empty());
}

TEST_F(LostAnswerTest, WhereNoneIsPromisedNobodyWaits) {
    // One message goes out without a callback, the other to a number with a registered handler.
    // After 25 s without an answer neither has brought a notice, and the second number can be sent
    // again.
    ASSERT_TRUE(the<GnetMgr>().send(protocolno::GUILD_APPLY_GUILD, 1));
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_CHANGE, callback<&Asker::onAnswer>(&asker));
    ASSERT_TRUE(the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE, 2));
    passServed(25, {1, 2});
    EXPECT_TRUE(asker.heard.empty());
    EXPECT_TRUE(tips.notices.empty());
    EXPECT_TRUE(ask(asker, protocolno::COMMON_SCENE_CHANGE)) << "a button works again";
}

TEST_F(LostAnswerTest, WhatAScreenCannotDoWithoutIsAskedForUntilItComes) {
    // The callback doesn't ask whether the answer was lost: `fetch` does not call it for that, as
    // the empty `heard` after twelve seconds shows.
    requests.fetch(protocolno::BAG_SELL_ITEM, 1, [this](const Value&) { heard += "answered"; });
    passServed(12, {1});
    EXPECT_EQ(heard, "");
    server.send(frame(answer(protocolno::BAG_SELL_ITEM, ids[1])));
    settle();
    EXPECT_EQ(heard, "answered");
}

// After the stop a whole minute brings neither a beat nor the question about a lost line. What had
// been sent before still reaches the server.
TEST_F(LineTest, ALogoutEndsTheBeat) {
    ASSERT_TRUE(the<GnetMgr>().send(protocolno::COMMON_CHANGE_POS));
    the<HeartMgr>().stop();
    the<GnetMgr>().dealloc();
    pass(60);
    EXPECT_TRUE(screens->asked.empty());
    EXPECT_EQ(request()["m"].whole(), protocolno::COMMON_CHANGE_POS);
    EXPECT_FALSE(server.hasMail());
}

}  // namespace
}  // namespace game

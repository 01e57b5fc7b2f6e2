/*
 * Checks whom a push reaches while the list of subscribers changes under it. Listeners append
 * their name and the event's data to one shared string, so its content gives the order of calls.
 * The hook of a listener runs after that entry and may subscribe, unsubscribe or throw in the
 * middle of a push.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "engine/base/Errors.h"
#include "src/base/NotifyMgr.h"

using engine::callback;

namespace game {
namespace {

/// Writes its name when it is told, then does what the test wants.
class Listener : public engine::Owner {
public:
    Listener(std::string& told, char name) : mTold(told), mName(name) {}
    void onEvent(const NotifyEvent& event) {
        mTold += mName + event.data.text();
        if (then) then();
    }
    std::function<void()> then;

private:
    std::string& mTold;
    char mName;
};

class NotifyMgrTest : public testing::Test {
protected:
    void subscribe(Listener& listener) { mgr.reg("die", callback<&Listener::onEvent>(&listener)); }

    NotifyMgr mgr;
    std::string told;
    Listener a{told, 'a'}, b{told, 'b'}, c{told, 'c'};
};

TEST_F(NotifyMgrTest, TellsEverybodyInOrderAsOftenAsSubscribed) {
    for (Listener* one : {&b, &a, &b}) subscribe(*one);
    mgr.push("die", 7);
    mgr.push("other");
    EXPECT_EQ(told, "b7a7b7");
}

TEST_F(NotifyMgrTest, CallsWhoIsSubscribedWhenTheTurnComes) {
    for (Listener* one : {&a, &b, &c}) subscribe(*one);
    // Unsubscribing and subscribing again moves a to the end of the running push. b then removes c
    // before its turn, so the calls are a, b, a.
    a.then = [this] {
        mgr.unregWithObj(&a);
        subscribe(a);
        a.then = nullptr;
    };
    b.then = [this] { mgr.unreg("die", &c); };
    mgr.push("die");
    EXPECT_EQ(told, "aba");

    told.clear();
    // Dropping the whole name does not cut the running push short: a, now behind b, is still told.
    // The next push finds nobody.
    b.then = [this] { mgr.unregWithName("die"); };
    mgr.push("die");
    EXPECT_EQ(told, "ba");
    mgr.push("die");
    EXPECT_EQ(told, "ba");
}

TEST_F(NotifyMgrTest, ForgetsWhoHasEndedAndSurvivesErrors) {
    auto shortLived = std::make_unique<Listener>(told, 'x');
    subscribe(*shortLived);
    subscribe(a);
    subscribe(b);
    shortLived.reset();
    a.then = [this] {
        a.then = nullptr;
        mgr.unregWithObj(&a);
        throw engine::Error("broken subscriber");
    };
    // The error leaves the push before b's turn. The second push then reaches b alone, which gives
    // "ab" in total.
    EXPECT_THROW(mgr.push("die"), engine::Error);
    mgr.push("die");
    EXPECT_EQ(told, "ab");
    EXPECT_THROW(mgr.unregWithObj(nullptr), engine::Error);
}

}  // namespace
}  // namespace game

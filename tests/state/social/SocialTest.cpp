/*
 * Plays out friendships and mail against a practice server and checks what the client's caches
 * make of them. Messages come about in three ways: the played role asks, a second client asks as
 * somebody else, or push() brings one the test has written itself. The checks then read
 * CacheFriend or CacheMail, with settle() between what another client does and the look at its
 * result. Several tests log in again, to hold the state built up message by message against the
 * one a login brings.
 */
#include "practice/social/Mail.h"
#include "src/state/bag/DTBag.h"
#include "src/state/social/CacheFriend.h"
#include "src/state/social/CacheMail.h"
#include "tests/practice/Client.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

namespace {

Value player(std::int64_t id) {
    return Value::table({{"target_player_id", id}});
}

Value agreement(std::int64_t id) {
    return player(id).set("action", 1);
}

}  // namespace

// The order of the members matters: qing needs the server of the base class, and qingId is what
// qing's login returns, so it has to be declared after her.
class FriendsTest : public Played {
protected:
    CacheFriend& friends = the<CacheFriend>();
    practice::Client qing{*server};
    const std::int64_t qingId = qing.enterAs("阿青");
};

TEST_F(FriendsTest, TwoPlayersMeetVisitAndPart) {
    Heard changes(CacheFriend::CHANGED);
    qing.ask(protocolno::ADD_FRIEND, player(playerId));
    settle();
    ASSERT_NE(friends.getApplyerById(qingId), nullptr);
    EXPECT_EQ(friends.getApplyerById(qingId)->name, "阿青");
    EXPECT_EQ(changes.times, 1);

    // Whoever asks back is a friend at once.
    ask(protocolno::ADD_FRIEND, player(qingId));
    EXPECT_EQ(tips->notices.back(), "添加好友成功");
    EXPECT_NE(friends.getFriendById(qingId), nullptr);
    EXPECT_TRUE(friends.getApplyList().empty());
    EXPECT_EQ(changes.times, 2);

    qing.ask(protocolno::VISIT_FRIEND, player(playerId));
    settle();
    EXPECT_EQ(changes.times, 3);
    EXPECT_EQ(friends.getVisitorList().size(), 1u);
    friends.clearVisitor();
    EXPECT_TRUE(friends.getVisitorList().empty());
    // Clearing empties only the list; the number of today's visitors still counts the one that was
    // cleared.
    EXPECT_EQ(friends.getTodayVisitorNum(), 1);

    // What the server remembers is the same, but for the visit that was never collected there.
    logIn("小梅");
    EXPECT_EQ(friends.getFriendList().size(), 1u);
    EXPECT_EQ(friends.getVisitorList().size(), 1u);
    cleanStateAtLogout();
    EXPECT_TRUE(friends.getFriendList().empty());
}

TEST_F(FriendsTest, ListsKeepTheirOrderOverALogin) {
    practice::Client lan(*server), yun(*server), he(*server);
    const std::vector ids = {qingId, lan.enterAs("小兰"), yun.enterAs("小云"), he.enterAs("小荷")};
    // They ask in another order than they have in ids, so a list sorted by login would not pass.
    for (practice::Client* const one : {&yun, &lan, &he, &qing}) {
        one->ask(protocolno::ADD_FRIEND, player(playerId));
    }
    // Places 2 and 1 are 小云 and 小兰, who become friends in that order. 小荷 and 阿青 remain as
    // applicants, in the order they asked.
    for (const int place : {2, 1}) ask(protocolno::ADD_FRIEND, player(ids[place]));
    // Joins the first and the last name, which is enough to tell the order of two. The list must
    // not be empty, as front() and back() need an entry.
    const auto namesIn = [](const CacheFriend::Contacts& list) {
        return list.front().name + list.back().name;
    };
    // The first round sees the lists as the messages built them, the second as the login at the
    // end of the first round brought them.
    for (const char* moment : {"before", "after"}) {
        settle();
        EXPECT_EQ(namesIn(friends.getFriendList()), "小云小兰") << moment;
        EXPECT_EQ(namesIn(friends.getApplyList()), "小荷阿青") << moment;
        logIn("小梅");
    }
    friends.sendOneKeyOperate(CacheFriend::AGREE);
    settle();
    logIn("小梅");
    // The two applicants go behind the two friends, so 小云 is still the first and 阿青 is now the
    // last of four.
    EXPECT_EQ(namesIn(friends.getFriendList()), "小云阿青");
}

TEST_F(FriendsTest, AnAcceptedRequestArrivesByItself) {
    ask(protocolno::ADD_FRIEND, player(qingId));
    EXPECT_TRUE(friends.getFriendList().empty());
    qing.ask(protocolno::ASKING_ACTION_FRIEND, agreement(playerId));
    settle();
    EXPECT_NE(friends.getFriendById(qingId), nullptr);
    EXPECT_EQ(tips->notices.back(), "阿青 已成为你的好友");
    // Who had asked as well no longer does.
    push(protocolno::PUSH_ASKING_FRIEND, Value::table({{"id", 8}}));
    push(protocolno::PUSH_ACTION_FRIEND, Value::table({{"id", 8}, {"action", 1}}));
    EXPECT_NE(friends.getFriendById(8), nullptr);
    EXPECT_EQ(friends.getApplyerById(8), nullptr);
    // Leaves 阿青 as the only friend, which the count of 1 below relies on.
    friends.deleteFriend(8);
    // Told twice, listed once.
    push(protocolno::PUSH_ACTION_FRIEND, Value::table({{"id", qingId}, {"action", 1}}));
    EXPECT_EQ(friends.getFriendList().size(), 1u);
    // Strangers do not count as visitors.
    push(protocolno::PUSH_VISIT_INFO, player(4));
    EXPECT_EQ(friends.getTodayVisitorNum(), 0);
    push(protocolno::PUSH_ASKING_FRIEND, Value::table({{"id", 5}}), msgno::FAILED);
    EXPECT_TRUE(friends.getApplyList().empty());
}

TEST_F(FriendsTest, AVisitAboutMidnightLeavesTheNextDaysToCome) {
    // The cast is not checked at run time: the clock provided for the test has to be a
    // ManualClock.
    auto& clock = static_cast<engine::ManualClock&>(the<engine::Clock>());
    const auto isVisited = [&] { return friends.getVisitorFriendById(qingId).has_value(); };
    qing.ask(protocolno::ADD_FRIEND, player(playerId));
    ask(protocolno::ADD_FRIEND, player(qingId));
    friends.sendVisitFriend(qingId);
    // The day passes between sending the visit and settling, so the visit belongs to yesterday and
    // must not use up today's.
    clock.advance(SecondsOfDay);
    settle();
    EXPECT_FALSE(isVisited());

    // The server's day may end at another time than this machine's.
    server->setTime(server->calendar().now() + SecondsOfDay);
    settle();
    friends.sendVisitFriend(qingId);
    settle();
    EXPECT_TRUE(isVisited());
    // Now only the server's calendar is set forward, and that alone has to end the visit's day for
    // the client.
    server->setTime(server->calendar().now() + SecondsOfDay);
    server->step(1);
    settle();
    EXPECT_FALSE(isVisited());
}

TEST_F(FriendsTest, ALongListComesInParts) {
    const auto contact = [](int id, const char* field, int value) {
        return Value::list({Value::table({{"id", id}, {field, value}})});
    };
    // Round 1 brings friend 1 and applicant 2, round 3 brings friend 3 and applicant 4. Each
    // message must add to the lists, not replace them. Both visitors count for today, but with
    // is_vistor 1 and 2 only one of them is listed.
    for (const int id : {1, 3}) {
        push(protocolno::CONTACT_LIST, Value::table({{"friend_list", contact(id, "asking", 0)}}));
        push(protocolno::CONTACT_LIST,
             Value::table({{"friend_list", contact(id + 1, "asking", 1)},
                           {"be_vistor_list", contact(id, "is_vistor", id == 1 ? 1 : 2)}}));
    }
    EXPECT_EQ(friends.getFriendList().size(), 2u);
    EXPECT_EQ(friends.getApplyList().size(), 2u);
    EXPECT_EQ(friends.getVisitorList().size(), 1u);
    EXPECT_EQ(friends.getTodayVisitorNum(), 2);
}

class MailTest : public Played {
protected:
    CacheMail& mail = the<CacheMail>();
    // Settles before it returns, so the letter is in the client's box by then.
    void post(int itemId, int count) {
        practice::sendMail(role(), 3, {{itemId, count}});
        settle();
    }
};

TEST_F(MailTest, BringsThingsThatStayUntilTheBagHasRoom) {
    ASSERT_EQ(mail.getInstance().size(), 1u);
    EXPECT_TRUE(mail.isGetMail());
    post(14010001, 5);
    // The box is ordered by id, so the letter just posted is the last one, behind the one that was
    // there from the start.
    const auto& [id, record] = *mail.getInstance().rbegin();
    ASSERT_EQ(record.item.size(), 1u);
    const Value request = Value::table({{"mail_id", id}});

    Value full = Value::table();
    // One piece of another item in each of the 45 grids leaves neither a free grid nor a stack
    // that the letter's item could join.
    for (int grid = 1; grid <= 45; ++grid) full.set(grid, Value::list({15090001, 1, 0, 0, 0}));
    const Value bag = truth("bag");
    setTruth("bag", full);
    EXPECT_EQ(ask(protocolno::MAIL_READ, request)["r"].whole(), msgno::BAG_FULL);
    setTruth("bag", bag);
    // Counted once the old bag is back. The refused reading must have left the things in the
    // letter, and of the two that follow only the first may add its 5.
    const int before = the<DTBag>().getItemCountByItemID(14010001);
    EXPECT_EQ(ask(protocolno::MAIL_READ, request)["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(ask(protocolno::MAIL_READ, request)["r"].whole(), msgno::REWARD_TAKEN);
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(14010001), before + 5);
    logIn("小梅");
    EXPECT_TRUE(mail.getInstance().rbegin()->second.item.empty());
}

TEST_F(MailTest, TheBagIsNotFullForALetterWhoseAnswerIsStillToCome) {
    post(14010001, 5);
    // Answers to MAIL_READ take 0.1 seconds and all others none, so the answer to the single
    // reading is still under way when reading all is dealt with.
    server->setCourier([](const Value& message) {
        const double seconds = message["m"].whole() == protocolno::MAIL_READ ? 0.1 : 0;
        return std::vector<practice::Server::Delivery>{{message, seconds}};
    });
    mail.sendRead(mail.getInstance().begin()->first);
    mail.sendReadAll();
    for (int step = 0; step < 10; ++step) settle();
    EXPECT_FALSE(mail.isGetMail());
    EXPECT_EQ(std::ranges::count(tips->notices, msgno::get_content(msgno::BAG_FULL)), 0);
}

TEST_F(MailTest, IsAnnouncedToWhoeverStillListens) {
    struct Menu : engine::Owner {
        int blinks = 0;
        void blink() { ++blinks; }
    } menu;
    {
        // Is gone at the end of this block while its listener is still registered; the post below
        // must not call it.
        Menu former;
        mail.addNoticeListener(engine::callback<&Menu::blink>(&former));
    }
    mail.addNoticeListener(engine::callback<&Menu::blink>(&menu));
    // Adding the same listener twice must still give one blink for each letter.
    mail.addNoticeListener(engine::callback<&Menu::blink>(&menu));
    post(14010001, 1);
    EXPECT_EQ(menu.blinks, 1);
    // The same mail again replaces the first and is news all the same.
    const std::size_t mails = mail.getInstance().size();
    push(protocolno::MAIL_SEND_TO_PLAYER,
         Value::table({{"mail_id", mail.getInstance().rbegin()->first},
                       {"mail", Value::table({{"title", "again"}})}}));
    EXPECT_EQ(menu.blinks, 2);
    EXPECT_EQ(mail.getInstance().size(), mails);
    EXPECT_EQ(mail.getInstance().rbegin()->second.title, "again");
    EXPECT_EQ(std::ranges::count(tips->notices, "again：东西在邮件里"), 0);
}

TEST_F(MailTest, OneThatComesWhileOthersAreDeletedStays) {
    const auto come = [this](int id) {
        push(protocolno::MAIL_SEND_TO_PLAYER,
             Value::table({{"mail_id", id}, {"mail", Value::table({{"title", "空信"}})}}));
    };
    come(8);
    mail.sendDeleteAll();
    // Comes after the deletion was sent, so the answer may remove 8 but not 9.
    come(9);
    EXPECT_FALSE(mail.getInstance().contains(8));
    EXPECT_TRUE(mail.getInstance().contains(9));

    // The box may be told anew before the answer names what was in it.
    mail.sendReadAll();
    push(protocolno::MAIL_SHOW, {}, msgno::MAIL_SHOW_SUCCESS);
    EXPECT_TRUE(mail.getInstance().empty());
}

}  // namespace game

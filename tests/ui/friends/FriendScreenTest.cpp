/*
 * Tests the friends screen against the practice server, comparing three views of the same data:
 * the widgets, the client's CacheFriend and the server's own "contacts" record. Most tests use the
 * ready-made hero, who starts with six friends and three applicants; the first uses a fresh player
 * and a second client that answers as the other side. Slow answers, injected pushes and a moved
 * clock produce the cases where these views could drift apart.
 */
#include "engine/play/Seen.h"
#include "practice/residents/Residents.h"
#include "src/ui/friends/UIFriend.h"
#include "tests/play/ScreenTest.h"
#include "tests/practice/Client.h"

namespace game {
namespace {

using namespace engine;

class FriendScreenTest : public ScreenTest {
protected:
    static CacheFriend& contacts() { return the<CacheFriend>(); }
    // Reads whether the button takes touches. UIFriend has to be open, since the part is looked up
    // in it and used without a check.
    static bool isOn(const char* button) {
        return partOf(the<UIMgr>().get<UIFriend>(), button)->isTouchEnabled();
    }
};

TEST_F(FriendScreenTest, TwoPlayersFindVisitAndLeaveEachOther) {
    logIn("小梅");
    practice::Client qing(*server);
    qing.enterAs("阿青");
    // One payload serves both requests below: the answer to the friend request, where action 1
    // accepts, and the visit, which needs the same target.
    const Value me = Value::table({{"target_player_id", playerId}, {"action", 1}});
    // An empty search is stopped before anything is sent. Changing the typed name must drop the
    // old result, and the slow round checks the reverse order: the answer for the first name
    // arrives when the field already holds another, and must not be shown.
    play(R"(
        open UIFriend
        expect text 0/100
        tap btn_search
        tap btn_searchMan
        expect text 请输入需要查找的角色名或者ID
        expect unsent FIND_FRINED_BY_COLUMN
        tap textField_search
        type 阿青
        tap btn_searchMan
        tap btn_add
        wait for text 已向玩家发送好友请求
        tap textField_search
        type 青
        expect no item_search
        tap textField_search
        type 阿青
        server slow
        tap btn_searchMan
        tap textField_search
        type 青
        wait 3
        expect no item_search
        server good
    )");
    EXPECT_EQ(qing.hear(protocolno::PUSH_ASKING_FRIEND)["p"]["name"].text(), "小梅");
    qing.ask(protocolno::ASKING_ACTION_FRIEND, me);
    qing.ask(protocolno::VISIT_FRIEND, me);
    play(R"(
        wait 0.2
        tap btn_friend
        expect text 1/100
        expect VisitorFlag
        tap btn_visit
        wait for text 获得
    )");
    EXPECT_EQ(qing.hear(protocolno::PUSH_VISIT_INFO)["p"]["target_player_id"].whole(), playerId);
    EXPECT_FALSE(isOn("btn_visit"));
    // The friend's menu is closed in turn by coming back from the chat and by a tap on either side
    // of it, at 30 300 and 800 200, and is opened again each time.
    play(R"(
        tap btn_visitor
        wait for item_visitor
        tap btn_reward
        wait until gone VisitorFlag
        expect no item_visitor
        tap btn_search
        expect no item_search
        tap btn_friend
        tap item_friend
        tap btn_chat
        wait for PanelNameBg
        tap BtnBack
        expect no btn_chat
        tap item_friend
        tap 30 300
        expect no btn_chat
        tap item_friend
        tap 800 200
        expect no btn_chat
        tap item_friend
        tap btn_delete
        expect text 您确定要删除好友阿青吗？
        tap BtnConfirm
        wait for text 0/100
    )");
    EXPECT_FALSE(isOn("btn_reward"));
    EXPECT_EQ(truth("contacts")["friends"].size(), 0u);

    // Nobody is told when the other one ends it.
    push(protocolno::PUSH_ACTION_FRIEND,
         Value::table({{"id", 1001}, {"name", "阿紫"}, {"action", 1}}));
    play("expect text 1/100\ntap btn_visit\nwait for text 你们已经不是好友了\nexpect text 0/100");
}

TEST_F(FriendScreenTest, AgreeingToAllLeavesWhoIsNotOnline) {
    logInAsHero(20);
    play(R"(
        open UIFriend
        tap btn_apply
        tap btn_oneKeyAgree
        wait for text 部分玩家不在线
        expect ApplyFlag
    )");
    // Of three applicants the one who is offline stays, and the other two join the six friends: 6
    // + 2 = 8.
    ASSERT_EQ(contacts().getApplyList().size(), 1u);
    EXPECT_EQ(contacts().getFriendList().size(), 8u);
    // Refusing one applicant must ask first, so nothing is sent until the confirm button is
    // tapped.
    the<UIMgr>().get<UIFriend>()->askBeforeRefusing(contacts().getApplyList().front());
    play(R"(
        expect unsent ASKING_ACTION_FRIEND
        tap BtnConfirm
        wait until gone ApplyFlag
    )");
    EXPECT_EQ(contacts().getFriendList().size(), 8u);
    EXPECT_FALSE(isOn("btn_oneKeyRefuse"));
}

TEST_F(FriendScreenTest, AsManyAreAcceptedAsThereIsRoomFor) {
    logInAsHero(20);
    Value kept = truth("contacts");
    // The size is tested on each round because an id that is already a friend adds nothing when
    // set. The loop stops at 99, leaving room for exactly one more.
    for (int id = 1; kept["friends"].size() < 99; ++id) kept.at("friends").set(id, 1);
    setTruth("contacts", kept);
    play("open UIFriend\ntap btn_apply\ntap btn_oneKeyAgree\nwait for text 好友人数已满");
    // Only one of the three applicants fits, so two remain. The ids added above count towards the
    // server's 100 but do not show in the client's list, which goes from six to seven.
    EXPECT_EQ(contacts().getApplyList().size(), 2u);
    EXPECT_EQ(contacts().getFriendList().size(), 7u);
    EXPECT_EQ(truth("contacts")["friends"].size(), 100u);
    // The pause lets the first notice about the full list go, because the same text is waited for
    // again after the quick-add button.
    play(R"(
        wait 3
        tap btn_search
        tap btn_quickAddFriends
        wait for text 好友人数已满
        expect no text 已向周围玩家发送好友请求
        tap textField_search
        type 沈青崖
        tap btn_searchMan
        tap btn_add
        wait for text 不能加自己为好友
        expect unsent ADD_FRIEND
    )");
}

TEST_F(FriendScreenTest, ApplicantsAreAnsweredOneByOneOrAllAtOnce) {
    logInAsHero(20);
    play(R"(
        open UIFriend
        tap btn_apply
        tap btn_agree 1
        wait 0.2
        # The second of a double tap, with the next applicant below it.
        finger down btn_agree 1
        finger up
        wait 0.2
        tap btn_oneKeyRefuse
        wait for labNoApplicants
        tap btn_friend
        expect text 7/100
        server answers VISIT_FRIEND -6002
        tap btn_visit 1
        wait for text 今日拜访次数已达上限
        expect no text 获得
    )");
    // The limit reported by the server switches the button off just as a successful visit does.
    EXPECT_FALSE(isOn("btn_visit"));
    // Six friends and one acceptance make seven; an eighth would mean that the second tap had
    // accepted the applicant who moved up.
    EXPECT_EQ(truth("contacts")["friends"].size(), 7u);
}

TEST_F(FriendScreenTest, WhatIsAskedCountsWhenTheScreenHasClosedOrOpenedAgainBeforeTheAnswer) {
    logInAsHero(20);
    // Visit, reward and acceptance are all asked while the server is slow, and the screen closes
    // before the answers. The reopened screen still shows six friends and must change to seven by
    // itself when the answer comes.
    play(R"(
        open UIFriend
        server slow
        tap btn_visit 1
        tap btn_visitor
        tap btn_reward
        tap btn_apply
        tap btn_agree 1
        tap btn_exit
        wait 0.4
        open UIFriend
        expect text 6/100
        wait for text 7/100
    )");
    EXPECT_FALSE(isOn("btn_visit"));
    EXPECT_EQ(contacts().getFriendList().size(), 7u);
    EXPECT_EQ(contacts().getApplyList().size(), 2u);
    EXPECT_TRUE(contacts().getVisitorList().empty());
    EXPECT_TRUE(contacts().getVisitorFriendById(contacts().getFriendList().front().id));
}

TEST_F(FriendScreenTest, ANewDayBringsNewVisitsAndWhatWasNotCollectedWaits) {
    logInAsHero(20);
    play("open UIFriend\ntap btn_visit 1\nwait for text 获得");
    EXPECT_FALSE(isOn("btn_visit"));
    // The clock jumps to just after midnight of another day, and leaving the list and coming back
    // shows the buttons anew. The visitors' reward from before is not lost: 2 is still there to
    // collect.
    play("server time 2030-01-05 00:00:05\nwait 1\ntap btn_visitor\ntap btn_friend");
    EXPECT_TRUE(isOn("btn_visit"));
    play(R"(
        tap btn_visit 1
        wait for text 获得1体力
        tap btn_visitor
        expect text 2
        tap btn_reward
        wait for text 获得2体力
        wait until gone item_visitor
    )");
}

TEST_F(FriendScreenTest, TheWholeMenuOfEveryFriendLiesOverTheList) {
    logInAsHero(40);
    play("open UIFriend");
    const auto heightOf = [](const char* name) {
        return engine::middleOf(*partOf(the<UIMgr>().get<UIFriend>(), name)).y;
    };
    // Half the list's height is the largest distance a button's middle may have from the list's
    // middle and still lie within the list. The lower rows are the hard case, as a menu placed at
    // the row could hang out below.
    const float reach =
        partOf(the<UIMgr>().get<UIFriend>(), "listView_friend")->contentSize().height / 2;
    for (const std::string row : {"1", "2", "3", "4"}) {
        play("tap img_icon " + row);
        for (const char* button : {"btn_chat", "btn_delete"}) {
            EXPECT_NEAR(heightOf(button), heightOf("listView_friend"), reach) << row << button;
        }
    }
}

}  // namespace
}  // namespace game

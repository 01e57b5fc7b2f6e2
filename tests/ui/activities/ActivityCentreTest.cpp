/*
 * Plays the activity centre, UIActive, and the screens around it as a player would: scripts tap,
 * wait and look for texts, while the tests answer for the other side. Two channels feed the
 * screen. The list of activities and the exchange of codes go over HTTP, where a request stays
 * open until a test answers it by a piece of its address; rewards and remaining times go as
 * ACTIVE_ messages to the practice server. So the screen has to be opened first, then the list
 * answered, and a little time must pass before anything is looked for.
 */
#include "engine/data/Json.h"
#include "engine/play/Seen.h"
#include "practice/service/Codes.h"
#include "src/base/config.h"
#include "src/ui/activities/TablePanels.h"
#include "src/ui/activities/UIActive.h"
#include "src/ui/activities/rows/ActiveItem.h"
#include "src/ui/activities/rows/NoticeRows.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/stack/LoginFlags.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/HeldHttp.h"

using namespace engine;

namespace game {
namespace {

class ActivityCentreTest : public ScreenTest {
protected:
    ActivityCentreTest() { the<Config>().backOfficeRoot = "https://office.example"; }

    // The list can only be answered once the open screen has asked for it, hence the order and the
    // assertion. A failed assertion leaves just this helper, and the test itself goes on.
    void openWith(const std::string& list = practice::activityList()) {
        play("open UIActive");
        ASSERT_TRUE(http->answer("getGameActivityList", {200, list}));
        passSeconds(0.1);
    }

    // Redeems the code on the server's side, past the form and its HTTP request, and then waits a
    // little over a second so that the client can hear of it.
    void exchange(const std::string& code) {
        practice::exchangeCode(*server, playerId, code);
        passSeconds(1.1);
    }
};

TEST_F(ActivityCentreTest, ListsByIndexAndSkipsWhatItCannotShow) {
    logIn("小梅");
    play("tap huodong");
    // The list comes out by index: the text "1" counts as the number 1, then comes 3, and the
    // entry without an index goes last. The unknown activity 99, the unknown type 9 and the bare 7
    // are dropped without harm to the rest.
    http->answer("getGameActivityList.do?serverId=0", {200, R"({"ok": "true", "result": [
        {"actType": 3, "title": "停服维护公告（一月二日晚）"}, {"index": 3, "actType": 1, "title": "告示"},
        {"index": 0, "actType": 2, "actId": 99}, {"index": 0, "actType": 9, "actId": 1}, 7,
        {"index": "1", "actType": 2, "actId": 11}]})"});
    const std::string meal = the<Tables>().TB_activity.find(11)->active_btn_titel;
    EXPECT_EQ(textsNamed("lab_title"), (Texts{meal, "告示", "停服维护公告（一月二日晚）"}));
    // The long title of the maintenance notice has to be fitted in, so no title may be as wide as
    // the part that holds it.
    for (const Node* part : allShown()) {
        if (part->name() == "lab_title")
            EXPECT_LT(part->contentSize().width, part->parent()->contentSize().width);
    }
    // The first entry is open from the start and is an activity with a button. A notice has
    // neither that button nor the picture title, so both must go when it is tapped.
    play("expect btn_getAward\nexpect img_actuve_title\nexpect no labWaiting");
    play("tap text 告示\nexpect no btn_getAward\nexpect no img_actuve_title");
}

TEST_F(ActivityCentreTest, ABackOfficeThatIsSlowGoneOrMadLeavesATextAndAWayOut) {
    logIn("小梅");
    // No answer at all, something that is not JSON, a result that is no list, and a list without
    // its "ok". The last one would be usable by its content, but must be refused all the same.
    for (const HttpAnswer& answer :
         std::vector<HttpAnswer>{{},
                                 {200, "<html>"},
                                 {200, R"({"ok": "true", "result": ""})"},
                                 {200, R"({"result": [{"actType": 3}]})"}}) {
        play("open UIActive\nexpect text 正在获取");
        http->answer("getGameActivityList", answer);
        // The waiting label stays and merely changes its words, so the player isn't left with an
        // empty screen, and btn_back still works.
        play("wait 0.1\nexpect labWaiting\nexpect no text 正在获取\nexpect no lab_title");
        play("expect unsent ACTIVE_GET_REMAIN_TIME\ntap btn_back\nwait until gone UIActive");
    }
    play("open UIActive\ntap btn_back\nwait 0.1");
    // The request outlives the screen that made it. Its late answer must neither touch the closed
    // screen nor set off the question for the remaining time.
    EXPECT_TRUE(http->answer("getGameActivityList", {200, practice::activityList()}));
    play("wait 0.1\nexpect unsent ACTIVE_GET_REMAIN_TIME");
}

TEST_F(ActivityCentreTest, ARewardIsClaimedOnceAndItsDotGoesWithTheLast) {
    logIn("小梅");
    openWith();
    const std::int64_t gold = the<DTRole>().gold;
    // The number of dots on view before the claim; it may fall by one only when the last reward of
    // the activity is taken.
    const std::size_t dots = textsNamed("img_tips").size();
    // The second reward isn't due, so its button sends nothing. A refusal with -6901 leaves the
    // first one open for another try. With the slow server two taps come before the answer, and
    // just one message may go out: an "expect sent" uses up one message, so the "expect unsent"
    // after it would find a second.
    play(R"(
        tap item_3 1
        wait for UIBagItem
        tap btnClose
        tap btn_award 2
        expect unsent ACTIVE_GET_REWARD
        server answers ACTIVE_GET_REWARD -6901
        tap btn_award 1
        expect sent ACTIVE_GET_REWARD {"instance_id": 0, "activity_id": 1}
        wait for text 还没有达到领取条件
        server answers ACTIVE_GET_REWARD 0
        server slow
        tap btn_award 1
        tap btn_award 1
        wait for text 领取成功
        expect text 已领取
        expect sent ACTIVE_GET_REWARD
        expect unsent ACTIVE_GET_REWARD
        wait 0.2
    )");
    const std::vector<RewardEntry>& earned = the<Tables>().TB_activityreward.find(1)->rewardItem[0];
    EXPECT_EQ(the<DTRole>().gold, gold + earned[0].count);
    EXPECT_EQ(textsNamed("img_tips").size(), dots - 1);

    // The server is still slow here, so the screen is left before the claim is answered. The count
    // of waiting rewards must reach 0 without it.
    play("tap text {TB_activity 11 active_btn_titel}\ntap btn_getAward\ntap btn_back\nwait 1.5");
    EXPECT_EQ(the<ActiveMgr>().getAllReceiveCount(), 0)
        << "the centre need not wait for the answer";
    openWith();
    play("tap text {TB_activity 11 active_btn_titel}\nexpect text 已领取");
}

TEST_F(ActivityCentreTest, EachNoticeShowsItsOwnWordsAndAwards) {
    logIn("小梅");
    openWith(R"({"ok": "true", "result": [
        {"index": 1, "actType": 1, "title": "告示", "content": "今晚停服"},
        {"index": 2, "actType": 1, "title": "喜报", "content": "开张大吉",
         "awardContent": [{"awardLimit": "人人有份"}]}]})");
    // The first notice is open at once. Changing to the other one must replace the words, not add
    // to them, which is why the old text is looked for again below.
    play("expect text 今晚停服\ntap text 喜报\nexpect text 开张大吉\nexpect text 人人有份");
    play("expect no text 今晚停服");
}

TEST_F(ActivityCentreTest, WhatWasClaimedIsNotOfferedAgainBeforeTheNewsOfIt) {
    logInAsHero(20);
    server->setManner(practice::Manner::all().at("slow"));
    openWith();
    // Going to another activity and back draws the rewards of activity 8 afresh. With the slow
    // server the claimed one must still read as taken then, or it could be claimed twice.
    play(R"(
        tap text {TB_activity 8 active_btn_titel}
        tap btn_award 1
        wait for text 领取成功
        tap text {TB_activity 2 active_btn_titel}
        tap text {TB_activity 8 active_btn_titel}
        expect text 已领取
    )");
}

TEST_F(ActivityCentreTest, TheTimeIsAskedForAFewTimesAndThenCountedDown) {
    logIn("小梅");
    play("server answers ACTIVE_GET_REMAIN_TIME -1");
    openWith();
    // Twelve seconds are enough for the tries to run out: four questions are found, and no fifth.
    // After that the screen settles for the text that nothing is open yet.
    play("wait 12\nexpect text 暂未开启");
    for (int time = 0; time < 4; ++time) play("expect sent ACTIVE_GET_REMAIN_TIME");
    play("expect unsent ACTIVE_GET_REMAIN_TIME\ntap btn_back\nwait 0.1");

    // Only a code below 0 means that there is nothing to show yet.
    play("server answers ACTIVE_GET_REMAIN_TIME 2");
    openWith();
    play("expect no text 暂未开启\nexpect text 至\nexpect no text 剩余\ntap btn_back\nwait 0.1");

    play("server answers ACTIVE_GET_REMAIN_TIME 0");
    const ActivityStatus logins = *the<ActiveMgr>().getStatus(ACTIVITY_TYPE::LOGIN);
    // Leaves 86400 + 3600 + 80 seconds, which is 1 day, 1 hour, 1 minute and 20 seconds. After
    // another 30.1 seconds less than 50 of the 80 are left, so the minutes fall to 0 while day and
    // hour stay.
    server->setTime(logins.end_time - SecondsOfDay - 3600 - 80);
    openWith();
    play("expect text (剩余:1天1时1分)\nwait 30.1\nexpect text (剩余:1天1时0分)");
    // The text for "not open yet" contains the one for "open", so finding the shorter one proves
    // nothing until the longer one is ruled out.
    play(
        "tap text {TB_activity 10 active_btn_titel}\nexpect text 开启\nexpect no text "
        "暂未开启\nexpect no text 剩余");

    // An empty reward list takes the buttons away from activity 1, although it is in the list and
    // could be shown before.
    push(protocolno::CONTACT_ACTIVE_REWARD_LIST, Value::table());
    play("tap text {TB_activity 1 active_btn_titel}\nexpect text 暂未开启\nexpect no btn_award");
}

TEST_F(ActivityCentreTest, AMonthCardOpensItsFirstDayAndTheFirstRechargesGift) {
    logInAsHero(20);
    openWith();
    // Without a recharge the button of activity 7 must not send a claim.
    play(
        "tap text {TB_activity 7 active_btn_titel}\ntap btn_getAward\nexpect unsent "
        "ACTIVE_GET_REWARD");
    exchange("YUEKA");
    // The card makes two things due: its own first day, 26, and the gift for the first recharge,
    // 25. Once that is taken, the way to the recharge is still open.
    play(R"(
        tap text {TB_activity 2 active_btn_titel}
        tap btn_award 1
        expect sent ACTIVE_GET_REWARD {"activity_id": 26}
        tap text {TB_activity 7 active_btn_titel}
        tap btn_getAward
        expect sent ACTIVE_GET_REWARD {"activity_id": 25}
        wait for text 已领取
        tap btn_recharge
        expect UIRecharge
    )");
}

TEST_F(ActivityCentreTest, AListOpensWhereSomethingWaits) {
    constexpr int DaysFetched = 7;
    logInAsHero(20);
    exchange("YUEKA");
    const std::vector<int>& days = the<Tables>().TB_activity.find(2)->activity_list;
    // Puts the card seven days back and marks the first seven entries as taken. The next one due
    // is days[7], the eighth.
    Value kept = role().kept("activities");
    kept.set("card", kept["card"].whole() - DaysFetched);
    for (int day = 0; day < DaysFetched; ++day) kept.at("taken").set(days[day], true);
    role().keep("activities", kept);
    passSeconds(1.1);
    openWith();
    // Button 1 is the first one on view. It belongs to the eighth day only if the list has moved
    // past the days already taken.
    play("tap text {TB_activity 2 active_btn_titel}\ntap btn_award 1");
    play("expect sent ACTIVE_GET_REWARD {\"activity_id\": " + std::to_string(days[DaysFetched]) +
         "}");
}

TEST_F(ActivityCentreTest, ACodeGoesOutEncodedAndStaysUntilItWasGood) {
    logIn("小梅");
    the<LoginFlags>().serverID = 10002;
    openWith();
    play("tap text 兑换码\ntap editCode\ntype a &b\npress enter");
    // The name goes out as percent-encoded UTF-8. In the code the blank becomes a plus and the
    // ampersand %26; a bare ampersand would end the code after "a ".
    const std::string query =
        "exchangeCode.do?serverId=10002&channelId=0&playerId=" + std::to_string(playerId) +
        "&name=%E5%B0%8F%E6%A2%85&code=a+%26b";
    // An unreadable answer gives a general text, and status 3 gives the server's own words; both
    // leave the code in the field for another try. Only status 7 empties it, so that the prompt
    // shows again.
    const std::vector<std::tuple<HttpAnswer, std::string, std::string>> cases = {
        {{200, "["}, "暂时无法兑换", "a &b"},
        {{200, R"({"status": "3", "content": "过期了"})"}, "过期了", "a &b"},
        {{200, R"({"status": "7", "content": "收好"})"}, "收好", "请输入兑换码"}};
    for (const auto& [answer, notice, code] : cases) {
        play("tap btn_exchange");
        EXPECT_TRUE(http->answer(query, answer));
        // The extra press right after the notice must not send anything: the count below allows
        // one request for each case.
        play("wait for text " + notice + "\nfinger down btn_exchange\nfinger up");
        EXPECT_EQ(textsNamed("lab_key"), Texts{code});
    }
    EXPECT_EQ(http->asked("exchangeCode.do"), std::ssize(cases)) << "a double tap sends one";
    const std::string longCode = "8F3K-29QX-71LM-PW4T-8F3K-29QX-71LM-PW4T-8F3K";
    // The code has 44 characters, more than the field can be expected to show at ease, and must
    // still go out whole.
    play("tap editCode\ntype " + longCode + "\npicture long-code.png\ntap btn_exchange");
    play("picture long-code-set.png");
    EXPECT_TRUE(http->answer("&code=" + longCode, {}));

    // A slow answer holds up no other code.
    play("tap btn_exchange\ntap btn_exchange\ntap editCode\ntype 9\ntap btn_exchange");
    // One from before, already answered, and one from the double tap just now.
    EXPECT_EQ(http->asked("&code=" + longCode), 2);
    EXPECT_TRUE(http->answer(longCode, {}));
    play("tap btn_exchange");
    EXPECT_EQ(http->asked("&code=9"), 1) << "it is still on its way";
    // A failed answer frees the code again, so the next tap may send the same 9 once more.
    EXPECT_TRUE(http->answer("&code=9", {}));

    // He has closed the form, but the code is spent.
    play("tap btn_exchange\ntap btn_back\nwait until gone UIActive");
    EXPECT_TRUE(http->answer("&code=9", {200, R"({"status": "7", "content": "归你了"})"}));
    play("wait for text 归你了");
    EXPECT_EQ(ExchangeCodeReply::of({200, R"({"status": "7", "content": ""})"}).content,
              "兑换成功");
}

TEST_F(ActivityCentreTest, ANoticesAwardsAreStackedFromTheBottom) {
    // Mixes good awards with ones that lack an id, a text or a known type, and gives one id as
    // text. The block must still be built from what is left.
    const auto block = make<ActiveAwardItemT>(*readJson(R"({"awardLimit": "限", "awardStr": [
        {"awardType": 1, "itemId": 1, "itemCount": 12500}, {"awardType": 2, "awardText": "甲"},
        {"awardType": 1, "itemId": 4, "itemCount": 10000}, {"awardType": 1, "itemId": 99999999},
        {"awardType": 1}, {"awardType": 1, "itemId": "14010010"}, {"awardType": 1},
        {"awardType": 2}, {"awardType": 3}]})"));
    EXPECT_EQ(block->contentSize().height, 300);
    // 12500 is shortened to 1.25 times ten thousand, while the 10000 of the other item stays
    // written out.
    EXPECT_EQ(partOf<Text>(block.get(), "lab_num1")->text(), "1.25万");
    EXPECT_EQ(partOf<Text>(block.get(), "lab_num2")->text(), "10000");
    EXPECT_FALSE(partOf(block.get(), "img_ico2")->isVisible());
    EXPECT_FALSE(partOf(block.get(), "img_ico3")->isVisible()) << "that item isn't known here yet";

    EXPECT_EQ(getColor("#FF8000"), (Color{255, 128, 0}));
    // What can't be read as a colour is white, even when it starts out well as "#12zz" does.
    for (const char* none : {"", "red", "#12zz"}) EXPECT_EQ(getColor(none), (Color{255, 255, 255}));
}

TEST_F(ActivityCentreTest, TheSparePartsWorkToo) {
    logIn("小梅");
    const std::vector<RewardEntry>& first = the<Tables>().TB_activityreward.find(1)->rewardItem[0];
    play("open RewardItem 1\nexpect text " + exactAmount(first[1].count));
    play("tap rewardBtn\nwait for text 已领取\ntap btnClose");
    exchange("YUEKA");
    play("open ActiveContentH\nexpect text {TB_activity 2 active_introduce}");
    play("tap btn_award 1\nwait for text 已领取");

    play("open ActiveItem 7");
    // The item is found by going up two levels from its background. If the nesting changes, the
    // cast gives null and the lines below fail on it.
    auto* const item =
        dynamic_cast<ActiveItem*>(findNodeByName<Widget>(scene, "openStateBg")->parent()->parent());
    EXPECT_EQ(textsNamed("countNum"), Texts{"1"});
    // A day and a minute count as 2 days: what has begun is rounded up.
    item->updateAllNews(SecondsOfDay + 60);
    EXPECT_EQ(textsNamed("remaindNum"), Texts{"2"});
    item->updateAllNews(ActiveItem::HASOPEN);
    EXPECT_EQ(textsNamed("remaindNum"), Texts{});
}

TEST_F(ActivityCentreTest, TheFirstRechargesScreenLeadsToTheRechargeAndThenGives) {
    logIn("小梅");
    play("open UIFirstRechange\nexpect text {TB_activityreward 25 rewardItem 2}");
    play("tap RechangeBtn\nexpect UIRecharge");
    the<UIMgr>().closeAll();
    exchange("CHONGZHI");
    // Now the same button claims instead of leading to the recharge. A screen opened anew must
    // know that the gift is gone and send nothing.
    play(R"(
        open UIFirstRechange
        tap RechangeBtn
        expect sent ACTIVE_GET_REWARD {"instance_id": 0, "activity_id": 25}
        wait for text 领取成功
        tap returnBtn
        open UIFirstRechange
        tap RechangeBtn
        expect unsent ACTIVE_GET_REWARD
        tap item3
        wait for UIBagItem
    )");
}

}  // namespace
}  // namespace game

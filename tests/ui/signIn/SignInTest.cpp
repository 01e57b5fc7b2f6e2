/*
 * Covers the monthly sign-in twice: first the rules of the sheet alone, then the screen with the
 * practice server behind it. The screen tests set the server's clock first, because the date
 * decides which days can be signed or made up. They then tap through signing, paying for missed
 * days and claiming boxes while answers come late, altered or not at all. An "expect sent"
 * followed by "expect unsent" for the same message says that it went out once and no more.
 */
#include "engine/data/Json.h"
#include "src/rules/signIn/SignSheet.h"
#include "src/state/service/Reminders.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/Packaged.h"

namespace game {
namespace {

class SignInTest : public ScreenTest {
protected:
    void openAt(const std::string& time) {
        // The clock is set before the screen opens, so the sheet it asks for is already that of
        // the wanted day.
        logIn("小梅");
        play("server time " + time + "\nopen UISign\nwait for day1");
    }
    engine::Widget& part(std::string_view name) const { return *partOf(scene, name); }
};

TEST(SignSheetTest, CountsRunsAndDaysAndRaisesThePrice) {
    struct Case {
        const char* days;
        int inARow, inAll, price;
    };
    // A 1 is a signed day and a 2 a day made up for. [1, 1, 2, 1, 1] has a run of 2, because the
    // made-up day breaks it, but 5 days in all. With one day made up the next costs 10, with four
    // 40, with seven 50. A 7 counts as not signed, and a run of 3 still counts when an empty day
    // follows it.
    for (const Case& one :
         {Case{"[]", 0, 0, 5}, Case{"[1, 1, 2, 1, 1]", 2, 5, 10},
          Case{"[0, 0, 1, 1, 1, 0, 7]", 3, 3, 5}, Case{"[1, 2, 2, 2, 2]", 1, 5, 40},
          Case{"[2, 2, 2, 2, 2, 2, 2]", 0, 7, 50}}) {
        const auto sheet = SignSheet::of(Value::table({{"sign", *engine::readJson(one.days)}}));
        EXPECT_EQ(sheet.getDayNumBySignType(1), one.inARow) << one.days;
        EXPECT_EQ(sheet.getDayNumBySignType(2), one.inAll) << one.days;
        EXPECT_EQ(sheet.getSupplySignCost(), one.price) << one.days;
    }
}

TEST(SignSheetTest, ADayIsMadeUpOnlyForABoxThatIsStillToBeEarned) {
    const auto tables = packagedTables();
    int most = 0;
    for (const SignRow& box : tables->TB_sign) most = std::max(most, box.day_num);
    SignSheet sheet;
    // Say the largest box needs 25 days: days 2 to 24 make 23. On the 25th, today's signature
    // gives 24, so day 1 is still needed, and likewise after signing. On the 26th today's
    // signature makes the 25th by itself, so nothing needs to be bought. Once that is given, no
    // box is left to earn.
    for (int day = 2; day < most; ++day) sheet.mark(day, SignSheet::Day::Signed);
    EXPECT_EQ(sheet.getSupplySignDayId(most, *tables), 1);
    sheet.mark(most, SignSheet::Day::Signed);
    EXPECT_EQ(sheet.getSupplySignDayId(most, *tables), 1);
    EXPECT_EQ(sheet.getSupplySignDayId(most + 1, *tables), std::nullopt) << "today will do";
    sheet.mark(most + 1, SignSheet::Day::Signed);
    EXPECT_EQ(sheet.getSupplySignDayId(most + 1, *tables), std::nullopt);
}

TEST_F(SignInTest, SignsMakesUpAndClaims) {
    openAt("2025-03-03 12:00:00");
    // The first attempt to make up a day fails for want of ingots, before any gold is set. The two
    // quick taps on signing happen while the server is slow and may send only one request.
    play(R"(
        expect text 2025-03-03
        expect text 本月已连续签到
        tap btn_supplySign
        expect text 本月已累积签到
        tap text 确定
        wait for text 元宝不足
        server sets gold 100
        tap btn_reward 1
        expect unsent SIGN_REWARD
        server slow
        tap btn_todaySign
        tap btn_todaySign
        wait for text 签到成功
        server good
        expect sent SIGN_SIGN_TODAY
        expect unsent SIGN_SIGN_TODAY
        tap btn_reward 1
        expect sent SIGN_REWARD {"reward_id": 5}
        wait for text {TB_propsItem 14110005 name}
        expect text 已领取
        tap btn_supplySign
        expect text 是否花费5元宝进行补签？
        picture sign-make-up.png
        tap text 确定
        wait for text 补签成功
        tap btn_supplySign
        expect text 是否花费10元宝进行补签？
        tap text 确定
        wait 0.2
        tap btn_reward 2
        expect sent SIGN_REWARD {"reward_id": 6}
    )");
    // Two days were made up for 5 and 10, which leaves 85 of 100. With today's signature all three
    // days of the month so far are filled, so neither button can be pressed any more.
    EXPECT_EQ(the<DTRole>().gold, 85);
    EXPECT_EQ(countOf("img_supply"), 2);
    EXPECT_EQ(part("lb_dayNum").shownText(), "3");
    EXPECT_FALSE(part("btn_supplySign").isTouchEnabled());
    EXPECT_FALSE(part("btn_todaySign").isTouchEnabled());
}

TEST_F(SignInTest, ABoxThatWasEarnedIsNotLostUnasked) {
    logIn("小梅");
    const Value days = *engine::readJson("[1, 1, 1, 1, 1]");
    // The month is kept as one number, year times 12 plus month. Five days are signed and the 6th
    // is missed, so signing on the 7th begins a new run and gives up the boxes earned by the old
    // one.
    setTruth("signIn", Value::table({{"month", 2025 * 12 + 3}, {"sign", days}}));
    // Signing is tapped before the sheet has arrived. Nothing may be sent, as the screen cannot
    // know yet whether a box is at stake.
    play(R"(
        server time 2025-03-07 12:00:00
        server slow
        open UISign
        tap btn_todaySign
        wait for day1
        server good
        expect unsent SIGN_SIGN_TODAY
    )");
    EXPECT_TRUE(part("btn_reward").isTouchEnabled());
    // The question comes even while the other tab is shown, and cancelling it sends nothing. The
    // first box is claimed before signing, the second is not. After signing, the tap on the second
    // sends nothing, so only one claim went out.
    play(R"(
        tap btn_accumulatedSign
        tap btn_todaySign
        wait for text 还有连签礼包没领
        picture sign-box.png
        tap BtnCancel
        wait 0.3
        expect unsent SIGN_SIGN_TODAY
        tap btn_reward 1
        wait for text {TB_propsItem 14110001 name}
        tap btn_todaySign
        tap text 确定
        wait for text 签到成功
        wait 0.3
        tap btn_reward 2
        expect sent SIGN_REWARD
        expect unsent SIGN_REWARD
    )");
}

TEST_F(SignInTest, NoDayIsMadeUpThatWasNotAskedForWhicheverTheServerChooses) {
    logIn("小梅");
    // From the sixth on the price stays.
    const Value days = *engine::readJson("[2, 2, 2, 2, 2]");
    setTruth("signIn", Value::table({{"month", 2025 * 12 + 3}, {"sign", days}}));
    // Changes the answer so that the server seems to have made up the 11th, whatever day it picked
    // itself. The screen has to follow the answer and not its own guess.
    server->setCourier([](Value message) -> std::vector<practice::Server::Delivery> {
        if (message["m"].whole() == protocolno::SIGN_SIGN_BEFORE) message.at("p").set("day", 11);
        return {{message}};
    });
    // The second question is opened while the first payment is still under way. Confirming it
    // after the answer must not pay at once but ask again, so only one request has gone out until
    // the last confirmation.
    play(R"(
        server time 2025-03-12 12:00:00
        server sets gold 1000
        open UISign
        wait for day1
        server slow
        tap btn_todaySign
        tap btn_supplySign
        wait for text 签到成功
        tap text 确定
        tap btn_supplySign
        wait for text 补签成功
        server good
        tap text 确定
        wait 0.2
        expect text 是否花费50元宝进行补签？
        expect sent SIGN_SIGN_BEFORE
        expect unsent SIGN_SIGN_BEFORE
        wait 0.5
        tap text 确定
        wait 0.2
    )");
    // Two days at 50 each.
    EXPECT_EQ(the<DTRole>().gold, 900);
}

TEST_F(SignInTest, NoDayIsMadeUpWhileNobodyKnowsWhatItCosts) {
    openAt("2025-03-12 12:00:00");
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        const auto number = message["m"].whole();
        // The answer to making up a day and the one to asking for the sheet both come 60 seconds
        // late. Without either, the price of the next day is unknown, so neither the open question
        // nor the button may lead to another payment.
        const bool isLost =
            number == protocolno::SIGN_SIGN_BEFORE || number == protocolno::SIGN_REQUEST_SIGN_DATA;
        return {{message, isLost ? 60.0 : 0.0}};
    });
    play(R"(
        server sets gold 100
        tap btn_supplySign
        tap text 确定
        expect sent SIGN_SIGN_BEFORE
        tap btn_supplySign
        patience 30
        wait for text 服务器没有回应
        tap text 确定
        tap btn_supplySign
        wait 0.5
        expect no BtnConfirm
        expect unsent SIGN_SIGN_BEFORE
    )");
}

TEST_F(SignInTest, ASheetWithoutADateIsOfTheDevicesDay) {
    logIn("小梅");
    play("server time 2025-03-05 20:00:00\nserver answers SIGN_REQUEST_SIGN_DATA 1");
    // The server refuses the sheet, so the date is not taken from it. Only its beginning is
    // awaited, which holds for the first nine days of the month.
    play("open UISign\nwait for text 2025-03-0");
}

TEST_F(SignInTest, MidnightTurnsThePageFromFebruaryToMarch) {
    openAt("2025-02-28 23:59:56");
    // The mark is cleared first, so that finding it set after midnight can only come from the new
    // day.
    the<Reminders>().clearRemindFlag();
    play("expect day28\nexpect no day29\ntap btn_todaySign\nwait for img_sign");
    play("wait for text 2025-03-01\nexpect day31\nexpect no img_sign");
    // On the first of a month there is no earlier day to make up.
    EXPECT_FALSE(part("btn_supplySign").isTouchEnabled());
    EXPECT_TRUE(the<Reminders>().remindFlag());
    play("tap btn_todaySign\nwait for img_sign");
    EXPECT_FALSE(the<Reminders>().remindFlag());
}

TEST_F(SignInTest, ARunGoesOnIntoALeapDay) {
    openAt("2024-02-28 23:59:57");
    // Signed on the 28th and again on the 29th, the run has two days and the first box can be
    // claimed.
    play(R"(
        tap btn_todaySign
        wait for text 2024-02-29
        expect no day30
        tap btn_todaySign
        wait 0.2
        tap btn_reward 1
        wait for text {TB_propsItem 14110001 name}
    )");
    // One day is highlighted, and it is the 29th.
    EXPECT_EQ(countOf("imgHightLight"), 1);
    EXPECT_NE(engine::findNodeByName<engine::Widget>(&part("day29"), "imgHightLight"), nullptr);
}

TEST_F(SignInTest, ASignatureOfAnotherDayThanTheOneShownFetchesTheSheetAnew) {
    openAt("2025-12-31 12:00:00");
    // The clock jumps while December is still on the screen. The tap must lead to the January page
    // with one signature, not to a mark on the old page.
    play("server time 2026-01-01 08:00:00\ntap btn_todaySign\nwait for text 2026-01-01");
    EXPECT_EQ(countOf("img_sign"), 1);
}

}  // namespace
}  // namespace game

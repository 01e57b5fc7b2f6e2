/*
 * Plays the card lottery through scripted taps against a practice server and compares what the
 * screen tells with what the server has on record. The fixture writes six cards with known prizes
 * into that record, so the amount in a message tells which card was turned. shuffle() opens the
 * board and brings it to the point where cards can be turned; a test that needs other turns or
 * free boards sets them before that call. The later tests delay, drop or reorder answers, to see
 * that the client neither pays nor shows turns on the strength of old news.
 */
#include "src/state/service/Reminders.h"
#include "tests/ui/Challenger.h"

namespace game {

namespace {

class LotteryTest : public Challenger {
protected:
    /// Card k holds k hundred coins.
    LotteryTest() {
        logInAsHero(20);
        Value cards = Value::list({});
        for (int card = 1; card <= 6; ++card) {
            const Value coins = Value::table({{"item_id", 2}, {"item_count", 100 * card}});
            cards.append(Value::table({{"status", 0}, {"item", coins}}));
        }
        setTruth("lottery", truth("lottery").set("cards", cards));
    }

    // Leaves the board with all cards face down. The 1.8 seconds let the shuffling run out; a card
    // tapped earlier might not be ready to turn.
    void shuffle() {
        play(R"(
            tap fanpai
            wait for text 请点击任意牌面洗牌
            tap panel_card
            wait 1.8
            expect no cardFront
        )");
    }
    // Reads the server's record and not the client's copy, so a sum that was merely displayed does
    // not count.
    std::int64_t held(const char* currency) const { return truth("basic")[currency].whole(); }
};

}  // namespace

TEST_F(LotteryTest, TurnsOneCardAtATimeWhileTurnsLast) {
    EXPECT_EQ(the<Reminders>().trunCardCount, 3);
    const auto coins = held("money");
    shuffle();
    const auto prizes = the<Tables>().TB_turn_card.inOrder();
    // The board names the first row, in table order, that has is_show set. The table must hold at
    // least one such row, because the result of the search is dereferenced at once.
    EXPECT_EQ(textOf("prizeName"),
              (*std::ranges::find_if(prizes, &TurnCardRow::is_show))->itemName);
    // The taps on card 1 while the answer for card 5 is under way must send nothing, and a turn
    // refused with code 2 must not use up a turn. cardBack 1 means the first card still face down:
    // once card 1 is open, the same words turn card 2, worth 200. The fourth turn is refused, as
    // three were there at the start.
    play(R"(
        server slow
        tap cardBack 5
        tap cardBack 1
        wait 1
        tap cardBack 1
        server good
        wait for text 恭喜您获得了 金币 * 500
        expect sent TURN_CARD_TURN_A_CARD {"position": 5}
        expect unsent TURN_CARD_TURN_A_CARD
        server answers TURN_CARD_TURN_A_CARD 2
        tap cardBack 1
        wait 0.2
        server answers TURN_CARD_TURN_A_CARD 0
        tap cardBack 1
        wait 0.4
        expect no text 你获得了100金币
        wait 0.6
        expect text 你获得了100金币
        # Between the cards.
        finger down panel_card
        finger up
        wait 0.5
        expect cardFront
        tap cardBack 1
        wait 1
        tap cardBack 1
        expect text 翻牌次数不足
        tap back_btn
        wait 0.1
    )");
    EXPECT_EQ(held("money"), coins + 500 + 100 + 200);
    EXPECT_FALSE(the<Reminders>().trunCardCount);

    // 301 seconds are enough for one free turn, which takes the reminder from none to 1.
    server->step(301);
    passSeconds(0.1);
    EXPECT_EQ(the<Reminders>().trunCardCount, 1);
    // The board comes back as it was left: card 5 lies open with its 500, while card 3 was never
    // turned and must not give its 300 away.
    play(
        "open UIOnlineTrunCard\nwait for cardBack\nexpect text 金币 * 500\nexpect no text 金币 * "
        "300\nexpect no panelText");
}

TEST_F(LotteryTest, AFreeTurnComesToTheOpenBoard) {
    setTruth("lottery", truth("lottery").set("turns", 0));
    shuffle();
    play("tap cardBack 5\nexpect text 翻牌次数不足");
    play("wait 301\npicture lottery-free-turn.png");
    // One turn came during the 301 seconds and the clock began anew, so a little less than five
    // minutes is left.
    EXPECT_EQ(textOf("count_down_time").substr(0, 5), "00:04");
    play("tap cardBack 5\nwait for text 恭喜您获得了 金币 * 500");
    EXPECT_EQ(textOf("trun_card_count"), "0");
}

TEST_F(LotteryTest, TheClockOfTheFreeTurnRunsOnlyWhileOneWillCome) {
    shuffle();
    EXPECT_EQ(textOf("trun_card_count"), "3");
    play("expect text 赠送已满\nexpect no count_down_time");
    play("tap cardBack 5\nwait 2\nexpect text 下次赠送\nexpect count_down_time");
    EXPECT_EQ(textOf("count_down_time").substr(0, 5), "00:04");
    // One turn was used, so 2 are left. Buying a single one makes 3 again, and with the full
    // number the clock has to vanish.
    play("server sets gold 10\ntap count_add_btn\ntap btnSure\nwait for text 购买成功\nwait 0.1");
    EXPECT_EQ(textOf("trun_card_count"), "3");
    play("expect text 赠送已满\nexpect no count_down_time");
}

TEST_F(LotteryTest, BoughtTurnsEmptyTheBoard) {
    const auto ingots = held("gold");
    shuffle();
    // The dialog begins at one turn and two taps on btnAdd make it three, at 10 ingots each: 30.
    play(R"(
        tap count_add_btn
        tap btnAdd
        tap btnAdd
        tap btnSure
        wait for text 购买成功！你消耗了 30元宝
    )");
    EXPECT_EQ(held("gold"), ingots - 30);
    // Three turns from the start and three bought ones cover the six cards exactly. cardBack 1
    // works each time because open cards no longer count.
    for (int card = 0; card < 6; ++card) play("tap cardBack 1\nwait 0.8");
    play("expect text 没有牌可翻了! 请点击刷新按钮");
}

TEST_F(LotteryTest, WhoeverHearsNothingOfATurnOrAPurchaseSeesWhatHeHas) {
    shuffle();
    for (const auto& [message, way, left] :
         {std::tuple("TURN_CARD_TURN_A_CARD", "tap cardBack 5", "2"),
          std::tuple("TURN_CARD_BUY_TURN_TIMES", "tap count_add_btn\ntap btnSure", "3")}) {
        // The server acts at once but holds its answer for 60 seconds, longer than the client
        // waits. The screen must then show the server's numbers: 3 - 1 = 2 after the turn, and 2 +
        // 1 = 3 after the purchase, which starts from the 2 of the first round.
        play(std::string("patience 25\nserver holds ") + message + " 60\n" + way);
        play("wait for text 服务器没有回应\nwait 0.5");
        EXPECT_EQ(textOf("trun_card_count"), left);
        play("wait until gone text 服务器没有回应");
    }
}

TEST_F(LotteryTest, NewCardsAreFreeThreeTimesAndDoNotSpoilARunningFlip) {
    const auto ingots = held("gold");
    shuffle();
    // Two refreshes are sent, then two quick taps send nothing and use up nothing. The next tap is
    // therefore the third free one, and the one after it asks for 10 ingots.
    play(R"(
        tap cardBack 2
        wait 0.1
        tap refresh_btn
        wait for text 恭喜您获得了 金币 * 200
        expect text 请点击任意牌面洗牌
        tap refresh_btn
        expect sent TURN_CARD_REFRESH_CARD
        expect sent TURN_CARD_REFRESH_CARD
        wait 0.1
        # Two more in a row.
        finger down 960 118
        finger up
        wait 0.1
        finger down 960 118
        finger up
        expect unsent TURN_CARD_REFRESH_CARD
        wait 0.3
        tap refresh_btn
        wait 0.4
        tap refresh_btn
        expect text 您将花费10元宝刷新卡牌
        tap text 确定
        wait for text 刷新成功！你消耗了 10元宝
    )");
    EXPECT_EQ(held("gold"), ingots - 10);
}

TEST_F(LotteryTest, OnASlowLineNobodyPaysForCardsThatHeHasNotSeen) {
    const auto ingots = held("gold");
    setTruth("lottery", truth("lottery").set("freeBoards", 0));
    shuffle();
    // The second question opens while the first paid refresh is still under way. It has to close
    // when the new cards arrive, or a tap on it would pay for replacing cards nobody has looked
    // at.
    play(R"(
        server slow
        tap refresh_btn
        tap text 确定
        wait 0.5
        tap refresh_btn
        expect text 您将花费10元宝刷新卡牌
        wait for text 刷新成功
        wait 0.1
        expect no text 您将花费10元宝刷新卡牌
    )");
    EXPECT_EQ(held("gold"), ingots - 10);
}

TEST_F(LotteryTest, NoTurnIsSpentOnCardsThatAreStillToCome) {
    shuffle();
    play(R"(
        server slow
        tap refresh_btn
        tap cardBack 5
        wait for text 请点击任意牌面洗牌
        expect unsent TURN_CARD_TURN_A_CARD
        server good
        tap panel_card
        wait 1.8
        tap cardBack 5
        wait for text 恭喜您获得了
    )");
}

TEST_F(LotteryTest, ABoardOfBeforeATurnDoesNotGiveTheTurnBack) {
    shuffle();
    // Holds back the board data for a second and delivers everything else at once. The board asked
    // for before the turn still says 3 and arrives after the turn's answer, so the label must stay
    // at 2.
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        return {{message, message["m"].whole() == protocolno::TURN_CARD_GET_DATA ? 1.0 : 0}};
    });
    play(R"(
        server pushes TURN_CARD_CAN_TURN {"left_turn_times": 4}
        wait 0.2
        expect sent TURN_CARD_GET_DATA
        tap cardBack 5
        wait 1.5
    )");
    EXPECT_EQ(textOf("trun_card_count"), "2");
}

TEST_F(LotteryTest, WhoeverHasNotHeardOfHisLastFreeCardsDoesNotPayUnasked) {
    const auto ingots = held("gold");
    setTruth("lottery", truth("lottery").set("freeBoards", 1));
    play("tap fanpai\nwait for text 请点击任意牌面洗牌");
    // Answers to a refresh are dropped, so the server has used up the last free board and the
    // client does not know it. The board data that would tell him takes another second. A tap
    // before then must not turn into a paid refresh; a tap after it asks first.
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        if (message["m"].whole() == protocolno::TURN_CARD_REFRESH_CARD) return {};
        return {{message, message["m"].whole() == protocolno::TURN_CARD_GET_DATA ? 1.0 : 0}};
    });
    play(R"(
        tap refresh_btn
        patience 20
        wait for text 服务器没有回应
        tap refresh_btn
        wait 1.1
        tap refresh_btn
        expect text 您将花费10元宝刷新卡牌
    )");
    EXPECT_EQ(held("gold"), ingots);
}

TEST_F(LotteryTest, CardsThatANewDayGivesAreNotCalledPaid) {
    const auto ingots = held("gold");
    play("server time 2030-01-04 23:59:50\nwait 0.1");
    setTruth("lottery", truth("lottery").set("freeBoards", 0));
    shuffle();
    // Midnight passes during the wait. The client still counts no free boards and asks for
    // payment, but the server gives the cards free, so the message must follow the server's answer
    // and not the question.
    play(R"(
        wait 10
        tap refresh_btn
        tap text 确定
        wait for text 请点击任意牌面洗牌
        expect no text 你消耗了
    )");
    EXPECT_EQ(held("gold"), ingots);
}

}  // namespace game

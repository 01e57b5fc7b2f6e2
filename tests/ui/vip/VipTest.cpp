/*
 * The tests check how VIP level and recharged amount appear on the recharge and VIP screens, and
 * how a level's gift is claimed. The level is set on the server and pushed to the client, then
 * scripts walk through the screens while the bars are read from whichever screen is on top. The
 * gift test ends on the server's side, with refused claims and a count of what was really given.
 */
#include "practice/bag/Belongings.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

using namespace engine;

class VipTest : public ScreenTest {
protected:
    // The level goes into the server's record as well as to the client, so that later claims are
    // judged by it too. The recharged amount is only pushed.
    void becomeVip(int level, int recharged) {
        setTruth("basic", truth("basic").set("vip", level));
        push(protocolno::PLAYER_UPDATE_BASIC,
             Value::table({{"vip", level}, {"recharge_gold", recharged}}));
    }
    /// 0 while it is hidden.
    static float shownPercent(const char* name) {
        const auto* bar = partOf<LoadingBar>(the<UIMgr>().getTopUI(), name);
        return bar->isVisible() ? bar->percent() : 0;
    }
};

TEST_F(VipTest, BothScreensShowTheWayToTheNextLevel) {
    struct Case {
        int level, recharged;
        std::string line, counter;
        float onRecharge, onVip;
    };
    logInAsHero(20);
    // In the third case 1500 of 2000 gives 75 on both bars. With 1 of 100 the recharge screen's
    // bar stands at 2 while the VIP screen's shows the plain 1.
    for (const Case& each : {Case{0, 0, "再充值100元宝你将会成为VIP1", "0/100", 0, 0},
                             Case{0, 1, "再充值99元宝", "1/100", 2, 1},
                             Case{3, 1500, "再充值500元宝你将会成为VIP4", "1500/2000", 75, 75},
                             Case{10, 200000, "最高的VIP10", "MAX", 100, 100}}) {
        becomeVip(each.level, each.recharged);
        const std::string texts = "\nexpect text " + each.line + "\nexpect text " + each.counter;
        play("tap chargeBtn\nwait for UIRecharge" + texts);
        EXPECT_FLOAT_EQ(shownPercent("pb_vip_ex"), each.onRecharge);
        play("tap btn_privilege\nwait until gone UIRecharge" + texts);
        EXPECT_FLOAT_EQ(shownPercent("grogressBar1"), each.onVip);
        // The VIP screen opens at the player's own level, and level 0 opens at the first page. So
        // there is no way back at 0 or 1, and no way on at 10.
        play(each.level <= 1 ? "expect no arrow" : "expect arrow");
        play(each.level == 10 ? "expect no arrow1" : "expect arrow1");
        play("tap btnReturn\nwait until gone UIVip");
    }
}

TEST_F(VipTest, EachLevelTellsWhatItGivesAndAnArrowLeadsToTheNext) {
    logInAsHero(20);
    play(R"(
        tap vip
        expect text 累计充值{TB_VIP 1 recharge_gold}元宝
        tap arrow1
        wait 0.5
        expect text 累计充值{TB_VIP 2 recharge_gold}元宝
        tap arrow
        wait 0.5
        expect no arrow
    )");
}

TEST_F(VipTest, ACardTakesNoPayment) {
    logInAsHero(20);
    play(R"(
        tap vip
        wait for UIVip
        tap chargeBtn
        wait until gone UIVip
        tap img_name_yueka
        wait for text 暂未开放充值
        expect sent RECHARGE_OPEN_RECHARGE_PAGE
    )");
    const auto* cards = partOf<ListView>(the<UIMgr>().getTopUI(), "lv_content");
    EXPECT_EQ(cards->item(3)->children().size(), 1u);
}

TEST_F(VipTest, AGiftIsGivenOnceAndOnlyForALevelReached) {
    logInAsHero(20);
    becomeVip(2, 500);
    // The refused claim must not report success. Two taps during the slow answer may send one
    // request only: the first check finds it, the second finds no other. Opening the screen anew
    // must show the gift as taken.
    play(R"(
        tap vip
        server answers PLAYER_GET_VIP_AWARDS 2
        tap rewardBtn
        wait 0.2
        expect sent PLAYER_GET_VIP_AWARDS [2]
        expect no text 领取成功
        server answers PLAYER_GET_VIP_AWARDS 0
        server slow
        tap rewardBtn
        tap rewardBtn
        wait for text 领取成功
        server good
        expect sent PLAYER_GET_VIP_AWARDS [2]
        expect unsent PLAYER_GET_VIP_AWARDS
        wait 4
        tap btnReturn
        tap vip
        wait for text 已领取
        drag 700 200 to 200 200 in 0.3
        wait 0.5
        expect text VIP3特权
        tap gift1
        wait for UIBagItem
    )");
    // Level 2 has been claimed, 3 is not reached yet and 11 lies above the highest level, so the
    // server must refuse them all.
    for (const int level : {2, 3, 11}) {
        EXPECT_FALSE(msgno::isSuccess(
            whole(ask(protocolno::PLAYER_GET_VIP_AWARDS, Value::list({level}))["r"])));
    }
    // The bag must hold exactly one gift's worth, which a second grant would exceed.
    EXPECT_EQ(practice::Belongings(role()).count(14110012),
              the<Tables>().TB_VIP.find(2)->gift_bag.at(14110012));
}

}  // namespace
}  // namespace game

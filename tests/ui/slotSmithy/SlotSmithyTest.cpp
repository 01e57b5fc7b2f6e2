/*
 * Works the smithy screen by script: pieces advance, slots are strengthened and refined, and the
 * tests watch requests, texts, sounds and the hero's data. Levels and stars belong to the slot,
 * while advancing replaces the worn piece itself. Much of it turns on time: an answer may change
 * the data well before the blow is seen to land, and the screen must neither tell the result early
 * nor pay twice meanwhile. To reach such moments the tests slow, hold, refuse or forge the
 * server's answers, and they do so before the tap concerned.
 */
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/guide/NewGuideMgr.h"
#include "tests/state/TestScene.h"
#include "tests/support/HeardSounds.h"
#include "tests/ui/smithy/AtTheSmithy.h"

using namespace engine;

namespace game {
namespace {

class SlotSmithyTest : public AtTheSmithy {
protected:
    static constexpr int Whetstone = 14020401;
    static constexpr int FinestDiamond = 14020424;
    static constexpr int RefiningStone = 14020461;

    /// Of the weapon's slot; all others have none. Some servers write a slot's number as text.
    void haveLevels(int strengthened, int stars) {
        const Value tracks = Value::table({{"up_lev", Value::table({{"1", strengthened}})},
                                           {"up_quality", Value::table({{"1", stars}})}});
        // The truth keeps the other basic fields and changes this one. The push then carries the
        // changed field alone, so that the client agrees with the server.
        setTruth("basic", truth("basic").set("equip_up_data", tracks));
        push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"equip_up_data", tracks}}));
    }
    // Read afresh from the role's data at each call, so it tells what the client has taken in, not
    // what the screen shows.
    static int weaponLevel() { return EquipUpData::of(the<DTRole>().equip_up_data).up_lev[1]; }
};

TEST_F(SlotSmithyTest, AWornPieceBecomesTheNextOfItsLine) {
    logInAsHero(20);
    wear({{1, {Knife1, 1}}, {2, {Cape10, 1}}});
    carry({{14020301, 30}, {14020342, 30}, {14020302, 30}, {14020343, 30}});
    // The view names the piece to come: 15090002 while Knife1 is worn, 15090003 once the step is
    // made. Slot 3 is empty, so a tap on it leaves the weapon chosen and the request still says
    // idx 1.
    play(R"(
        tap qianghua
        tap btnBody3
        expect text {TB_equipment 15090002 name}
        tap btn_advance
        expect sent EQUIP_UP_STEP {"idx": 1}
        wait 0.1
        # The oar is still on view: this tap does not pay for the step after the next.
        finger down btn_advance
        finger up
        wait 0.1
        expect unsent EQUIP_UP_STEP
        wait for text 装备进阶成功
        wait 0.1
        picture advance-blow.png
        expect text {TB_equipment 15090003 name}
        tap btnBody2
        tap btn_advance
        wait 1
        tap btn_advance
        wait for text 角色等级不够
    )");
    // The weapon was tapped twice but went one step. A second paid step would have carried it past
    // Knife10.
    EXPECT_EQ(the<DTRole>().getBodyItemID(1), Knife10);
}

TEST_F(SlotSmithyTest, WithNothingWornThereIsNothingToWorkOn) {
    logInAsHero(20);
    wear({});
    play("open UISmithy2\nexpect no Panel_Detail\nexpect no imgGridCheck\nexpect no chosen");
    // The screen is already open and must take up the new pieces by itself. No slot is tapped, and
    // the choice falls on 8 although 3 is the lower number.
    wear({{3, {15090301, 1}}, {8, {15090801, 1}}});
    play("tap btnRefine\ntap btn_refine\nexpect sent EQUIP_UP_QUALITY {\"idx\": 8}");
}

TEST_F(SlotSmithyTest, ALevelOnlyAddsTheAttackThatItsHerosBlowsUse) {
    const Tables& tables = the<Tables>();
    // Generic because it is called with two tables. It needs only an id and the list of added
    // attributes in each row.
    const auto expectUse = [&](const auto& levels) {
        for (const auto& level : levels) {
            // The first digit of a row's id is the profession: 116 gives '1' - '0' = 1.
            const int profession = std::to_string(level.id).front() - '0';
            const auto& hero = *tables.TB_createRole.find(profession);
            const bool isMagic =
                tables.TB_skilldata.find(hero.aiCommonSkillId)->hurt_type == SKILL_HURT_TYPE_MAGIC;
            // A hero whose common skill does magic damage gains nothing from physical attack, and
            // the other way round. That kind must not appear among the gains.
            const std::string wasted = isMagic ? "physicalAttack" : "magicAttack";
            for (const AttributeValue& gain : level.additive_attribute)
                EXPECT_NE(tables.TB_attribute.find(gain.attribute)->key, wasted) << level.id;
        }
    };
    expectUse(tables.TB_qianghua);
    expectUse(tables.TB_jinglian);
}

TEST_F(SlotSmithyTest, AutomaticStrengtheningHoldsTheScreenUntilTheLastLevel) {
    logInAsHero(130);
    // Two levels short of the last, so the automatic run makes more than one blow and then has to
    // end by itself: 128, 129, 130.
    haveLevels(128, 0);
    carry({{Whetstone + 3, 999}, {FinestDiamond, 99}});
    play("open UISmithy2\ntap btnStrengthen\ntap btn_autoStrengthen\nexpect text 取消");
    for (const char* name : {"btnRefine", "btnBody2", "btn_strengthen"}) {
        EXPECT_FALSE(isOn(name)) << name;
    }
    play("tap BtnBack\nexpect text 先点“取消”");
    play("patience 120\nwait for text （满级）\nwait 2\nexpect no lb_costMoney");
    EXPECT_EQ(weaponLevel(), 130);
    EXPECT_FALSE(isOn("btn_autoStrengthen"));
    // The other slot is still at level 0, so its button must come back although the weapon is
    // finished.
    play("tap btnBody2");
    EXPECT_TRUE(isOn("btn_strengthen"));
    play("tap BtnBack\nwait until gone UISmithy2");
}

TEST_F(SlotSmithyTest, AFailureCracksAndGoesOnWhileACancelOrARefusalStops) {
    logInAsHero(20);
    haveLevels(5, 0);
    // This code means a blow that failed, after which the automatic run goes on. Lack of money,
    // further down, ends it.
    server->refuse(protocolno::EQUIP_UP_LEV, msgno::EQUIP_UP_LEV_FAILED);
    play("open UISmithy2\ntap btnStrengthen");
    // Row 116 is the step from level 5 to 6 of the first slot. Dividing by a double keeps a
    // fraction that whole numbers would drop.
    EXPECT_EQ(textOf("percentNum"),
              numberText(the<Tables>().TB_qianghua.find(116)->success.parts / 10000.0));
    play(R"(
        tap btn_autoStrengthen
        wait for text 还差一点就成功了
        wait 0.1
        picture strengthen-crack.png
    )");
    EXPECT_NE(part("imgGridCheck").rotation(), 0) << "the piece shudders";
    // The second request comes without a tap, which shows that the run survived the failure. After
    // the cancel three seconds pass without another. With no money the button reads 自动强化 again and
    // the screen can be left.
    play(R"(
        expect sent EQUIP_UP_LEV {"idx": 1}
        wait 1
        expect sent EQUIP_UP_LEV
        tap text 取消
        wait 3
        expect unsent EQUIP_UP_LEV
        server answers EQUIP_UP_LEV 0
        server sets money 0
        tap btn_autoStrengthen
        wait for text 金币不足
        expect text 自动强化
        tap BtnBack
        wait until gone UISmithy2
    )");
}

TEST_F(SlotSmithyTest, ABlowThatTakesClangsOnceAndOneThatDoesNotNever) {
    const HeardSounds& heard = HeardSounds::listen();
    const std::string clang = "res/sound/hit_metal.ogg";
    logInAsHero(20);
    play("open UISmithy2\ntap btnStrengthen\ntap btn_strengthen\nwait for text 强化成功\nwait 2");
    EXPECT_EQ(heard.count(clang), 1);
    server->refuse(protocolno::EQUIP_UP_LEV, msgno::EQUIP_UP_LEV_FAILED);
    play("tap btn_strengthen\nwait for text 还差一点就成功了\nwait 2");
    // The count runs on from the first blow, so a 1 here means that the failed one added no clang.
    // The waits before both counts leave time for a late sound.
    EXPECT_EQ(heard.count(clang), 1);
}

TEST_F(SlotSmithyTest, AutomaticStrengtheningEndsWithThePiece) {
    logInAsHero(20);
    play("open UISmithy2\ntap btnStrengthen\ntap btn_autoStrengthen\nwait 0.5");
    // The weapon is missing from this list and so is taken off in the middle of the run. The run
    // must end and release the screen, or BtnBack would not close it.
    wear({{2, {Cape10, 1}}});
    play("wait 3\ntap btnBody2\nexpect text 自动强化\ntap BtnBack\nwait until gone UISmithy2");
}

TEST_F(SlotSmithyTest, AnAnswerThatComesLateIsKeptAndOneThatIsNonsenseIsNot) {
    logInAsHero(20);
    haveLevels(2, 0);
    // The server's own answer must not raise the level, so that a change can only come from the
    // answer made up below.
    server->refuse(protocolno::EQUIP_UP_LEV, msgno::FAILED);
    // The slot is captured by copy because the function handed to the server can be called after
    // this one has returned.
    const auto askAndLeave = [this](int slot) {
        // This answer comes before the server's own, which nobody waits for then.
        server->overhear([slot](const practice::Request& request) {
            if (request.message != protocolno::EQUIP_UP_LEV) return;
            request.reply(msgno::SUCCESS, Value::table({{"idx", slot}, {"next_lev", 3}}));
        });
        // The screen is closed before the answer arrives. The data may still change, but no
        // success may be announced over whatever is on view by then.
        play(R"(
            server slow
            open UISmithy2
            tap btnStrengthen
            tap btn_strengthen
            tap BtnBack
            wait 1.7
            expect no text 强化成功
        )");
    };
    const Value before = the<DTRole>().equip_up_data;
    // There is no slot 900, so the answer must leave the data exactly as it was. The same answer
    // for slot 1 is taken and lifts the level from 2 to 3.
    askAndLeave(900);
    EXPECT_TRUE(the<DTRole>().equip_up_data == before);
    askAndLeave(1);
    EXPECT_EQ(weaponLevel(), 3);
}

TEST_F(SlotSmithyTest, WhoComesBackSeesWhatHeHadAskedForBefore) {
    logInAsHero(20);
    wear({{1, {Knife1, 1}}});
    carry({{14020301, 30}, {14020342, 30}});
    // The screen is opened again while the answer is still under way. It must begin with the old
    // piece and change when the news comes, without being opened once more.
    play(R"(
        server slow
        open UISmithy2
        tap btn_advance
        tap BtnBack
        wait until gone UISmithy2
        open UISmithy2
        expect no text {TB_equipment 15090003 name}
        wait for text {TB_equipment 15090003 name}
    )");
}

TEST_F(SlotSmithyTest, NobodyPaysForTheNextStepBeforeHisPieceHasBeenTold) {
    logInAsHero(20);
    wear({{1, {Knife1, 1}}, {2, {15090201, 1}}});
    // Enough for both of the weapon's steps, so that a missing request cannot be put down to a
    // lack of material.
    carry({{14020301, 90}, {14020342, 90}, {14020302, 30}, {14020343, 30}});
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        // News of the worn pieces comes three seconds late and all else at once. Success is thus
        // announced while the client still knows the old piece. Each message is delivered once.
        return {{message, message["m"].whole() == protocolno::PLAYER_EQUIP_UPDATE ? 3.0 : 0.0}};
    });
    // Opening the screen anew must not forget that the piece is outstanding: the tap after it
    // sends nothing either. Only when 15090003 is named, the step after the new piece, does a tap
    // pay again.
    play(R"(
        open UISmithy2
        tap btn_advance
        expect sent EQUIP_UP_STEP
        wait for text 装备进阶成功
        tap btn_advance
        tap BtnBack
        wait until gone UISmithy2
        open UISmithy2
        tap btn_advance
        expect unsent EQUIP_UP_STEP
        wait for text {TB_equipment 15090003 name}
        tap btn_advance
        expect sent EQUIP_UP_STEP
    )");
}

TEST_F(SlotSmithyTest, RefiningAddsAStarUpToTheTenth) {
    logInAsHero(20);
    // Exactly the price of the first star, so the stock must read 0 afterwards.
    carry({{RefiningStone, the<Tables>().TB_jinglian.find(111)->cost_prop[0].count}});
    play("open UISmithy2\ntap btnRefine");
    // The frames stand for stars still lacking: 10 at no star, 9 after the first and 0 at the
    // tenth.
    EXPECT_EQ(countOf("starFrame"), 10);
    EXPECT_EQ(textOf("lb_needLv"),
              std::to_string(the<Tables>().TB_jinglian.find(111)->need_role_level));
    play("tap btn_refine\nwait 0.1");
    EXPECT_EQ(countOf("starFrame"), 10) << "the hammer is still falling";
    play("wait for text 精炼成功");
    EXPECT_EQ(countOf("starFrame"), 9);
    EXPECT_EQ(textOf("lb_exitNum"), "0");
    haveLevels(0, 10);
    play("tap btnBody1\nexpect no lb_costMoney\ntap btn_refine\nwait for text 已经达到最高等级");
    EXPECT_EQ(countOf("starFrame"), 0);
}

TEST_F(SlotSmithyTest, NobodyTellsWhatABlowBringsBeforeItHasLanded) {
    logInAsHero(20);
    // Must listen before the first blow, as it counts from here on.
    const Heard guideGoesOn(NewGuideMgr::ContinueGuide);
    const std::int64_t before = the<DTRole>().mFight;
    play("open UISmithy2\ntap btnStrengthen\ntap btn_strengthen");
    // The data rises as soon as the answer is in, before the blow has landed on the screen. The
    // checks that follow need this gap, so the test ends here if the power does not rise.
    ASSERT_TRUE(passUntil([&] { return the<DTRole>().mFight > before; }));
    const std::string gain = "text :" + std::to_string(the<DTRole>().mFight - before);
    play("wait 0.2\nexpect no " + gain);
    EXPECT_EQ(guideGoesOn.times, 0);
    play("wait for text 强化成功\nwait for " + gain + "\nwait 0.7");
    EXPECT_EQ(guideGoesOn.times, 1);

    // The former gain can be read until this blow is seen to fail, and no longer.
    server->refuse(protocolno::EQUIP_UP_LEV, msgno::EQUIP_UP_LEV_FAILED);
    play("tap btn_strengthen\nwait 0.2\nexpect " + gain);
    play("wait for text 还差一点就成功了\nwait 0.1\nexpect no " + gain);

    // Whoever is refused is led on at once.
    play("wait 2");
    // Read after a wait, so that the failed blow's own call is already counted and the next one
    // can be told apart from it.
    const int ledOn = guideGoesOn.times;
    server->refuse(protocolno::EQUIP_UP_LEV, msgno::FAILED);
    play("tap btn_strengthen\nwait 0.1");
    EXPECT_EQ(guideGoesOn.times, ledOn + 1);
}

TEST_F(SlotSmithyTest, QuickTapsPayOnlyForTheLevelOnView) {
    logInAsHero(60);
    // Neither track starts at zero, and the stones suffice for more than one step, so only the
    // screen can hold back the extra taps.
    haveLevels(2, 2);
    carry({{RefiningStone, 99}, {Whetstone, 99}});
    // Each request is held for 0.5 and the next tap comes at 0.6, when the answer is in but the
    // blow has not landed. Refining gets two taps, strengthening two and the automatic button two
    // more. One request of each kind may result: the first check finds it, the second finds no
    // other.
    play(R"(
        # So the blow falls after the moment in which nobody hears a second tap.
        server holds EQUIP_UP_QUALITY 0.5
        server holds EQUIP_UP_LEV 0.5
        open UISmithy2
        tap btnRefine
        tap btn_refine
        wait 0.6
        finger down btn_refine
        finger up
        wait for text 精炼成功
        tap btnStrengthen
        tap btn_strengthen
        wait 0.6
        finger down btn_strengthen
        finger up
        tap btn_autoStrengthen
        tap btn_autoStrengthen
        wait for text 强化成功
        wait 1
        expect sent EQUIP_UP_QUALITY
        expect unsent EQUIP_UP_QUALITY
        expect sent EQUIP_UP_LEV
        expect unsent EQUIP_UP_LEV
    )");
}

TEST_F(SlotSmithyTest, ARefusalIsNotCalledASuccess) {
    logInAsHero(20);
    // The first tuple is spelt out because the list takes its type from it. The second, in bare
    // braces, could not supply one.
    for (const auto& [way, message, done] :
         {std::tuple<std::string, int, std::string>{"tap btn_advance", protocolno::EQUIP_UP_STEP,
                                                    "装备进阶成功"},
          {"tap btnRefine\ntap btn_refine", protocolno::EQUIP_UP_QUALITY, "精炼成功"}}) {
        server->refuse(message, msgno::FAILED);
        // The request must be seen to go out. Otherwise the missing success text would prove
        // nothing.
        play("open UISmithy2\n" + way + "\nexpect sent " + protocolno::nameOf(message));
        play("wait 1\nexpect no text " + done + "\ntap BtnBack\nwait until gone UISmithy2");
    }
}

TEST_F(SlotSmithyTest, WhatIsWornOrStrengthenedTellsInTheNextFight) {
    logInAsHero(20);
    wear({{1, {Knife1, 1}}});
    haveLevels(0, 0);
    carry({{Knife20, 1}, {Whetstone, 9}, {RefiningStone, 9}});
    std::int64_t power = the<DTRole>().mFight;
    const auto expectStronger = [&] {
        EXPECT_GT(the<DTRole>().mFight, power);
        // Each gain becomes the new mark, so every change must add power by itself and cannot hide
        // behind an earlier one.
        power = the<DTRole>().mFight;
    };
    // A copy taken before anything is changed. The hero's attributes are read again only after the
    // next fight has been entered.
    const FinalAttributeMap before = hero().attribute;
    play("open UIBag\ntap cell 1\ntap text 穿戴\nwait 0.5\ntap btnReturn");
    expectStronger();
    play("open UISmithy2\ntap btnStrengthen\ntap btn_strengthen\nwait for text 强化成功");
    expectStronger();
    play("tap btnRefine\ntap btn_refine\nwait for text 精炼成功");
    expectStronger();
    EXPECT_EQ(textOf("labPower"), std::to_string(power));
    play("tap BtnBack");

    enterQuietly();
    const Attr attack = *the<AttributeMgr>().getKeyById(6);
    // At least 97 from the knife, 5 from the level and 15 from the star, 117 together. If one of
    // them did not reach the fight, the sum would fall short.
    EXPECT_GE(hero().attribute[attack] - before[attack], (115 - 18) + 5 + 15)
        << "the better knife, a level and a star";
    // Present hit points are set against the former maximum, so the hero must also enter with the
    // added points filled up.
    EXPECT_GE(hero().attribute[Attr::hp] - before[Attr::maxHp], 60)
        << "the server, too, counts the star's hit points";
}

}  // namespace
}  // namespace game

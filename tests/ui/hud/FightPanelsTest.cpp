/*
 * Checks what the fight screen shows: life bars, combo, kills and time limit, buffs, spoken lines,
 * and the windows that follow a fall, a defeat or a victory. Most tests enter a copy, change an
 * entity or push a server message, let time pass and read the parts by name. The two plain tests
 * at the top check only the arithmetic behind bars, times and prices. In the later ones several
 * events overlap, such as a fall during the question whether to leave, and the point is which
 * window remains and what is sent to the server.
 */
#include "engine/draw/ProgressPicture.h"
#include "engine/input/Keys.h"
#include "src/base/Colors.h"
#include "src/state/role/DTRole.h"
#include "src/ui/hud/UIBuffIcon.h"
#include "src/ui/hud/barrage/BarrageMgr.h"
#include "src/ui/hud/fight/UIBossHpBar.h"
#include "src/ui/hud/fight/UIClearanceDesc.h"
#include "src/ui/hud/fight/UICombo.h"
#include "src/ui/hud/fight/UIFightPremise.h"
#include "src/ui/hud/fight/UIHpMpBar.h"
#include "src/ui/hud/fight/UIResurgence.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Monster.h"
#include "tests/ui/InFight.h"

namespace game {
namespace {

using engine::ProgressPicture;

class FightPanelsTest : public InFight {
protected:
    static float percentOf(const char* bar) {
        return partOf<ProgressPicture>(&hud(), bar)->percent();
    }
    static std::string textOf(const char* name) { return partOf(&hud(), name)->shownText(); }

    static constexpr int Boss = 12002106;
    // The boss takes part only once it is added to the hero's stage. Each call takes a new entity
    // id, so one boss can follow another within a test.
    static std::shared_ptr<Monster> addBoss() {
        const auto boss = Monster::create(hero().stage(),
                                          {.id = getLocalEntityId(),
                                           .monsterId = Boss,
                                           .position = hero().position() + engine::Point{300, 0}});
        hero().stage().addEntity(boss);
        return boss;
    }
};

TEST(BossSegmentsTest, CutsLifeIntoBars) {
    struct Case {
        double maxHp;
        int bars;
        double hp;
        int number;
        float percent;
    };
    // 1000 in 5 bars makes 200 a bar: 950 is 150 into the fifth, thus 75 percent. Exactly 800
    // counts as the fourth bar full, not as the fifth empty. With 3 bars a width of 334 fits: 1000
    // - 2 * 334 = 332, which is 99.4 percent. No bars count as one, and 3 points in 10 bars make
    // bars of one point.
    for (const Case& c : {Case{1000, 5, 1000, 5, 100},
                          {1000, 5, 950, 5, 75},
                          {1000, 5, 800, 4, 100},
                          {1000, 5, 1, 1, 0.5},
                          {1000, 5, 0, 0, 100},
                          {1000, 3, 1000, 3, 99.4f},
                          {1000, 3, 667, 3, 99.7f},
                          {1000, 0, 500, 1, 50},
                          {3, 10, 2, 2, 100}}) {
        const BossSegments segments(c.maxHp, c.bars);
        EXPECT_EQ(segments.numberAt(c.hp), c.number) << c.hp << " in " << c.bars;
        // The expected percentages are cut to one decimal, hence the tolerance.
        EXPECT_NEAR(segments.percentAt(c.hp), c.percent, 0.05) << c.hp << " in " << c.bars;
    }
}

TEST(FightTextsTest, TimesAndPricesTurnAtTheirMarks) {
    // The limit is the time left to the next mark, at 600, 720 or 2400 seconds past the hour used
    // here. So 719 leaves 1, and 720 leaves 2400 - 720 = 1680. The limit_time of 5 has no part in
    // the result.
    for (const auto& [second, limit] :
         {std::pair{0, 600}, {599, 1}, {600, 120}, {719, 1}, {720, 1680}, {1799, 601}}) {
        EXPECT_EQ(UIFightPremise::timeLimitOf({.limit_time = 5, .guild_timestamp = 3600 + second}),
                  limit);
    }
    // A mark still belongs to the smaller unit: 86400 seconds are 24 hours, and only one second
    // more turns them into a day.
    for (const auto& [seconds, text] :
         {std::pair{60, "60 秒"}, {3600, "60 分钟"}, {86400, "24 小时"}, {86401, "1 天"}}) {
        EXPECT_EQ(UIBuffIcon::timeText(seconds), text);
    }
    EXPECT_EQ(UIResurgence::getNeedMoneyText(99999), "99999");
    // From some point above 99999 the price is given in units of ten thousand: 156000 / 10000 =
    // 15.6.
    EXPECT_EQ(UIResurgence::getNeedMoneyText(156000), "15.6万");
}

TEST_F(FightPanelsTest, TheBossBarTrailsTheBlowsAndGoesWithItsBoss) {
    enterQuietly();
    const MonsterRow& row = *the<Tables>().TB_monster.find(Boss);
    const auto boss = addBoss();
    // The life that one bar stands for, so that the blows below can be given in bars: 1.75 is the
    // second bar at 75 percent.
    const double bar = row.attributes["maxHp"] / row.HPslotNumber;
    play("expect no bossName");

    boss->updateInfoInstance.updateHp(bar * 1.75);
    // Both blows stay within the second bar. HPBar is at 25 at once, while tempHPBar still shows
    // the 75 from before and catches up within the next second.
    boss->updateInfoInstance.updateHp(bar * 1.25);
    play("wait 0.4\nexpect text " + row.mosterName + "\npicture hud-boss.png");
    EXPECT_EQ(textOf("hpNums"), "2");
    EXPECT_NEAR(percentOf("HPBar"), 25, 1);
    EXPECT_NEAR(percentOf("tempHPBar"), 75, 1);
    passSeconds(1);
    EXPECT_NEAR(percentOf("tempHPBar"), 25, 1);

    // This blow crosses into the last bar, so the trailing bar starts again from full and not from
    // its old place.
    boss->updateInfoInstance.updateHp(bar * 0.5);
    EXPECT_EQ(textOf("hpNums"), "1");
    EXPECT_EQ(percentOf("tempHPBar"), 100);
    boss->updateInfoInstance.updateHp(0);
    // A late report of a hurt boss that nobody knows must not bring the bar back.
    the<NotifyMgr>().push(fight::BossHurt, Value::table({{"bossEntityId", "monster999"}}));
    play("expect no bossName");

    const auto next = addBoss();
    next->updateInfoInstance.updateHp(bar * 0.5);
    // Life goes up here, from half a bar to 1.75 bars, so the bar has to follow healing as well as
    // blows.
    next->updateInfoInstance.updateHp(bar * 1.75);
    play("expect bossName\nexpect hpBar_fake");
    EXPECT_NEAR(percentOf("HPBar"), 75, 1) << "he was healed";
}

TEST_F(FightPanelsTest, TheBossBarFlashesForABlowAndNotForAHailOfThem) {
    enterQuietly();
    const auto boss = addBoss();
    // Deals blows of one point each and counts those after which the trailing bar was white at
    // least once before the next blow.
    const auto flashesFor = [&](int blows, double pause) {
        int flashes = 0;
        for (int blow = 0; blow < blows; ++blow) {
            boss->updateInfoInstance.updateHp(boss->attribute[Attr::hp] - 1);
            bool isWhite = false;
            // Looks after every single step, because a flash can be over before the pause is.
            for (double past = 0; past < pause; past += engine::Director::StepSeconds) {
                passSeconds(engine::Director::StepSeconds);
                const auto color = partOf<ProgressPicture>(&hud(), "tempHPBar")->color();
                isWhite |= color == colors::White;
            }
            flashes += isWhite;
        }
        return flashes;
    };
    EXPECT_EQ(flashesFor(3, 0.3), 3);
    // Blows only a tenth of a second apart share one flash; with 0.3 between them each gets its
    // own.
    EXPECT_EQ(flashesFor(20, 0.1), 1);
}

TEST_F(FightPanelsTest, TheHerosBarsFollowHim) {
    enterQuietly();
    const double all = hero().attribute[Attr::maxHp];
    hero().updateInfoInstance.updateHp(all * 0.1);
    // Too short for the bar to settle at 10 percent, so the second change meets it on its way and
    // it must still end at 60.
    passSeconds(0.1);
    hero().updateInfoInstance.updateHp(all * 0.6);
    hero().energyEventInstance->setEnergyValue(-1e6);
    passSeconds(2);
    EXPECT_NEAR(percentOf("hpBar"), 60, 0.1);
    EXPECT_NEAR(percentOf("mpBar"), 0, 0.1);
}

TEST_F(FightPanelsTest, AComboLastsThreeSecondsAndIsSpentOnlyWhenItSuffices) {
    enterQuietly();
    UIMainMgr& fight = the<UIMainMgr>();
    play("expect no comboNum\nexpect no hurtNum");
    for (int hit = 0; hit < 49; ++hit) fight.onPlayerHit();
    // Just under the three seconds, so the next hit makes it 50 instead of starting again from
    // one.
    passSeconds(2.9);
    fight.onPlayerHit();
    EXPECT_EQ(hud().combo->widget("comboNum")->color(), (engine::Color{255, 128, 128}));
    // One more than he has: nothing is spent, not even the 50 that are there.
    fight.useComboCount(51);
    EXPECT_EQ(fight.hitCombo(), 50);
    fight.useComboCount(20);
    // By the end of this script 2.8 seconds have passed since the last hit and the combo is still
    // there; at 3.5 it is gone. Spending 20 leaves 50 - 20 = 30.
    play("wait 0.4\nexpect text -20\npicture hud-combo.png\nwait 2.4");
    EXPECT_EQ(textOf("comboNum"), "30");
    play("wait 0.7\nexpect no comboNum");
    EXPECT_EQ(fight.hitCombo(), 0);
}

TEST_F(FightPanelsTest, BoughtTimeKeepsTheKills) {
    enterQuietly();
    const int needed =
        the<Tables>().TB_scene.find(the<SceneMgr>().getSceneId())->ectype_over.kill_count;
    // With two kills or fewer needed, the count of 2 below would already be complete and would not
    // show that it was kept.
    ASSERT_GT(needed, 2);
    the<UIMainMgr>().updateMonsterDieCount();
    the<UIMainMgr>().updateMonsterDieCount();
    // 754 seconds are 12:34. After 2.5 of them 751.5 are left, shown as 12:31. The clock's jump of
    // 60 and another half second leave 691, which is 11:31.
    hud().fightPremise->updateFightPremiseData(754);
    EXPECT_EQ(textOf("typeDesc"), "2/" + std::to_string(needed));
    passSeconds(2.5);
    EXPECT_EQ(textOf("typeTime"), "00:12:31");
    // The server counts on while the game stalls.
    clock->advance(60);
    passSeconds(0.5);
    EXPECT_EQ(textOf("typeTime"), "00:11:31");
    // Together with the two from before these are more kills than needed, and the display must
    // stop at the full number.
    for (int kill = 0; kill < needed; ++kill) the<UIMainMgr>().updateMonsterDieCount();
    EXPECT_EQ(textOf("typeDesc"), std::to_string(needed) + "/" + std::to_string(needed));

    play(R"(server pushes COMMON_ECTYPE_OVER_TYPE {"limit_time": 90, "content": "守住渡口"})");
    // Lets the message arrive before the description is made, so that its text is known by then.
    passSeconds(0.1);
    hud().addChild(engine::make<UIClearanceDesc>());
    play("expect text 守住渡口");
}

TEST_F(FightPanelsTest, ALimitThatIsToldBeforeTheMapIsThereCountsThereAndNowhereElse) {
    logInAsHero(20);
    // Holds back only the messages of one number and delivers the others at once. Each call sets a
    // new courier, so an earlier delay ends for messages sent from then on. The values are
    // captured by copy because the courier runs after this function has returned.
    const auto delay = [this](int number, double seconds) {
        server->setCourier([=](const Value& message) -> std::vector<practice::Server::Delivery> {
            return {{message, message["m"].whole() == number ? seconds : 0}};
        });
    };
    delay(protocolno::COMMON_FIRST_IN_SCENE, 10);
    enterBamboo();
    play("expect typeTime");
    // The limit arrives before the map does, and the ten seconds of waiting must already be taken
    // off it.
    EXPECT_LE(textOf("typeTime"), "00:14:50");

    // Now the limit itself is late, so the next visit must show no clock, not even the one left
    // over from the visit before.
    delay(protocolno::COMMON_ECTYPE_OVER_TYPE, 30);
    play("tap btnBack\ntap BtnConfirm\nwait for text {TB_npc 11000001 npcname}");
    enterBamboo();
    play("expect no typeTime");

    play("tap btnBack\ntap BtnConfirm\nwait for text {TB_npc 11000001 npcname}");
    delay(protocolno::COMMON_ECTYPE_OVER_TYPE, 0);
    // Told in town without delay, while the copy's own message is held back again afterwards; the
    // clock in the next copy can therefore come only from this push.
    push(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", 300}}));
    delay(protocolno::COMMON_ECTYPE_OVER_TYPE, 30);
    enterBamboo();
    play("expect typeTime\nexpect typeDesc");
}

TEST_F(FightPanelsTest, BuffsCloseRanksAndTellWhatTheyAre) {
    enterQuietly();
    Value buffs;
    std::vector<const BuffRow*> shown;
    for (const BuffRow& row : the<Tables>().TB_Buff) {
        // Takes the first seven buffs with an icon. The first lasts 4 seconds and the others 100,
        // so exactly one runs out during the test.
        if (row.icon.empty() || shown.size() == 7) continue;
        buffs.set(row.buff_id, Value::table({{"time", shown.empty() ? 4 : 100}, {"count", 1}}));
        shown.push_back(&row);
    }
    push(protocolno::BUFF_CHANGE_INFOR, Value::table({{playerId, buffs}}));
    const auto placeOfLast = [&] {
        return hud().buffIcon->widget("BuffLayer")->childByTag(shown.back()->buff_id)->position();
    };
    play("wait for buff");
    // A row holds six icons 35 apart, so the seventh begins the second row. When the first buff is
    // gone, it moves up to the sixth place, at 5 * 35 = 175.
    EXPECT_EQ(placeOfLast(), (engine::Point{0, -35}));
    play("finger down buff 2\nexpect text " + shown[1]->name + "\nexpect text 1 分钟");
    play("picture hud-buffs.png\nwait 4\nexpect no BuffName\nfinger up");
    EXPECT_EQ(placeOfLast(), (engine::Point{175, 0}));
}

TEST_F(FightPanelsTest, TheHeroSaysHisLinesOncePerWave) {
    enterQuietly();
    play(R"(
        wait for text {TB_barrage 180200011 barrageData 4}
        picture hud-barrage.png
    )");
    EXPECT_EQ(textOf("name"), the<DTRole>().name);
    play(R"(
        wait for text {TB_barrage 180200011 barrageData 8}
        wait 7
    )");
    // Loads the lines of the scene again and counts a wave once more. What has already been said
    // must not be repeated.
    the<BarrageMgr>().updataBarrageData(the<SceneMgr>().getSceneId());
    the<BarrageMgr>().AddCount(1);
    play("wait 0.2\nexpect no words");
}

TEST_F(FightPanelsTest, WhoFallsMayPayToGetUpOrIsTakenHome) {
    enterQuietly();
    // A cooldown of 60 seconds would still be running after he gets up, so its absence then shows
    // that rising clears it.
    hero().skillCDInstance.setCD("1101", true, 60);
    play("expect sweep1101");
    hero().updateInfoInstance.addHurt(1e7);
    // Pressed after the fall and held until he is up again, so he has to start running without a
    // new press.
    the<engine::Keys>().press('d');
    const float place = hero().x();
    play(R"(
        wait for resurgenceBtn
        expect text 起来再战？数完就回城
        expect text 不急，回城强化一轮再来也不迟
        wait for reciprocalNum
        expect backBtn
        picture revive.png
    )");
    // Money and price are both read before the tap: the window is gone afterwards, and what was
    // paid is known only as a difference.
    const std::int64_t purse = the<DTRole>().money;
    const std::string price = partOf(the<UIMgr>().getTopUI(), "needCoinNum")->shownText();
    play(R"(
        tap resurgenceBtn
        wait until gone UIResurgence
        wait 2.5
        expect no sweep1101
        picture revived.png
    )");
    EXPECT_EQ(price, UIResurgence::getNeedMoneyText(purse - the<DTRole>().money));
    EXPECT_FALSE(hero().isDead());
    EXPECT_GT(hero().x(), place) << "the key was held all the time";
    the<engine::Keys>().release('d');
    EXPECT_GT(percentOf("hpBar"), 99);

    // With an empty purse the tap is refused, and when the count is over he is taken to town.
    play("server sets money 0");
    hero().updateInfoInstance.addHurt(1e7);
    play(R"(
        tap resurgenceBtn
        expect text 金币不足
        patience 15
        wait for text {TB_npc 11000001 npcname}
    )");
}

TEST_F(FightPanelsTest, WhoIsRaisedMeanwhileIsAskedNoMore) {
    enterQuietly();
    hero().updateInfoInstance.addHurt(1e7);
    play("wait for resurgenceBtn");
    // Sent directly and not through the window's button, as if he had been raised in some other
    // way; the window has to notice and close.
    the<GnetMgr>().send(protocolno::COMMON_SCENE_REBIRTH);
    play("wait 0.5\nexpect no UIResurgence");
}

TEST_F(FightPanelsTest, ALostCopyEndsTheFightAndItsQuestion) {
    enterBamboo();
    play("tap btnBack\nexpect UIConfirm");
    // The defeat is announced twice and may still open only one window, with the open question
    // closed.
    for (int time = 0; time < 2; ++time) push(protocolno::COMMON_SCENE_FAIL_UI, {});
    play("wait 0.1\nexpect UIFail\nexpect no UIConfirm");
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
    EXPECT_FALSE(the<AiMgr>().getRunState());
}

TEST_F(FightPanelsTest, ANewcomerWhoLooksAwayFindsHisFirstFightWhereHeFell) {
    // Two logins with the change between them, so that the second player enters with the first
    // fights in force.
    logIn("旁人");
    play("with first-fights");
    logIn("小梅");
    const int place = the<SceneMgr>().getSceneId();
    ASSERT_TRUE(the<SceneMgr>().isNewPlayerScene());
    hero().updateInfoInstance.addHurt(1e7);
    // A newcomer is not counted out: after a whole minute no way to town is offered, and he gets
    // up in the same scene.
    play(R"(
        wait for resurgenceBtn
        wait 60
        expect no backBtn
        expect no text 回城
        picture newcomer.png
        tap resurgenceBtn
        wait until gone UIResurgence
        wait 2.5
    )");
    EXPECT_FALSE(hero().isDead());
    EXPECT_EQ(the<SceneMgr>().getSceneId(), place);
}

TEST_F(FightPanelsTest, WhoIsNotRaisedFindsAWayBack) {
    enterQuietly();
    hero().updateInfoInstance.addHurt(1e7);
    play("wait for resurgenceBtn");
    // Written straight into the server's data and not with the script's "server sets money", so
    // the refusal has to come from the server after the tap.
    server->world().player(playerId).at("basic").set("money", 0);
    play(R"(
        tap resurgenceBtn
        wait 25
        expect no text 服务器没有回应
        tap btnBack
        tap BtnConfirm
        wait for text {TB_npc 11000001 npcname}
    )");
}

TEST_F(FightPanelsTest, TheHerosFallAndHisVictoryEndTheQuestionWhetherToLeave) {
    enterQuietly();
    play("tap btnBack\nexpect UIConfirm");
    // He falls while the question is open. It must be gone when he is up again, and a second one
    // must give way to the result.
    hero().updateInfoInstance.addHurt(1e7);
    play(R"(
        tap resurgenceBtn
        wait until gone UIResurgence
        expect no UIConfirm
        tap btnBack
        expect UIConfirm
        server pushes COMMON_ECTYPE_RESULT {"money": 70}
        wait until gone UIConfirm
        wait for UILevelClearing
        expect no UIConfirm
    )");
}

TEST_F(FightPanelsTest, WhoLiesThereWhenHisMatesWinSeesTheResult) {
    enterQuietly();
    // Eight seconds into the countdown the others win. The window closes for the result, and its
    // count may not go on and send him to town.
    play(R"(
        open UIResurgence {"can_resurgence": true, "cost_money": 500}
        server pushes PLAYER_UPDATE_BASIC {"money": 777}
        wait for text 777
        wait 8
        server pushes COMMON_ECTYPE_RESULT {"money": 70}
        wait until gone UIResurgence
        wait for UILevelClearing
        wait 3
        expect unsent COMMON_SCENE_CHANGE
    )");
}

TEST_F(FightPanelsTest, AtAWorldBossOneIsToldThatRisingCostsAndMayLeaveInstead) {
    logInAsHero(60);
    play("server sets money 0");
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    // The countdown here ends in an attempt to rise, not in the way home. With no money nothing is
    // sent, and he can still leave by the button.
    play(R"(
        open UIResurgence {"can_resurgence": true, "cost_money": 500}
        wait for text 自动复活
        expect no text 数完就回城
        expect no text 回城强化
        wait for text 等待复活
        patience 17
        wait for text 金币不足，无法复活
        wait 2
        expect unsent COMMON_SCENE_REBIRTH
        tap backBtn
        wait for text {TB_npc 11000001 npcname}
    )");
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    // A price of zero can be paid even from the empty purse, so the same countdown now does send
    // the request.
    play(R"(
        open UIResurgence {"can_resurgence": true, "cost_money": 0}
        patience 17
        wait until gone UIResurgence
        expect sent COMMON_SCENE_REBIRTH
    )");
}

TEST_F(FightPanelsTest, WhoLiesThereWhenAWorldBossIsLostPaysNoMore) {
    logInAsHero(60);
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    // This one comes back.
    play(R"(
        open UIResurgence {"can_resurgence": true, "cost_money": 1}
        wait 2
        server pushes COMMON_ECTYPE_RESULT {"map_id": 18029034, "rewardsTable": []}
        wait 5
        expect UIResurgence
        tap backBtn
        wait for text {TB_npc 11000001 npcname}
    )");
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    // Three messages that can end the fight; each has to close the window and stop its countdown.
    for (const std::string end :
         {"COMMON_SCENE_FAIL_UI {}", "MAZE_PASS {}",
          R"(COMMON_ECTYPE_RESULT {"map_id": 18029031, "world_boss_time_over": true})"}) {
        // 5 + 12 = 17 seconds is as long as the test above allows for the whole count, so a
        // countdown that ran on unseen would have sent its request by then.
        play(R"(
            open UIResurgence {"can_resurgence": true, "cost_money": 1}
            wait 5
            expect UIResurgence
            server pushes )" +
             end + R"(
            wait until gone UIResurgence
            wait 12
            expect unsent COMMON_SCENE_REBIRTH
        )");
    }
}

}  // namespace
}  // namespace game

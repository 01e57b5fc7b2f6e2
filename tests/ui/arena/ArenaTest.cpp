/*
 * Follows the arena from the list of rivals through loading, salute and duel to the result, and
 * then its shop and ladder. PVPMgr holds the rival, DTPVP the standing and the goods, and AiMgr
 * the minds: a fighter without a mind stands still, so the tests take a mind as the sign that the
 * duel is on. Many tests let messages come late, twice, out of order or not at all, through
 * pushes, a slow server or a courier that decides on each delivery. What the screens show is
 * compared with the practice server's own record, read by truth().
 */
#include "practice/arena/Ladder.h"
#include "practice/fight/Tries.h"
#include "src/base/TimeHelpers.h"
#include "src/state/challenges/DTPVP.h"
#include "src/world/arena/PVPMgr.h"
#include "src/world/entity/FightEvents.h"
#include "tests/ui/Challenger.h"

namespace game {

namespace {

class ArenaScreensTest : public Challenger {
protected:
    // Logs in only when no server runs yet. A test may therefore log in or change the clock
    // beforehand, and may come here several times.
    void visit() {
        if (!server) logInAsHero(40);
        play("tap jingjichang\nwait for UIPVP");
    }

    // Goes through visit() itself and ends when the rival is there, which is still before the
    // duel: the salute comes first.
    void challenge() {
        visit();
        play("tap rival 5\ntap btnStart");
        awaitFight();
        ASSERT_TRUE(passUntil([] { return the<PVPMgr>().getRival() != nullptr; }));
    }

    // Reads through the pointer unchecked, so a rival must exist. Wait for one with getRival()
    // after destroy() or a new naming.
    static Player& rival() { return *the<PVPMgr>().getRival(); }
    static bool hasMind(const Player& fighter) {
        return the<AiMgr>().find(fighter.entityId) != nullptr;
    }
    static double timeScale() { return the<engine::Director>().timeScale(); }
};

using ArenaScreensLongTest = ArenaScreensTest;

}  // namespace

TEST_F(ArenaScreensLongTest, TwoHeroesFightItOutAndTheArenaOpensAgainInTown) {
    // Among his equals.
    logInAsHero(40);
    // The result is dropped; the call is made for the hero's standing, before the ladder is read.
    practice::standingOf(role());
    // This is a copy, so the exchanged places count only once the ladder has been written back to
    // the world.
    practice::Ranking ladder = practice::ladderOf(*server);
    std::swap(ladder.back(), ladder[70]);
    server->world().common("ladder") =
        Value::list(std::vector<Value>(ladder.begin(), ladder.end()));
    challenge();
    play("wait 1.1\npicture duel-salute.png");
    const auto points = the<DTPVP>().player_info.point;
    // Nobody has a mind during the salute; both get theirs afterwards.
    EXPECT_FALSE(hasMind(hero()));
    ASSERT_TRUE(passUntil([] { return hasMind(hero()) && hasMind(rival()); }));
    EXPECT_TRUE(isEnemyEntity(hero(), rival()) && isEnemyEntity(rival(), hero()));
    const double own = hero().attribute[Attr::hp];
    const double his = rival().attribute[Attr::hp];
    // A whole duel takes long, so the patience is raised before the wait for its end.
    play("wait 4\npicture duel.png\npatience 200\nwait for confirm_btn\nwait 3");
    EXPECT_LT(hero().attribute[Attr::hp], own);
    // By now the rival may have been cleared away, and then there is no health left to read.
    EXPECT_TRUE(the<PVPMgr>().getRival() == nullptr || rival().attribute[Attr::hp] < his);
    play(
        "picture duel-result.png\ntap confirm_btn\nwait for UIPVP\nexpect recordName\nwait "
        "3\npicture duel-after.png");
    EXPECT_GT(the<DTPVP>().player_info.point, points);
    // One of the day's ten tries is used up.
    EXPECT_EQ(textOf("labSurplus"), "9");
}

TEST_F(ArenaScreensTest, ADeathSlowsTimeAndLeavingSetsItRight) {
    challenge();
    ASSERT_TRUE(passUntil([] { return hasMind(rival()); }));
    // Somebody else's death must leave the time alone.
    the<NotifyMgr>().push(fight::Died, Value::table({{"entityId", "monster1"}}));
    passSeconds(0.1);
    EXPECT_EQ(timeScale(), 1);
    the<NotifyMgr>().push(fight::Died, Value::table({{"entityId", rival().entityId}}));
    passSeconds(0.1);
    // The rival's death slows everything to a tenth, and 0.7 seconds later the pace is 0.3. The
    // hero then leaves in the middle of this, and the town must not inherit it: the time scale
    // belongs to the Director, not to the scene.
    EXPECT_EQ(timeScale(), 0.1);
    play("picture duel-flash.png");
    passSeconds(0.7);
    EXPECT_EQ(timeScale(), 0.3);
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
    awaitTown();
    EXPECT_EQ(timeScale(), 1);
}

TEST_F(ArenaScreensTest, AResultDuringTheSaluteKeepsTheFightFromStarting) {
    challenge();
    passSeconds(0.1);
    EXPECT_FALSE(hasMind(rival())) << "he salutes, too";
    // A result without "win" counts as lost, and 0 points are shown as a 0 instead of nothing.
    push(protocolno::COMMON_SCENE_ARENA_RESULT, Value::table({{"arena_point", 0}}));
    // Long enough for the salute to run out. Its end must not hand out minds when the result is
    // already there.
    passSeconds(3);
    EXPECT_FALSE(hasMind(hero()) || hasMind(rival()));
    const auto* scene = the<SceneMgr>().getScene();
    EXPECT_EQ(partOf<engine::Picture>(scene, "victory_or_fail_icon")->picture(),
              "res/ui/UIPVPFight/label_fail.png");
    EXPECT_EQ(partOf(scene, "get_skill_point_label")->shownText(), "0");

    // What is told a second time changes nothing.
    push(protocolno::COMMON_SCENE_ARENA_RIVAL, Value::table({{"rival", Value::list({77})}}));
    // Counted after the repeated naming, so that only the second result could add a part.
    const std::size_t parts = scene->children().size();
    push(protocolno::COMMON_SCENE_ARENA_RESULT, Value::table({{"win", true}}));
    EXPECT_EQ(partOf<engine::Picture>(scene, "victory_or_fail_icon")->picture(),
              "res/ui/UIPVPFight/label_fail.png");
    EXPECT_EQ(scene->children().size(), parts);
}

TEST_F(ArenaScreensTest, ADuelWithoutAResultEndsAsALostLineUntilItComes) {
    challenge();
    // Keeps the two from deciding the duel by themselves for as long as this variable lives. They
    // have minds, but those rest.
    const Minds::Hold quiet = the<AiMgr>().hold();
    // The server's own duel lasts longer than this one.
    const Value duel = Value::table({{"rival", Value::list({rival().id})}, {"limit_time", 5}});
    // The rival has to be cleared first, since a second naming during a duel changes nothing.
    the<PVPMgr>().destroy();
    push(protocolno::COMMON_SCENE_ARENA_RIVAL, duel);
    passSeconds(30);
    EXPECT_FALSE(the<UIMgr>().isExistConfirm());
    // A failed message is no result. The notice of a lost line is still due, and comes somewhere
    // between 30 and 40 seconds.
    push(protocolno::COMMON_SCENE_ARENA_RESULT, {}, msgno::FAILED);
    passSeconds(10);
    EXPECT_TRUE(the<UIMgr>().isExistConfirm());
    EXPECT_TRUE(hasMind(hero()) && hasMind(rival()));

    // Even an empty table ends the duel if the message is a good one: the notice goes, the minds
    // go, and the notice doesn't come back later.
    push(protocolno::COMMON_SCENE_ARENA_RESULT, Value::table());
    EXPECT_FALSE(the<UIMgr>().isExistConfirm());
    EXPECT_FALSE(hasMind(hero()) || hasMind(rival()));
    passSeconds(40);
    EXPECT_FALSE(the<UIMgr>().isExistConfirm());
}

TEST_F(ArenaScreensTest, ARivalWhoLoadsLateStillFights) {
    challenge();
    // The fight begins anew against somebody who is not there yet.
    constexpr std::int64_t Latecomer = 77;
    the<PVPMgr>().destroy();
    // A failed naming must not count as the first one, or the good one after it would be ignored.
    push(protocolno::COMMON_SCENE_ARENA_RIVAL, Value::table({{"rival", Value::list({404})}}),
         msgno::FAILED);
    push(protocolno::COMMON_SCENE_ARENA_RIVAL,
         Value::table({{"rival", Value::list({Latecomer})}, {"limit_time", 60}}));
    // The hero doesn't wait for the latecomer.
    ASSERT_TRUE(passUntil([] { return hasMind(hero()); }));
    // A death while there is no rival to compare it with must pass without harm.
    the<NotifyMgr>().push(fight::Died, Value::table({{"entityId", "monster1"}}));
    // The former salute is over, too.
    passSeconds(5);
    // He is recognised by his id, 77, the one that was named before.
    the<SceneMgr>().getMap()->players().add({.id = Latecomer,
                                             .professionId = 1,
                                             .level = 40,
                                             .armatureId = "101000",
                                             .position = {900, 130}});
    ASSERT_TRUE(passUntil([] { return the<PVPMgr>().getRival() != nullptr && hasMind(rival()); }));
    // He has missed the start, but must not enter the duel short of energy.
    EXPECT_GT(rival().energyEventInstance->getCurrentEnergy(),
              rival().energyEventInstance->maxEnergy() / 2);
}

TEST_F(ArenaScreensTest, ARivalWhoIsNamedWhileTheArenaLoadsFightsToo) {
    visit();
    // Holds back everything but the naming by 0.3 seconds, so that the naming overtakes the
    // messages sent before it. Set after visit(), so the list of rivals came in its usual way.
    server->setCourier([](const Value& message) {
        const bool isNaming = message["m"].whole() == protocolno::COMMON_SCENE_ARENA_RIVAL;
        return std::vector<practice::Server::Delivery>{{message, isNaming ? 0 : 0.3}};
    });
    challenge();
    EXPECT_TRUE(passUntil([] { return hasMind(hero()) && hasMind(rival()); }));
}

TEST_F(ArenaScreensTest, ADuelThatIsDecidedWhileTheArenaLoadsIsOverThere) {
    visit();
    play("tap rival 5\ntap btnStart\nwait for UILoading");
    // The result comes before the arena exists. It has to be kept until the screen is there, and
    // then shown instead of a duel.
    push(protocolno::COMMON_SCENE_ARENA_RESULT, Value::table({{"win", true}}));
    awaitFight();
    passSeconds(3);
    play("expect victory_or_fail_icon");
    EXPECT_FALSE(hasMind(hero()));
}

TEST_F(ArenaScreensTest, OpensOnceHoweverOftenTheServerAsks) {
    visit();
    // The screen is open already when the server asks for it. If a second one were laid on top, a
    // single return would not clear them both.
    play(
        "server pushes COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI {}\n wait 1\n tap btnReturn\n wait until "
        "gone UIPVP");
}

TEST_F(ArenaScreensTest, ShowsTheStandingAndWantsARivalChosen) {
    visit();
    DTPVP& arena = the<DTPVP>();
    // Place 5 lies in the row for 4 to 10 below, hence 21000 coins and 210 points. A c_rank of -12
    // stands for a lost fight that led down to place 12.
    arena.player_info.ranking = 5;
    arena.people.resize(3);
    arena.record = {{.player_id = 7, .player_name = "阿青", .c_rank = -12}};
    the<Tables>().TB_arena_ereward.read(R"(
id | minRank | maxRank | money | duelPoint
4  | 4       | 10      | 21000 | 210
)");
    // The screen is closed and opened again to draw the values set by hand. Rival 1 is tapped
    // before rival 3 to see that the choice moves on.
    play(R"(
        tap btnReturn
        open UIPVP
        expect text 第5名奖励: 21000金币, 210竞技点
        expect text 战败了!
        expect text 排名降至12名
        tap btnStart
        expect text 请选择挑战对象
        expect unsent ARENA_FIGHT_PEOPLE
        tap rival 1
        tap rival 3
    )");
    // Counts from 0, while the script counts rivals from 1: rival 3 is cell(2).
    const auto cell = [](int index) {
        return static_cast<engine::ListView&>(part("listRank")).item(index);
    };
    // With three people the fourth cell has nobody to show.
    EXPECT_FALSE(cell(3)->isVisible());
    EXPECT_FALSE(partOf(cell(0), "imgRoleSelect")->isVisible());
    EXPECT_TRUE(partOf(cell(2), "imgRoleSelect")->isVisible());
    EXPECT_EQ(textOf("foeName"), arena.people[2].player_name);
    play("tap recordName\nexpect UIItemSelect\ntap rival 1\nwait until gone UIItemSelect");
}

TEST_F(ArenaScreensTest, WhoeverIsRefusedAFightChoosesAmongTheRivalsOfNow) {
    visit();
    // A refusal with -5901 means that the list is out of date. New rivals are asked for, and the
    // old choice is dropped, so the next tap on the start sends no fight.
    play(R"(
        tap rival 2
        expect no noFoe
        server answers ARENA_FIGHT_PEOPLE -5901
        tap btnStart
        wait for text 排名已经变化，请重新选择对手
        wait for noFoe
        expect sent ARENA_RANDOM_PEOPLE
        expect sent ARENA_FIGHT_PEOPLE
        tap btnStart
        wait for text 请选择挑战对象
        expect unsent ARENA_FIGHT_PEOPLE
    )");
    EXPECT_EQ(static_cast<engine::ListView&>(part("listRank")).items().size(), 5u)
        << "those of before have gone";
}

TEST_F(ArenaScreensTest, WhoeverHasLeftStaysOutsideUntilHeAsksToEnter) {
    visit();
    // Each time the player leaves while something is still on its way: new goods, or new rivals
    // after a refusal. The answer must not bring back the screen he has left, but a tap of his own
    // opens it, even right after leaving.
    play(R"(
        server time 2030-01-04 12:59:57
        tap btnPoint
        wait for UIPVPShop
        server slow
        tap btnRefresh
        tap text 确定
        # The hour turns, and there are new goods without any pay, too.
        wait for text 00:00:00
        tap btnReturn
        wait 2
        expect no UIPVPShop
        server answers ARENA_FIGHT_PEOPLE -5901
        tap rival 2
        tap btnStart
        wait for text 排名已经变化，请重新选择对手
        tap btnReturn
        wait 2
        expect no UIPVP
        tap jingjichang
        wait for UIPVP
        tap rival 2
        tap btnStart
        wait for text 排名已经变化，请重新选择对手
        tap btnReturn
        tap jingjichang
        wait for UIPVP
    )");
}

TEST_F(ArenaScreensTest, TheShopSellsASeatOnceAndRenewsForTwoIngots) {
    visit();
    // Changes the server's record only. The client learns of it by asking again, which is why the
    // arena is left and entered once more.
    setTruth("arena", truth("arena").set("point", 100000));
    play("tap btnReturn\ntap jingjichang\ntap btnPoint\nwait for UIPVPShop");
    // Taken before the purchase, while seat 3 still has its price on offer.
    const std::string left = std::to_string(100000 - the<DTPVP>().shop.at(3).price);
    play(R"(
        tap btnGrid3
        tap action 1
        tap text 取消
        tap action 1
        tap text 确定
        wait for imgOcc
        expect sent ARENA_BUY_SHOP {"seat_id": 3}
        tap btnGrid3
        expect no UIBagItem
    )");
    EXPECT_EQ(textOf("labPoint"), "竞技点: " + left);
    const auto ingots = truth("basic")["gold"].whole();
    play("wait 5");
    // Paying for new goods must not start the countdown to the free ones again. The times have a
    // fixed width, so comparing them as text is enough.
    const std::string time = textOf("labTime");
    play(
        "tap btnRefresh\nexpect text 是否花费2元宝刷新物品?\ntap text 确定\nwait until gone "
        "imgOcc");
    EXPECT_EQ(truth("basic")["gold"].whole(), ingots - 2);
    EXPECT_LE(textOf("labTime"), time);
    play("tap btnReturn");
    // The arena shows the bare number, without the words that the shop puts in front.
    EXPECT_EQ(textOf("labPoint"), left);
}

TEST_F(ArenaScreensTest, APurchaseWithoutAnAnswerIsSeenAllTheSame) {
    visit();
    setTruth("arena", truth("arena").set("point", 100000));
    play("tap btnPoint\nwait for UIPVPShop");
    // Swallows the answers to a purchase and lets the rest through. The client has to find out by
    // itself that the seat is sold.
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        if (message["m"].whole() == protocolno::ARENA_BUY_SHOP) return {};
        return {{message}};
    });
    play("tap btnGrid3\ntap action 1\ntap text 确定\npatience 25\nwait for imgOcc");
    const std::string left = std::to_string(truth("arena")["point"].whole());
    // Makes sure that the server did sell, so that the label isn't compared with an unchanged sum.
    EXPECT_NE(left, "100000");
    EXPECT_EQ(textOf("labPoint"), "竞技点: " + left);
    play("tap btnReturn\nwait until gone UIPVPShop");
    EXPECT_EQ(textOf("labPoint"), left);
}

TEST_F(ArenaScreensTest, TheEveningsPayIsOnViewAsSoonAsItHasCome) {
    logInAsHero(40);
    // Enters once five seconds before nine and once three seconds after it. The wait below ends
    // both rounds at the same moment: -5 + 13 and 3 + 5 are both 8.
    for (const int opened : {-5, 3}) {
        clock->setWallClock(localTime({2030, 1, 4, 21, 0, opened}));
        visit();
        // The device's clock is eight seconds early.
        passSeconds(8 - opened);
        // 4316 in the first round and 4324 in the second, so a number left over from before can't
        // pass.
        const int point = 4321 + opened;
        setTruth("arena", truth("arena").set("point", point));
        play("wait for text 距离发奖时间: 23:59:5");
        EXPECT_EQ(textOf("labPoint"), std::to_string(point));
        play("tap btnReturn");
    }
}

TEST_F(ArenaScreensTest, WhoStaysPastMidnightMayFightAgain) {
    logInAsHero(40);
    play("server time 2030-01-04 23:59:50\nwait 1.1");
    useTry(role(), practice::Tries::Arena);
    visit();
    EXPECT_EQ(textOf("labSurplus"), "9");
    // Ten seconds or less were left of the day. The screen stays open and must count the tries
    // anew by itself.
    passSeconds(25);
    EXPECT_EQ(textOf("labSurplus"), "10");
}

TEST_F(ArenaScreensTest, TheOpenShopHasItsNewGoodsWhenTheHourTurns) {
    visit();
    setTruth("arena", truth("arena").set("point", 100000));
    // Eight seconds are left until the hour. The question about paid goods is open when the free
    // ones come, so agreeing to it must not send a request any more.
    play(R"(
        server time 2030-01-04 12:59:52
        tap btnPoint
        tap btnGrid3
        tap action 1
        tap text 确定
        wait for imgOcc
        # New goods come while he is asked whether he wants to pay for some.
        tap btnRefresh
        wait until gone imgOcc
        tap text 确定
        wait for text 00:59:5
        expect unsent ARENA_RE_SHOP
    )");
    // Compares the seats with the server's, since new goods could have reached the screen only in
    // part.
    for (const auto& [seat, goods] : the<DTPVP>().shop)
        EXPECT_EQ(goods.item_id, truth("arena")["shop"][seat]["item_id"].whole());
}

TEST_F(ArenaScreensTest, WhoConfirmsOnTheHourPaysForNothingThatHeHasNotSeen) {
    visit();
    setTruth("arena", truth("arena").set("point", 100000));
    const auto ingots = truth("basic")["gold"].whole();
    // The hour turns between the question and the answer. The goods he agreed to are gone, so he
    // gets a text and the new goods, and keeps his points.
    play(R"(
        server time 2030-01-04 12:30:00
        tap btnPoint
        tap btnGrid3
        tap action 1
        server time 2030-01-04 13:00:00
        tap text 确定
        wait for text 货架刚换过
        wait 0.2
    )");
    EXPECT_EQ(truth("arena")["point"].whole(), 100000);
    const auto isNew = [this] {
        return the<DTPVP>().shop.at(3).item_id == truth("arena")["shop"][3]["item_id"].whole();
    };
    EXPECT_TRUE(isNew());
    // The same for the paid renewal: the free goods of 14:00 make it needless, and no ingots go.
    play("server time 2030-01-04 14:00:00\ntap btnRefresh\ntap text 确定\nwait 0.2");
    EXPECT_TRUE(isNew());
    EXPECT_EQ(truth("basic")["gold"].whole(), ingots);
}

TEST_F(ArenaScreensTest, ASecondAnswerDoesNotCoverWhatHeIsAskedInTheShop) {
    visit();
    setTruth("arena", truth("arena").set("point", 100000));
    play("tap btnPoint\ntap btnGrid3\ntap action 1\nexpect text 确定");
    // Both answers arrive while the question is open. They may renew what lies beneath, but the
    // question must stay on top and still lead to the purchase.
    the<DTPVP>().sendGetShop();
    the<DTPVP>().sendGetPlayers();
    play("wait 0.3\ntap text 确定\nwait for imgOcc");
}

TEST_F(ArenaScreensTest, NobodyBuysOtherGoodsThanThoseHeWasAskedAbout) {
    visit();
    setTruth("arena", truth("arena").set("point", 100000));
    play("tap btnPoint\ntap btnGrid3\ntap action 1\nexpect text 确定");
    Value arena = truth("arena");
    // Seat 3 now holds what seat 4 has. A request names just the seat, so without a check on the
    // goods he would buy something he was never asked about.
    arena.at("shop").set(3, arena["shop"][4]);
    setTruth("arena", arena);
    the<DTPVP>().sendGetShop();
    play("wait 0.3\ntap text 确定\nwait 0.1\nexpect unsent ARENA_BUY_SHOP");
}

TEST_F(ArenaScreensTest, NobodyBuysFromASeatWhoseGoodsAreBeingReplaced) {
    visit();
    // The renewal is on its way and unanswered. A purchase now could hit either the old goods or
    // the new ones, so it isn't sent.
    play(R"(
        tap btnPoint
        wait for UIPVPShop
        server slow
        tap btnRefresh
        tap text 确定
        expect sent ARENA_RE_SHOP
        tap btnGrid3
        tap action 1
        tap text 确定
        wait 5
        expect unsent ARENA_BUY_SHOP
    )");
}

TEST_F(ArenaScreensTest, TheLadderByItselfEndsAtItsLastRow) {
    for (int place = 1; place <= 20; ++place) {
        // Fills the ladder by hand; the name with the 20 belongs to the last row alone.
        the<DTPVP>().rank.push_back({place, "侠" + std::to_string(place), 30, 9000, 1});
    }
    play("open UIPVPRank\nwait 0.2\nexpect text 侠20\npicture ladder.png");
}

}  // namespace game

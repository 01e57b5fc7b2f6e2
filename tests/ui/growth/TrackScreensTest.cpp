/*
 * Tests the screens on which a hero grows: halo, mount and hero book, with a short look at the
 * skill, role and pet screens. Most tests log in a ready-made hero, put a track into a chosen
 * state on server and client alike, then play a script and read labels from the topmost screen.
 * Fighting power is the common measure, as the client's figure must equal what the server's Sheets
 * work out for the same player. Other tests look at a second player in town, at refusals, at late
 * answers and at malformed pushes.
 */
#include "practice/role/Sheets.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/state/growth/UIHaloMgr.h"
#include "src/state/growth/UIMountMgr.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "tests/practice/Client.h"
#include "tests/ui/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

class TrackScreensTest : public ScreenTest {
protected:
    // Looks in whatever screen is on top, so the wanted screen must be open with nothing above it.
    // A missing part is not caught here, because the result is dereferenced at once.
    template <class T = Text>
    static T& part(const char* name) {
        return *partOf<T>(the<UIMgr>().getTopUI(), name);
    }
    static std::string label(const char* name) { return part(name).text(); }
    static Player& hero() { return *the<SceneMgr>().getCurrentPlayer(); }

    /// On both sides.
    void setTrack(const char* track, int message, const Value& state) {
        // The server's record changes before the client is told, so a request made from the screen
        // is judged by the same state that the screen shows.
        setTruth(track, state);
        push(message, state);
        push(protocolno::PLAYER_UPDATE_BASIC, Value::table());
    }
    void setHalo(int step, int lev, int exp) {
        setTrack("halo", protocolno::HALO_UPDATE,
                 Value::table({{"step", step}, {"lev", lev}, {"exp", exp}}));
    }
    /// The script raises the fighting power, and both sides agree on it.
    void playToMorePower(const std::string& script) {
        // The power is read before the script, so any state must be set up earlier or its gain
        // would be counted too. The short wait at the end lets the new figure reach the client
        // before the comparison.
        const std::int64_t before = the<DTRole>().mFight;
        play(script + "\nwait 0.2");
        EXPECT_GT(the<DTRole>().mFight, before);
        EXPECT_EQ(the<DTRole>().mFight,
                  server->shared<practice::Sheets>().powerOf(session().player()));
    }
};

TEST_F(TrackScreensTest, TheTownsButtonsLeadToThemAndBack) {
    logInAsHero(60);
    // Only the first entry spells out its type; the list takes its element type from it, and the
    // bare braces that follow are converted to the same tuple.
    for (const auto& [button, screen, back] :
         {std::tuple<std::string, std::string, std::string>{"jineng", "UISkill", "skill_backBtn"},
          {"roleBtn", "UIRole", "btnReturn"},
          {"douqi", "UIHalo", "btn_back"},
          {"zuoqi", "UIMount", "btn_back"},
          {"yingxionglu", "UIHeroBook", "btn_back"}}) {
        play("tap " + button + "\nwait for " + screen + "\ntap " + back + "\nwait until gone " +
             screen);
    }
}

TEST_F(TrackScreensTest, AHaloIsTrainedToItsFirstLookAndShown) {
    logInAsHero(60);
    // One point short of the 72 needed, at the last level of step 0, so a single training crosses
    // into step 1, level 0. That is the step at which the first look becomes available.
    setHalo(0, 9, 71);
    play("open UIHalo\nexpect text 71/72\nexpect no Image_left");
    EXPECT_EQ(part<Button>("btn_show").title(), "1阶0级");
    EXPECT_EQ(label("lb_addition_3") + ">" + label("lb_next_addition_3"), "0>3");
    playToMorePower("tap btn_upLevel\nwait for text 青铜斗气 1阶0级");
    EXPECT_EQ(label("lb_material"), "59");
    play("tap btn_show\nwait for text 显示成功\nwait for text 取消显示");
    EXPECT_NE(hero().haloEffectInstance.armature(), nullptr);
    // The second tap hides the halo again, with show 0. The drag then turns to the next look,
    // which this hero has not reached, so its button must not react.
    play(R"(
        tap btn_show
        expect sent HALO_USE_HALO {"halo_id": 11, "show": 0}
        drag 450 330 to 120 330 in 0.3
        wait for Image_left
    )");
    EXPECT_EQ(hero().haloEffectInstance.armature(), nullptr);
    EXPECT_FALSE(part<Button>("btn_show").isTouchEnabled());
}

TEST_F(TrackScreensTest, TheEndsOfTheTablesShowNoMissingRow) {
    logInAsHero(60);
    // At the last row there is no next one to compare with, so the upgrade button and the next
    // values have to vanish.
    setHalo(12, 0, 0);
    play("open UIHalo\nexpect text MAX\nexpect no btn_upLevel\nexpect no lb_next_right_1");
    // Step 99 has no row at all, and the screen must still stand and close normally.
    setHalo(99, 0, 0);
    play("expect no lb_class\ntap btn_back");

    // Stars and level are both at their end, so the star page and the training page each have to
    // do without a next row.
    const Value mount = Value::table({{"mount_id", 1}, {"star", 8}, {"lev", 80}});
    setTrack("mount", protocolno::MOUNT_UPDATE_MOUNT, mount);
    play(R"(
        open UIMount
        expect text 满星
        expect text 0/0
        expect no img_prop_1
        expect no img_star_s_9
        tap btn_upLevel
        expect text MAX
        expect no img_prop_4
        tap btn_back
    )");

    setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{1, 36600}, {2, 0}, {3, 0}}));
    play("open UIHeroBook\nexpect text 1/3\nexpect text 60级(满级)\nexpect text Max");
    EXPECT_EQ(label("lb_base"), "480");
}

TEST_F(TrackScreensTest, AMountIsActivatedFedAndRidden) {
    logInAsHero(10);
    play("open UIMount\nexpect text 骑乘(1星)\nexpect no img_star_1");
    playToMorePower("tap text 激活\nwait for text 恭喜激活坐骑成功");
    playToMorePower("tap btn_upStar\nwait for img_star_2\nexpect text 15/5");
    // Each feeding adds 50. The first gives 50/100, the second fills the 100, which raises the
    // level and starts the next bar at 0/180.
    playToMorePower(R"(
        tap text 培养
        tap img_prop_4
        expect sent MOUNT_LEV_UP {"mount_id": 1, "item_id": 14020521}
        wait for text 50/100
        tap img_prop_4
        wait for text 0/180)");
    // Two stars and the first level now, two stars and the second next.
    EXPECT_EQ(label("lb_addition_1") + ">" + label("lb_next_addition_1"), "72>84");
    play("tap img_prop_6\nwait for text 所需材料不足\ntap btn_show\nwait for text 休息");
    EXPECT_TRUE(hero().isMount());
    play("tap btn_show\nwait for text 坐骑已休息");
    EXPECT_FALSE(hero().isMount());
}

TEST_F(TrackScreensTest, OthersInTownSeeHaloAndMount) {
    logInAsHero(20);
    practice::Client other(*server);
    const std::int64_t id = other.enterAsHero(60);
    other.ask(protocolno::COMMON_SCENE_COMPLETE);
    // Waits for the news to reach the client and looks the player up afresh each time, so no
    // reference is kept across a change. A player who is absent fails with a message instead of a
    // null access.
    const auto seen = [&]() -> Player& {
        passSeconds(1.5);
        Player* player = the<SceneMgr>().getMap()->stage().getPlayer(id);
        check(player != nullptr, "the other player is not in town");
        return *player;
    };
    EXPECT_EQ(seen().haloEffectInstance.armature(), nullptr);
    other.ask(protocolno::HALO_USE_HALO, Value::table({{"halo_id", 11}, {"show", 1}}));
    EXPECT_NE(seen().haloEffectInstance.armature(), nullptr);
    other.ask(protocolno::MOUNT_USE_MOUNT, Value::table({{"mount_id", 1}}));
    EXPECT_TRUE(seen().isMount());
    play("picture rider.png");
}

TEST_F(TrackScreensTest, ABookIsActivatedAndTrainedWhileTheBagCanPay) {
    logInAsHero(60);
    // With this state only one book can be paged to; activating the first makes the next one
    // visible, so the count goes from 1/1 to 1/2.
    setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{3, 0}}));
    playToMorePower("open UIHeroBook\nexpect text 1/1\nexpect text 激活条件\ntap btn_up");
    play("expect text 1/2\nexpect text 0/10");
    playToMorePower("tap btn_up\nwait for text 进度增加");
    EXPECT_EQ(label("lb_propsCount"), "29");
    // The second book is bound to the level of the one before it, and the tap is answered with
    // that reason.
    play(
        "tap btn_right\nexpect text 2.黑虎升至10级\ntap btn_up\nwait for text "
        "上一卷英雄录等级不足");

    // The bag pays for one more step only. The second tap is refused on the client, so no further
    // request may go out.
    setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{1, 450}}));
    play(R"(
        tap btn_up
        wait for text 2/3
        expect sent TPROMOTE_UP
        tap btn_up
        wait for text 升级所需材料不足
        expect unsent TPROMOTE_UP
    )");
}

TEST_F(TrackScreensTest, TheServerRefusesWhatIsNotEarnedAndChangesNothing) {
    logIn("小梅");
    // The whole player is kept, so that the comparison at the end catches a change in any field
    // and not just in the three tracks.
    const Value before = session().player();
    const auto about = [](const char* field, int id) { return Value::table({{field, id}}); };
    // Each entry is a request, its payload and the code a new player must get back. The same
    // request can fail for different reasons: mount 1 lacks its item, while mount 2 gives the
    // general failure.
    const std::tuple<int, Value, int> refusals[] = {
        {protocolno::HALO_UP, {}, msgno::GROWTH_NOT_ITEM},
        {protocolno::HALO_USE_HALO, about("halo_id", 11).set("show", 1), msgno::HALO_NOT_REACHED},
        {protocolno::MOUNT_ACTIVE_MOUNT, about("mount_id", 1), msgno::GROWTH_NOT_ITEM},
        {protocolno::MOUNT_ACTIVE_MOUNT, about("mount_id", 2), msgno::FAILED},
        {protocolno::MOUNT_STAR_UP, about("mount_id", 1), msgno::GROWTH_NOT_ACTIVE},
        {protocolno::MOUNT_LEV_UP, about("mount_id", 1), msgno::GROWTH_NOT_ACTIVE},
        {protocolno::MOUNT_USE_MOUNT, about("mount_id", 1), msgno::GROWTH_NOT_ACTIVE},
        {protocolno::ACTIVE_TPROMOTE, about("tid", 1), msgno::TPROMOTE_NOT_TASK},
        {protocolno::TPROMOTE_UP, about("tid", 1), msgno::GROWTH_NOT_ACTIVE},
    };
    for (const auto& [message, payload, code] : refusals) {
        EXPECT_EQ(ask(message, payload)["r"].whole(), code) << protocolno::nameOf(message);
    }
    EXPECT_EQ(session().player(), before);
}

TEST_F(TrackScreensTest, ADoubleTapAsksOnceAndItsLateAnswerNeedsNoScreen) {
    logInAsHero(60);
    for (const auto& [screen, button, message] :
         {std::tuple<std::string, std::string, std::string>{"UIHalo", "btn_upLevel", "HALO_UP"},
          {"UIMount", "btn_upStar", "MOUNT_STAR_UP"},
          {"UIHeroBook", "btn_up", "TPROMOTE_UP"}}) {
        const Value before = session().player();
        // A found message is used up by "expect sent", so the "expect unsent" after it fails if
        // the second tap has sent another. The wait outlasts the slow server, and by then the
        // screen is closed.
        play("server slow\nopen " + screen + "\ntap " + button + "\ntap " + button +
             "\ntap btn_back\nwait 6\nexpect sent " + message + "\nexpect unsent " + message);
        // The answer has to count without its screen: the player has changed, and the client's
        // power agrees with the server's.
        EXPECT_NE(session().player(), before);
        EXPECT_EQ(the<DTRole>().mFight,
                  server->shared<practice::Sheets>().powerOf(session().player()));
    }
}

TEST_F(TrackScreensTest, SpoiltStateLeavesEveryScreenUsable) {
    logInAsHero(60);
    // The pushes mix wrong types, negative and huge numbers and ids without a row. Two more arrive
    // while the mount screen is open and are not even tables of fields; it has to fall back to the
    // display of an unactivated mount. Each screen is then used and closed, which fails if one of
    // them got stuck.
    play(R"(
        server pushes HALO_UPDATE {"step": "x", "lev": -3, "exp": 1e300, "cur_halo_id": 999}
        server pushes MOUNT_ALL_MOUNT {"cur_mount_id": 77, "all_mount": {"1": {"mount_id": 1, "star": 1e12, "lev": -5, "exp": -1}, "x": 3}}
        server pushes TPROMOTE_QUERY_LIST {"1": -1e300, "2": 1e300, "3": "x", "99": 1}
        open UIHalo
        tap btn_back
        open UIMount
        tap btn_upLevel
        server pushes MOUNT_UPDATE_MOUNT [1]
        server pushes MOUNT_ALL_MOUNT 5
        wait for text 骑乘(1星)
        tap btn_back
        open UIHeroBook
        tap btn_right
        tap btn_right
        tap btn_back
        open UIRole
        tap btnReturn
    )");
}

TEST_F(TrackScreensTest, ThePetScreenOnlyChangesTabs) {
    // No login is needed, as the screen is opened directly and the taps only touch its tabs.
    play("open UIPet\ntap BtnBeckon\ntap BtnRank");
    EXPECT_TRUE(part<Button>("BtnSoul").isBright());
    // The tab last chosen is the one that is not bright. Beckon still is after the tap on Rank, so
    // that tap does not move the choice.
    EXPECT_FALSE(part<Button>("BtnBeckon").isBright());
    play("tap BtnBack\nwait until gone UIPet");
}

}  // namespace
}  // namespace game

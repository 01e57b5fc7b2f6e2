/*
 * Tests halo, mount and hero book together, since each is a track that grows by materials and is
 * told by its own server messages. Tracks are set to their ends, fed with broken data or upgraded
 * through a slow server, and the screens, the role record and the fight power are compared
 * afterwards. One test adds a second client to see the results from outside, and one asks the
 * server directly, without a screen.
 */
#include "src/state/bag/DTBag.h"
#include "src/world/scene/MapScene.h"
#include "tests/practice/Client.h"
#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

/// What halo, mount and hero book have in common.
using TrackScreensTest = OnTracks;

TEST_F(TrackScreensTest, TheTownsButtonsLeadToThemAndBack) {
    logInAsHero(60);
    // Each entry names the town button, the screen it opens and that screen's own way back, which
    // differs between them.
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

TEST_F(TrackScreensTest, TheEndsOfTheTablesShowNoMissingRow) {
    logInAsHero(60);
    // At halo 12 there is nothing further, so the upgrade button and the preview of the next
    // values are gone. Number 99 lies beyond the table and arrives while the screen is open; the
    // class label must vanish.
    setHalo(12, 0, 0);
    play("open UIHalo\nexpect text MAX\nexpect no btn_upLevel\nexpect no lb_next_right_1");
    setHalo(99, 0, 0);
    play("expect no lb_class\ntap btn_back");

    // Both of the mount's tracks stand at their end. The stars are shown first, with 0/0 in place
    // of a material, and btn_upLevel then leads to the levels.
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

    // Only the first book is full; the two others stand at 0.
    setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{1, 72600}, {2, 0}, {3, 0}}));
    play("open UIHeroBook\nexpect text 1/3\nexpect text 120级(满级)\nexpect text Max");
    EXPECT_EQ(label("lb_base"), "960");
}

TEST_F(TrackScreensTest, OthersInTownSeeHaloAndMount) {
    logInAsHero(20);
    practice::Client other(*server);
    const std::int64_t id = other.enterAsHero(60);
    other.ask(protocolno::COMMON_SCENE_COMPLETE);
    // Time passes first so that the other client's messages can arrive, and the player is looked
    // up anew on each call, so no reference from an earlier state is used.
    const auto seen = [&]() -> Player& {
        passSeconds(1.5);
        Player* player = the<SceneMgr>().getMap()->stage().getPlayer(id);
        check(player != nullptr, "the other player is not in town");
        return *player;
    };
    // The empty start is checked first, as otherwise the later armature would prove nothing about
    // the message.
    EXPECT_EQ(seen().haloEffectInstance.armature(), nullptr);
    other.ask(protocolno::HALO_USE_HALO, Value::table({{"halo_id", 11}, {"show", 1}}));
    EXPECT_NE(seen().haloEffectInstance.armature(), nullptr);
    other.ask(protocolno::MOUNT_USE_MOUNT, Value::table({{"mount_id", 1}}));
    EXPECT_TRUE(seen().isMount());
    play("picture rider.png");
}

TEST_F(TrackScreensTest, TheServerRefusesWhatIsNotEarnedAndChangesNothing) {
    logIn("小梅");
    // One copy for all nine requests: a refusal that still took an item or changed a level would
    // show in the comparison at the end.
    const Value before = role().record();
    const auto about = [](const char* field, int id) { return Value::table({{field, id}}); };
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
    // The message's name is added because all the refusals share this one expectation.
    for (const auto& [message, payload, code] : refusals) {
        EXPECT_EQ(ask(message, payload)["r"].whole(), code) << protocolno::nameOf(message);
    }
    EXPECT_EQ(role().record(), before);
}

TEST_F(TrackScreensTest, ADoubleTapAsksOnceAndItsLateAnswerNeedsNoScreen) {
    logInAsHero(60);
    for (const auto& [screen, button, message] :
         {std::tuple<std::string, std::string, std::string>{"UIHalo", "btn_upLevel", "HALO_UP"},
          {"UIMount", "btn_upStar", "MOUNT_STAR_UP"},
          {"UIHeroBook", "btn_up", "TPROMOTE_UP"}}) {
        const Value before = role().record();
        // With the slow server both taps come before the first answer, and the screen is closed
        // before it arrives. The first expectation uses up one sent message, so the second proves
        // that no other followed.
        play("server slow\nopen " + screen + "\ntap " + button + "\ntap " + button +
             "\ntap btn_back\nwait 6\nexpect sent " + message + "\nexpect unsent " + message);
        // The record must really have changed. Without this, equal fight power would also be found
        // if the upgrade had never happened.
        EXPECT_NE(role().record(), before);
        EXPECT_EQ(the<DTRole>().mFight,
                  server->shared<practice::Sheets>().powerOf(role().record()));
    }
}

TEST_F(TrackScreensTest, ATapOnAMaterialShowsWhereItComesFrom) {
    logInAsHero(60);
    for (const auto& [screen, material, item] :
         {std::tuple<std::string, std::string, int>{"UIHalo", "img_material", 14020542},
          {"UIMount", "img_prop_1", 14020561},
          {"UIHeroBook", "lb_propsName", 14020001}}) {
        // The name on the item window has to be that of the listed material, which ties each
        // screen to the right table row.
        play("open " + screen + "\ntap " + material + "\nexpect text 获取途径");
        EXPECT_EQ(label("labName"), the<DTBag>().getName(item));
        play("tap btnClose\ntap btn_back");
    }
}

TEST_F(TrackScreensTest, SpoiltStateLeavesEveryScreenUsable) {
    logInAsHero(60);
    // Text where numbers belong, negative and huge values, unknown ids and payloads of another
    // shape come in before the screens open, and two more while the mount screen is open.
    // Afterwards the mount still reads as having one star, and each screen opens and closes as
    // usual.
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

}  // namespace
}  // namespace game

/*
 * Checks, while news from the server is held back, that the player can't send a request that rests
 * on outdated state, and that he can again once the news has come. The cases are scripts in a
 * table, and one parameterized test runs them all: it logs in, gives server and client the same
 * quests, and plays the script. Where the delay must already hold on entering, the test logs in
 * twice. A last test covers being let in at all.
 */
#include "src/state/quests/CacheTask.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

/// What a request has changed is told late. Until then the player sees what was so before, so he
/// must not be able to pay for it again, or to point at what lies elsewhere by now.
struct LateNews {
    // Becomes part of the test's name, so it has to be unique and may hold only letters and
    // digits.
    std::string name;
    std::string script;
    /// What is late already when he enters the game.
    std::string whenEntering{};
};

// In these scripts "server holds" delays a message by so many seconds, and 上一步还没完成 is the refusal
// that the player reads. In Mount the news takes 2 seconds: the first tap is sent, the one after 1
// second is refused, and the one after another second is sent again. HaloThatIsNeverTold shows the
// limit: its news would take 60 seconds, but after 5.5 the tap is sent all the same, so a lost
// message doesn't block him for good.
const LateNews Cases[] = {
    {"Sorting", R"(
        server holds BAG_ITEM_CHANGE 1
        open UIBag
        tap btnOther
        tap cell 1
        tap text 出售
        tap btnSure
        wait 0.1
        tap btnArrange
        wait for text 上一步还没完成
        expect unsent BAG_COLLATING_ITEM_LIST
        wait 1
        tap btnArrange
        expect sent BAG_COLLATING_ITEM_LIST
    )"},
    {"Wearing", R"(
        server gives 15090007 1
        server holds BAG_ITEM_CHANGE 1
        server holds PLAYER_EQUIP_UPDATE 1
        open UIBag
        tap btnEquip
        tap cell 1
        tap text 穿戴
        expect sent BAG_EQUIP_ITEM
        wait 0.1
        tap cell 1
        tap text 穿戴
        wait for text 上一步还没完成
        expect unsent BAG_EQUIP_ITEM
    )"},
    {"Mount", R"(
        server holds MOUNT_UPDATE_MOUNT 2
        open UIMount
        tap btn_upStar
        expect sent MOUNT_STAR_UP
        tap btn_upStar
        wait 1
        tap btn_upStar
        wait for text 上一步还没完成
        expect unsent MOUNT_STAR_UP
        wait 1
        tap btn_upStar
        expect sent MOUNT_STAR_UP
    )"},
    {"Halo", R"(
        server holds HALO_UPDATE 2
        open UIHalo
        tap btn_upLevel
        expect sent HALO_UP
        tap btn_upLevel
        wait 1
        tap btn_upLevel
        wait for text 上一步还没完成
        expect unsent HALO_UP
        wait 1
        tap btn_upLevel
        expect sent HALO_UP
    )"},
    {"HaloThatIsNeverTold", R"(
        server holds HALO_UPDATE 60
        open UIHalo
        tap btn_upLevel
        expect sent HALO_UP
        wait 5.5
        tap btn_upLevel
        expect sent HALO_UP
    )"},
    {"HaloOfWhoEnters", R"(
        open UIHalo
        tap btn_upLevel
        expect unsent HALO_UP
        wait 3
        tap btn_upLevel
        expect sent HALO_UP
    )",
     "server holds HALO_UPDATE 3"},
    {"SkillsOfWhoEnters", R"(
        open UISkill
        tap skillinfo_upgradeBtn
        expect unsent SKILL_UPGRADE
        wait 3
        tap skillinfo_upgradeBtn
        expect sent SKILL_UPGRADE
    )",
     "server holds SKILL_QUERY 3"},
    {"RoleOfWhoEnters", R"(
        open UISmithy2
        tap btnStrengthen
        picture late-smithy.png
        tap btn_strengthen
        expect unsent EQUIP_UP_LEV
        wait 3
        tap btn_strengthen
        expect sent EQUIP_UP_LEV
    )",
     "server holds PLAYER_UPDATE_BASIC 3"},
    {"Sweeping", R"(
        server holds QUEST_QUERY_LIST 1
        open UITask 16020001
        tap Task_Go_Button
        expect sent COMMON_SCENE_MOPUP
        wait 0.5
        server sets energy 100
        tap 640 20
        wait 1
        expect unsent COMMON_SCENE_MOPUP
    )"},
    {"Drawing", R"(
        server holds QUEST_QUERY_LIST 1
        open UITask 16000105
        tap Task_Finish_Button
        wait 0.4
        tap 16020001
        tap Task_Refresh
        tap text 确定
        wait for text 上一步还没完成
        expect unsent QUEST_FRESH
    )"},
    {"DrawingAfterAClaim", R"(
        server holds QUEST_SUBMIT 1
        open UITask 16020007
        tap Get_Award
        wait 0.4
        tap 16020001
        tap Task_Refresh
        tap text 确定
        wait for text 上一步还没完成
        expect unsent QUEST_FRESH
        wait 1
        # The answer was the list, and no other follows.
        tap Task_Refresh
        tap text 确定
        expect sent QUEST_FRESH
    )"},
    {"Energy", R"(
        server sets gold 100
        server holds PLAYER_UPDATE_BASIC 3
        tap addEnergyBtn
        tap text 确定
        wait for text 体力购买成功
    )"},
};

// The scripts differ only in their text, so the fixture needs no state of its own.
class LateNewsTest : public ScreenTest, public testing::WithParamInterface<LateNews> {};

INSTANTIATE_TEST_SUITE_P(Of, LateNewsTest, testing::ValuesIn(Cases),
                         [](const auto& info) { return info.param.name; });

TEST_P(LateNewsTest, NobodyPaysForWhatHeHasNotBeenTold) {
    logInAsHero(60);
    // The delay can be ordered only from a running game, so he logs in once to give it and a
    // second time to feel it.
    if (!GetParam().whenEntering.empty()) {
        play(GetParam().whenEntering);
        logInAsHero(60);
    }
    // One quest of each sort that the scripts tap: 16000105 and 16020007 are complete and can be
    // claimed, 16020001 is still open and can be swept or drawn anew.
    const Value quests = Value::table(
        {{16000105, Value::table({{"state", QUEST_STATUS_COMPLETE}})},
         {16020001, Value::table({{"state", QUEST_STATUS_INCOMPLETE}, {"star", 2}, {"ring", 3}})},
         {16020007, Value::table({{"state", QUEST_STATUS_COMPLETE}, {"star", 2}, {"ring", 3}})}});
    // The server's truth and the client's list are set to the same quests. This happens before the
    // script, so a hold on QUEST_QUERY_LIST that the script orders can't delay this push.
    setTruth("quests", quests);
    push(protocolno::QUEST_QUERY_LIST, quests, msgno::QUEST_LIST_SUC);
    play(GetParam().script);
}

using LateTownTest = ScreenTest;

TEST_F(LateTownTest, WhoeverIsNotLetInMayAskAgain) {
    logInAsHero(60);
    // Nine seconds keep the second login waiting for its halo while he asks again.
    play("server holds HALO_UPDATE 9");
    logInAsHero(60);
    // One line for each of the two logins, so the last expectation below can be met only by the
    // new request.
    play("expect sent ACCOUNT_ROLES_USE\nexpect sent ACCOUNT_ROLES_USE");
    the<DTRole>().sendUseRole(playerId);
    play("expect sent ACCOUNT_ROLES_USE");
}

}  // namespace
}  // namespace game

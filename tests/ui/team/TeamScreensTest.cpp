/*
 * The tests play the team hall and the room screen against the practice server, and check both
 * what the client shows and what it sends. Rooms come about through the hall's buttons, or are
 * opened directly from a hand-made table when a test needs exact members. Pushes, refusals, slow
 * answers and silence are then fed in to see that the screen follows the latest room state.
 * Several tests also ask the server itself at the end, because a closed screen does not prove that
 * the seat was given up.
 */
#include "practice/fight/Tries.h"
#include "src/rules/quests/QuestRules.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/ui/team/UITeam.h"
#include "tests/practice/Adventurer.h"
#include "tests/ui/Challenger.h"

namespace game {

namespace {

class TeamScreensTest : public Challenger {
protected:
    TeamScreensTest() { logInAsHero(40); }

    static Value member(int seat, const char* name, bool isCaptain = false) {
        return Value::table({{"key", seat}, {"name", name}, {"common", isCaptain ? 1 : 0}});
    }
    // The own seat is fixed at 1, so whoever is passed as member 1 is the player at this client.
    static Value roomOf(const std::vector<Value>& members) {
        return Value::table({{"fb_id", 1}, {"p_seat", 1}, {"player_info", Value::list(members)}});
    }
};

using TeamScreensLongTest = TeamScreensTest;

}  // namespace

TEST_F(TeamScreensLongTest, TwoClientsFightOneDungeon) {
    practice::Adventurer qing(*server, 36);
    play("open UIDailyChallenge\ntap img_item_2\ntap CtBtn\ntap createBtn\nwait for UITeam");
    // The label's prefix is cut off by its length in bytes, which is also how substr counts, so
    // the multi-byte characters do no harm. std::stoi throws if no digits follow.
    const int number = std::stoi(textOf("roomnum").substr(std::string("房号:").size()));
    ASSERT_EQ(qing.tries(protocolno::TEAM_FIND_ROOM, Value::list({number})), msgno::SUCCESS);
    // The captain has no ready mark of his own, and his start is refused as long as seat 2 has not
    // declared itself ready.
    play("wait for text LV  36\nexpect no ready1\ntap starBtn\nwait for text 还有队员没有准备");
    qing.ask(protocolno::TEAM_READY_ROOM, Value::list({1}));
    play("wait for ready2\ntap starBtn");
    awaitFight();
    qing.arrive();

    // His blow is seen here.
    const Value monster = qing.wave()[1];
    const auto find = [](ENTITYTYPE type, std::int64_t id) {
        return the<SceneMgr>().getEntity(entityIdOf(type, id));
    };
    // The other player and the monster may enter this client's scene some time after the fight
    // begins. Without this wait the lookup below could yield no entity to read health from.
    ASSERT_TRUE(passUntil([&] {
        return find(ENTITYTYPE::PLAYER, qing.id) && find(ENTITYTYPE::MONSTER, monster[1].whole());
    }));
    qing.strike(monster[1], 10);
    passSeconds(0.2);
    // Index 1 of the wave entry is the monster's id and index 3 its health before the blow, so a
    // strike of 10 must show here as exactly ten less.
    EXPECT_EQ(find(ENTITYTYPE::MONSTER, monster[1].whole())->attribute[Attr::hp],
              monster[3].number() - 10);
    play("picture team-fight.png");
    winAndReturn();
    EXPECT_TRUE(qing.told(protocolno::COMMON_ECTYPE_RESULT).isTable());
}

TEST_F(TeamScreensLongTest, TheHardestDungeonIsWonWithResidents) {
    setTruth("basic", truth("basic").set("exp", 2'000'000'000));
    // The two numbers are the level asked for and the copy, as in the [38, 1] that the creation
    // dialog sends. The same 6 is looked up among the won copies at the end.
    UITeam::open(TeamRoomData::of(ask(protocolno::TEAM_CREATE, Value::list({85, 6}))["p"]));
    play("wait for ready2\ntap starBtn");
    winAndReturn();
    EXPECT_TRUE(truth("teamCopies").has(6));
}

TEST_F(TeamScreensTest, AMemberGetsReadyTakesItBackAndLeavesIntoTheHall) {
    // Code 2 refuses the request, so ReadyBtn must not turn into cancleBtn; code 0 lets it. Taking
    // readiness back sends the same request with 0 instead of 1. The last push arrives after he
    // has already left, and must not close the hall that he is back in.
    play(R"(
        open UIteamRoom
        wait for fubenBgBtn
        expect text 1/2
        expect sent TEAM_SHOW_NUM
        tap btn_refresh
        expect sent TEAM_SHOW_NUM
        wait 0.2
        expect text 1/2
        tap fubenBgBtn 1
        expect text 是否进入房间
        tap text 确定
        wait for UITeam
        server answers TEAM_READY_ROOM 2
        tap ReadyBtn
        wait 0.2
        expect no cancleBtn
        server answers TEAM_READY_ROOM 0
        tap ReadyBtn
        tap cancleBtn
        wait for ReadyBtn
        expect sent TEAM_READY_ROOM [0]
        tap leaveBtn
        wait until gone UITeam
        server pushes TEAM_LEVE_ROOM {}
        wait 0.1
        expect UIteamRoom
    )");
}

TEST_F(TeamScreensTest, APushThatComesBeforeTheAnswerIsNotUndone) {
    UITeam::open(TeamRoomData::of(roomOf({member(1, "我"), member(2, "阿青", true)})));
    play(R"(
        server answers TEAM_READY_ROOM 1
        server slow
        tap ReadyBtn
    )");
    // This goes in while the slowed answer is still on its way. The wait of 8 that follows gives
    // that answer time to arrive, and the pushed readiness has to outlast it.
    the<NotifyMgr>().push(TeamMgr::READY_CHANGED, Value::table({{"seat", 1}, {"isReady", true}}));
    play("wait 8\nexpect ready1\nexpect cancleBtn");
}

TEST_F(TeamScreensTest, WhoIsReadyCanOnlyTakeThatBackWhoeverComes) {
    Value own = member(1, "我");
    // The helper leaves this field out, so it is set by hand. The next room change repeats it with
    // a third member, and the button must stay as it was.
    own.set("ready", 1);
    UITeam::open(TeamRoomData::of(roomOf({own, member(2, "阿青", true)})));
    play("expect cancleBtn\nexpect no ReadyBtn");
    push(protocolno::TEAM_CHANGE, roomOf({own, member(2, "阿青", true), member(3, "小梅")}));
    play("expect text 小梅\nexpect cancleBtn\nexpect no ReadyBtn");
    push(protocolno::TEAM_CHANGE, roomOf({member(1, "我", true), member(3, "小梅")}));
    play("expect starBtn\nexpect no cancleBtn\nexpect no ReadyBtn");
    // That was where he was about to tap.
    play("tap starBtn\nwait 1\nexpect unsent TEAM_START_FIGHT");
    // The second has passed by now, so the same button takes the tap and the request goes out.
    play("tap starBtn\nexpect sent TEAM_START_FIGHT");
}

TEST_F(TeamScreensTest, JoiningByNumberClosesTheDialogAndTheHall) {
    // The first okBtn comes with no number typed and leaves the dialog open. Closing the hall on
    // the way into the room must not count as leaving, hence no TEAM_EXIT. At the end the server
    // is silent, and the screen still has to go after leaveBtn is tapped twice.
    play(R"(
        open UIteamRoom
        tap TfBtn
        tap okBtn
        wait 0.2
        expect UIfindTeam
        tap input
        type 101
        tap okBtn
        wait for UITeam
        wait until gone UIfindTeam
        expect no UIteamRoom
        expect unsent TEAM_EXIT
        server silent
        tap leaveBtn
        tap leaveBtn
        wait until gone UITeam
    )");
}

TEST_F(TeamScreensTest, WhoLeavesBeforeTheAnswerKeepsNoSeat) {
    // Each way sends its request from a different place. The third also closes the number dialog,
    // which would otherwise lie over the hall's returnBtn.
    for (const std::string way : {"tap QtBtn", "tap CtBtn\ntap createBtn",
                                  "tap TfBtn\ntap input\ntype 101\ntap okBtn\ntap cancleBtn"}) {
        SCOPED_TRACE(way);
        // He goes back while the answer is under way. TEAM_EXIT must be sent, and the late answer
        // must open no room. The server is set to good again before it is asked below and before
        // the next round.
        play("open UIteamRoom\nwait for fubenBgBtn\nserver slow\n" + way + R"(
            tap returnBtn
            wait until gone UIteamRoom
            expect sent TEAM_EXIT
            wait 4
            expect no UITeam
            server good
        )");
        // The refusal proves that the server holds no seat for him either.
        EXPECT_EQ(whole(ask(protocolno::TEAM_READY_ROOM, Value::list({1}))["r"]),
                  msgno::TEAM_NOT_ROOM);
    }
}

TEST_F(TeamScreensTest, WhoWasToldOfNoAnswerIsNotSeatedUnseen) {
    // Answers to TEAM_INTO are held back by 20 and all others by 0, so joining outlasts the
    // client's patience while the rest runs normally.
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        return {{message, message["m"].whole() == protocolno::TEAM_INTO ? 20.0 : 0}};
    });
    // A second tap during the wait is told to be patient. After the client has given up, another
    // 20 go by so that the held answer does arrive, and it must not open the room.
    play(R"(
        open UIteamRoom
        tap QtBtn
        wait 2
        tap QtBtn
        expect text 服务器还没有回应，请稍候
        patience 20
        wait for text 服务器没有回应
        wait 20
        expect no UITeam
    )");
    EXPECT_EQ(whole(ask(protocolno::TEAM_READY_ROOM, Value::list({1}))["r"]), msgno::TEAM_NOT_ROOM);
}

TEST_F(TeamScreensTest, NothingTakesTheRoomAwayFromWhoeverSitsInIt) {
    constexpr int InAnotherTown = 16000016;
    // An unfinished quest in the list and icons opening from level 59 to 60 are both set going,
    // and UITeam must still be there after 30 seconds.
    const Value quest = Value::table({{"state", QUEST_STATUS_INCOMPLETE}});
    push(protocolno::QUEST_QUERY_LIST, Value::table({{InAnotherTown, quest}}),
         msgno::QUEST_LIST_SUC);
    play("tap rightUp_btn\nopen UIteamRoom\ntap QtBtn\nwait for UITeam");
    the<OpenIconMgr>().openIconByLevel(59, 60);
    play("wait 30\nexpect UITeam");
}

TEST_F(TeamScreensTest, TheHallCountsItsRoomsWhateverTheCode) {
    server->setCourier([](Value message) -> std::vector<practice::Server::Delivery> {
        // The message is taken by value so that its code can be blanked before delivery. The rooms
        // must be counted as if it were there.
        if (message["m"].whole() == protocolno::TEAM_SHOW_NUM) message.set("r", {});
        return {{message}};
    });
    play("open UIteamRoom\nwait for fubenBgBtn\nexpect text 1/2");
}

TEST_F(TeamScreensTest, ARoomOfAnUnknownCopyIsLeftOut) {
    server->retell([](const Value& payload) {
        // Payloads that hold no room list pass unchanged. In a list only the room at index 1 gets
        // the unknown copy, so another room can still supply the fubenBgBtn that is waited for.
        if (!payload[1].has("fb_id")) return payload;
        Value rooms = payload;
        rooms.at(1).set("fb_id", 99);
        return rooms;
    });
    play("open UIteamRoom\nwait for fubenBgBtn");
}

TEST_F(TeamScreensTest, ARoomIsMadeOnlyWithinThePlayersLevel) {
    // Whoever makes it captains it, also where the server does not say on which seat.
    server->retell([](const Value& payload) {
        return payload.has("p_seat") ? Value(payload).set("p_seat", {}) : payload;
    });
    // Copy 4 is not open to him, so no request may leave. A level of 0 is turned down, while 38
    // lies below his own 40 and is sent together with copy 1. The start is answered with a
    // refusal, as only the sending matters here.
    play(R"(
        open UIteamRoom
        expect sent TEAM_SHOW_NUM
        tap CtBtn
        tap slideable_right
        wait for text 2/2
        expect unsent TEAM_SHOW_NUM
        tap roomBtn
        expect sent TEAM_SHOW_NUM
        expect no createBtn
        tap CtBtn
        tap slideable_left
        tap text {TB_teamdata 4 gamecopyname}
        tap createBtn
        expect text 副本未开启
        expect unsent TEAM_CREATE
        tap text {TB_teamdata 1 gamecopyname}
        tap InputLv
        type 0
        press enter
        expect text 请输入小于自身等级的数字
        tap InputLv
        type 38
        tap createBtn
        wait for UITeam
        expect sent TEAM_CREATE [38, 1]
        expect no ready1
        server answers TEAM_START_FIGHT 2
        tap starBtn
        expect sent TEAM_START_FIGHT
    )");
}

TEST_F(TeamScreensTest, TheCaptainSendsAwayOnlyWhomHeWasAskedAbout) {
    UITeam::open(TeamRoomData::of(roomOf({member(1, "我", true), member(2, "阿青")})));
    play("tap roleview1\nexpect no UIConfirm\ntap text 阿青\nexpect text 是否将该玩家踢出队伍?");
    // Seat 2 changes hands while the question about its former holder is still open, so confirming
    // must send nothing. Seat 4 has no place on the screen and its member is left out.
    push(protocolno::TEAM_CHANGE,
         roomOf({member(1, "我", true), member(2, "小梅"), member(4, "无座")}));
    play(R"(
        tap text 确定
        wait 0.1
        expect unsent TEAM_TICK_PEOPLE
        expect no text 无座
        tap text 小梅
        tap text 确定
        wait 0.1
        expect sent TEAM_TICK_PEOPLE [2]
        # Nothing answers that but the room's change.
        wait 25
        expect no text 服务器没有回应
    )");
    // When the captaincy moves to seat 2, the player's start button has to give way to the ready
    // button.
    push(protocolno::TEAM_CHANGE, roomOf({member(1, "我"), member(2, "小梅", true)}));
    play("expect ReadyBtn\nexpect no starBtn");
}

TEST_F(TeamScreensTest, WhoHasNoTriesLeftIsToldSo) {
    // The tries are used up on the role before the hall opens. The loop ends because each useTry
    // lowers what triesLeft reports.
    while (practice::triesLeft(role(), practice::Tries::Team) > 0)
        practice::useTry(role(), practice::Tries::Team);
    play("open UIteamRoom\ntap QtBtn\nwait for text " + msgno::get_content(msgno::SCENE_NOT_TIMES));
}

TEST_F(TeamScreensTest, WhoJoinsAnyRoomMayLeaveItOrBeSentAway) {
    // He gets out by returnBtn, by a push and by leaveBtn, and after each the hall asks for its
    // rooms again. Answer 2 to TEAM_EXIT keeps him in the room, while -6513 closes it. After a
    // room made through CtBtn no such request follows.
    play(R"(
        open UIteamRoom
        expect sent TEAM_SHOW_NUM
        tap QtBtn
        wait for UITeam
        server pushes TEAM_CHANGE_OPEN_CLOSE {"seat_info": [1, 1, 0]}
        tap returnBtn
        expect sent TEAM_EXIT
        wait until gone UITeam
        expect sent TEAM_SHOW_NUM
        tap QtBtn
        wait for UITeam
        server pushes TEAM_LEVE_ROOM {}
        wait until gone UITeam
        expect sent TEAM_SHOW_NUM
        expect text 您已不在队伍中
        tap QtBtn
        wait for UITeam
        server answers TEAM_EXIT 2
        tap leaveBtn
        wait 0.5
        expect UITeam
        server answers TEAM_EXIT -6513
        tap leaveBtn
        wait until gone UITeam
        expect sent TEAM_SHOW_NUM
        tap CtBtn
        tap createBtn
        wait for UITeam
        tap leaveBtn
        wait until gone UITeam
        expect unsent TEAM_SHOW_NUM
    )");
}

}  // namespace game

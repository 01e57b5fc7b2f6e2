/*
 * Takes teams from the room through the dungeon to the reward, with players and with residents who
 * fill empty seats. A room is made or joined by message, the guests report ready, and the captain
 * starts; after that each member loads for himself and arrives when he can. The tests read the
 * pushes in order, so many of them take a message off the line merely to reach the next one.
 * Player counts, seats and monster health are compared with the tables and with what the other
 * members are told.
 */
#include <optional>

#include "practice/residents/Residents.h"
#include "practice/teams/Hall.h"
#include "practice/teams/TeamFight.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

// The server is declared first because the two heroes are connected to it: they are built after it
// and destroyed before it. Both levels are above 35, the dungeon that create asks for by default.
class PracticeTeamTest : public testing::Test {
protected:
    // Mei is the captain of the room she makes. What it returns can be passed to triesRoom.
    Value create(int level = 35) {
        return mei.ask(protocolno::TEAM_CREATE, Value::list({level, 1}))["p"];
    }
    // Takes whatever holds a room_id, be it the answer to a creation or a line of the room list,
    // and gives the code of the answer.
    static int triesRoom(Adventurer& who, const Value& room) {
        return who.tries(protocolno::TEAM_FIND_ROOM, Value::list({room["room_id"]}));
    }

    Server server{{.tables = packagedTables()}};
    Adventurer mei{server, 40};
    Adventurer qing{server, 36};
};

}  // namespace

TEST_F(PracticeTeamTest, TwoClientsShareOneDungeon) {
    ASSERT_EQ(triesRoom(qing, create()), msgno::SUCCESS);
    EXPECT_EQ(mei.told(protocolno::TEAM_CHANGE)["player_info"][2]["lv"].whole(), 36);
    // The guest may not start at all, and the captain not before the guest is ready.
    EXPECT_EQ(qing.tries(protocolno::TEAM_START_FIGHT), msgno::TEAM_NOT_CAPTAIN);
    EXPECT_EQ(mei.tries(protocolno::TEAM_START_FIGHT), msgno::TEAM_NOT_READY);
    qing.ask(protocolno::TEAM_READY_ROOM, Value::list({1}));
    // The key is the seat: qing came second and sits on 2.
    EXPECT_EQ(mei.told(protocolno::TEAM_CHANGE_READY)["ready"][1]["key"].whole(), 2);
    mei.say(protocolno::TEAM_START_FIGHT);
    EXPECT_EQ(mei.told(protocolno::TEAM_CHANGE_OPEN_CLOSE)["seat_info"], Value::list({1, 1, 0}));
    EXPECT_EQ(mei.arrive(), 18021001);
    EXPECT_GT(mei.needs["skill"].length(), 0u);

    // The second loads longer, and finds the monsters as they are by then.
    const Value monster = mei.wave()[1];
    mei.strike(monster[1], 10);
    // Takes the message about her own stroke off the line, so that the next one she reads is about
    // qing's.
    mei.hear(protocolno::COMMON_MONSTER_HP);
    EXPECT_EQ(qing.arrive(), 18021001);
    EXPECT_EQ(qing.told(protocolno::COMMON_SYNC_DATA)["add_player"][1][1].whole(), mei.id);
    const Value wave = qing.wave();
    // A monster entry has its id at 1 and its health at 3. With 500 at first, qing would find 490
    // after the stroke of 10; her own 5 leaves 485, and her heal of 100 gives back 15.
    EXPECT_EQ(wave[1][3].number(), monster[3].number() - 10);
    qing.strike(monster[1], 5);
    EXPECT_EQ(mei.told(protocolno::COMMON_MONSTER_HP)[1][2].number(), monster[3].number() - 15);

    // A heal is shown to the other only, and no more of it than was lacking.
    qing.strike(monster[1], -100);
    EXPECT_EQ(mei.told(protocolno::COMMON_SCENE_MONSTER_RETURN_HP)[1][2].number(), 15);
    EXPECT_TRUE(qing.hear(protocolno::COMMON_SCENE_MONSTER_RETURN_HP).isNothing());

    // Qing reports a deadly wound for mei, then a small one for herself. The first message about
    // health that mei gets must be about qing, so the report on somebody else has had no effect.
    qing.report(protocolno::COMMON_PLAYER_HURT, mei.id, 1e9);
    qing.suffer(1);
    EXPECT_EQ(mei.told(protocolno::COMMON_PLAYER_HP)[1][1].whole(), qing.id);

    qing.slay(wave);
    // Qing clears the first wave and mei the later ones, until no further wave comes. Both are
    // rewarded for the whole.
    for (Value next = mei.wave(); next.isTable(); next = mei.wave()) mei.slay(next);
    for (Adventurer* member : {&mei, &qing}) {
        EXPECT_EQ(member->told(protocolno::COMMON_ECTYPE_RESULT)["reward_first"].length(), 1u);
        EXPECT_EQ(member->ask(protocolno::TEAM_SHOW_NUM)["p"]["left_challenge_count"].whole(), 2);
    }
}

TEST_F(PracticeTeamTest, WhoStillLoadsWhenAFriendWinsHasWonTooWhenHeArrives) {
    // Optional, so that his line can be cut while he loads.
    std::optional<Adventurer> fang(std::in_place, server, 37);
    const std::int64_t fangsId = fang->id;
    const Value room = create();
    for (Adventurer* const member : {&qing, &*fang}) {
        triesRoom(*member, room);
        member->ask(protocolno::TEAM_READY_ROOM, Value::list({1}));
    }
    mei.say(protocolno::TEAM_START_FIGHT);
    // Mei alone arrives and wins; the other two are still loading.
    mei.arrive();
    mei.clearMap();
    const Value result = mei.told(protocolno::COMMON_ECTYPE_RESULT);
    // One of them loses his line before he is there.
    fang.reset();
    pass(server, 200);
    // The dungeon is entered in the record of the one who lost his line, too.
    EXPECT_EQ(server.world().player(fangsId)["teamCopies"].size(), 1u);
    EXPECT_EQ(qing.arrive(), 18021001);
    const Value late = qing.told(protocolno::COMMON_ECTYPE_RESULT);
    EXPECT_EQ(late["reward_first"].length(), 1u);
    // The time is that of the victory and not of his late arrival.
    EXPECT_EQ(late["time"], result["time"]);
    EXPECT_GT(late["money"].whole(), 0) << "what fell while he was loading";
}

TEST_F(PracticeTeamTest, WhoeverLosesHisLineInTheFightHasPaidForNothing) {
    std::int64_t id = 0;
    // Tries and energy of whoever id names at the moment. Both lambdas share that variable, and
    // begin sets it to the new guest.
    const auto paid = [&] {
        const Value record = server.world().player(id);
        return std::pair(record["tries"][static_cast<int>(Tries::Team)].whole(),
                         record["basic"]["energy"].whole());
    };
    const auto begin = [&](Adventurer& friendOfHers) {
        id = friendOfHers.id;
        EXPECT_EQ(triesRoom(friendOfHers, create()), msgno::SUCCESS);
        friendOfHers.ask(protocolno::TEAM_READY_ROOM, Value::list({1}));
        mei.say(protocolno::TEAM_START_FIGHT);
        mei.arrive();
        friendOfHers.arrive();
    };
    std::pair<std::int64_t, std::int64_t> before;
    {
        Adventurer fang(server, 37);
        id = fang.id;
        // Has to be taken before the fight, which changes at least one of the two.
        before = paid();
        begin(fang);
        EXPECT_NE(paid(), before);
    }
    // The guest has lost his line at the end of the block. One step later both tries and energy
    // are as they were.
    pass(server, 1);
    EXPECT_EQ(paid(), before);

    // Whoever goes by himself has had his try.
    mei.goBack();
    begin(qing);
    qing.goBack();
    EXPECT_EQ(paid().first, 1);
}

TEST_F(PracticeTeamTest, TheCaptainSendsAwayAndHandsOver) {
    EXPECT_EQ(triesRoom(qing, create(38)), msgno::SCENE_NOT_LEV);
    const Value room = create();
    triesRoom(qing, room);
    // None of these may remove anybody: qing is not the captain, and mei names a seat that doesn't
    // exist, her own, an empty one and one past the third. That the start still fails for want of
    // readiness shows qing in her seat.
    qing.say(protocolno::TEAM_TICK_PEOPLE, Value::list({1}));
    for (const int seat : {0, 1, 3, 4}) mei.say(protocolno::TEAM_TICK_PEOPLE, Value::list({seat}));
    EXPECT_EQ(mei.tries(protocolno::TEAM_START_FIGHT), msgno::TEAM_NOT_READY);
    // This change tells of qing's arrival. Unless it is read, the check below would see it in
    // place of her departure.
    mei.told(protocolno::TEAM_CHANGE);
    mei.say(protocolno::TEAM_TICK_PEOPLE, Value::list({2}));
    EXPECT_FALSE(qing.hear(protocolno::TEAM_LEVE_ROOM).isNothing());
    EXPECT_EQ(mei.told(protocolno::TEAM_CHANGE)["player_info"].length(), 1u);
    // Going to any open room must not lead her back to where she was sent away. By its number she
    // can still return, as the next step does.
    EXPECT_NE(qing.ask(protocolno::TEAM_INTO)["p"]["room_id"], room["room_id"]);

    triesRoom(qing, room);
    mei.ask(protocolno::TEAM_EXIT);
    // When the captain goes, the guest moves up to the first seat and takes over. After the last
    // one has left, the room is gone.
    EXPECT_EQ(qing.told(protocolno::TEAM_CHANGE)["player_info"][1]["common"].whole(), 1);
    qing.ask(protocolno::TEAM_EXIT);
    EXPECT_EQ(triesRoom(mei, room), msgno::TEAM_NOT_ROOM);
}

TEST_F(PracticeTeamTest, AResidentJoinsGetsReadyAndGoesToWhomHeStrikes) {
    create();
    EXPECT_EQ(mei.told(protocolno::TEAM_CHANGE)["player_info"].length(), 2u);
    EXPECT_EQ(mei.told(protocolno::TEAM_CHANGE_READY)["ready"][1]["state"].whole(), 1);
    mei.say(protocolno::TEAM_START_FIGHT);
    mei.arrive();
    EXPECT_EQ(mei.company(), 1u);
    const Value wave = mei.wave();
    const double place = mei.told(protocolno::COMMON_SYNC_DATA)["move_player"][1][2].number();
    const Value struck = mei.told(protocolno::COMMON_MONSTER_HP)[1];
    // Finds the struck monster by its id in the wave, to compare its health and place.
    for (const auto& [_, monster] : wave.entries()) {
        if (monster[1] != struck[1]) continue;
        EXPECT_LT(struck[2].number(), monster[3].number());
        // The place of the monster is multiplied by 20 to compare it with that of the resident: 50
        // would stand for 1000, and he may be anywhere from 800 to 1200.
        EXPECT_NEAR(place, 20 * monster[4].number(), 200);
    }
}

TEST_F(PracticeTeamTest, WhoeverChangesHisRoomLeavesTheOtherToAResident) {
    triesRoom(qing, create());
    // Each call reads the next change of the room. The three calls thus see qing's arrival, her
    // departure and the resident who takes the seat.
    const auto people = [&] { return mei.told(protocolno::TEAM_CHANGE)["player_info"].length(); };
    EXPECT_EQ(people(), 2u);
    pass(server, 4);
    // Residents' rooms stand below hers.
    const Value next = qing.ask(protocolno::TEAM_SHOW, Value::list({2, 2}))["p"][1];
    EXPECT_EQ(triesRoom(qing, next), msgno::SUCCESS);
    EXPECT_EQ(people(), 1u);
    EXPECT_EQ(people(), 2u);
}

TEST_F(PracticeTeamTest, NoResidentSitsInTwoRooms) {
    Adventurer hero(server, 100);
    const auto& rooms = server.shared<Hall>().rooms();
    for (int time = 0; time < 10; ++time) {
        // Only a few have come as far as the last dungeons.
        hero.ask(protocolno::TEAM_CREATE, Value::list({70, 5}));
        pass(server, 4);
        for (const std::int64_t id : Residents::all()) {
            // Seat 0 means that he is not in the room.
            const auto hasHim = [id](const Room& room) { return room.seatOf(id) != 0; };
            EXPECT_LE(std::ranges::count_if(rooms, hasHim), 1) << id;
        }
    }
}

TEST_F(PracticeTeamTest, AResidentMakesWayForTheThirdFriendAndForNobodyElse) {
    const Value room = create();
    mei.told(protocolno::TEAM_CHANGE);
    mei.told(protocolno::TEAM_CHANGE_READY);
    // The resident has come and is ready by now. Qing takes the third seat, so all are filled.
    ASSERT_EQ(triesRoom(qing, room), msgno::SUCCESS);
    EXPECT_EQ(mei.told(protocolno::TEAM_CHANGE)["player_info"].length(), 3u);

    Adventurer novice(server, 20);
    // The level is checked before the seats, or the answer would be that the room is full.
    EXPECT_EQ(triesRoom(novice, room), msgno::SCENE_NOT_LEV);
    Adventurer fang(server, 37);
    const auto people = [&] {
        return fang.ask(protocolno::TEAM_SHOW, Value::list({1, 1}))["p"][1]["n_people"].whole();
    };
    EXPECT_EQ(people(), 2) << "or he would not try";

    // The resident's seat goes to fang, so the team stays at three: he becomes second and qing
    // remains third. With three players nobody is left to give way, and the next one finds it
    // full.
    ASSERT_EQ(fang.ask(protocolno::TEAM_INTO)["p"]["room_id"], room["room_id"]);
    const Value team = mei.told(protocolno::TEAM_CHANGE)["player_info"];
    ASSERT_EQ(team.length(), 3u);
    EXPECT_EQ(team[2]["name"], fang.name());
    EXPECT_EQ(team[3]["name"], qing.name());
    EXPECT_EQ(people(), 3);
    Adventurer late(server, 38);
    EXPECT_EQ(triesRoom(late, room), msgno::TEAM_ROOM_FULL);
}

TEST_F(PracticeTeamTest, ATeamThatIsLeftAloneGetsOnInEachDungeonButPlayersSetThePace) {
    int kills = 0;
    // Looks at each message on its way out and passes it on unchanged. A monster whose health is
    // told as 0 counts as killed.
    server.setCourier([&](const Value& message) -> std::vector<Server::Delivery> {
        const bool isHp = message["m"].whole() == protocolno::COMMON_MONSTER_HP;
        if (isHp && message["p"][1][2].number() == 0) ++kills;
        return {{message}};
    });
    for (const game::TeamdataRow* dungeon : server.tables().TB_teamdata.inOrder()) {
        for (const int mates : {1, 2}) {
            SCOPED_TRACE(dungeon->gamecopyname + " with " + std::to_string(mates));
            Adventurer idler(server, dungeon->fubenlv);
            // The fight is begun directly, without a room, with one or two residents beside a hero
            // who does nothing after arriving. The pointer made here ends with the statement.
            std::make_shared<TeamFight>(server, *dungeon)
                ->begin({server.playing(idler.id)},
                        server.shared<Residents>().draw(mates, dungeon->fubenlv));
            idler.arrive();
            // The count starts once the hero is there. In the minute that follows the residents
            // must get on, but not clear so much that nothing is left for a player.
            kills = 0;
            pass(server, 60);
            EXPECT_GE(kills, 4);
            EXPECT_LE(kills, 16);
        }
    }
}

TEST_F(PracticeTeamTest, ResidentsKeepRoomsAndStartWhenAllAreReady) {
    const std::int64_t rooms = qing.ask(protocolno::TEAM_SHOW_NUM)["p"]["team_num"].whole();
    EXPECT_GT(rooms, 6);
    // The range is wider than the number of rooms, and the list is no longer than that number.
    EXPECT_EQ(qing.ask(protocolno::TEAM_SHOW, Value::list({1, 20}))["p"].length(), rooms);
    const Value room = qing.ask(protocolno::TEAM_INTO)["p"];
    // A seat after the first means that she has joined a room and not been given one of her own.
    // It waits for her: the game doesn't start before she is ready.
    EXPECT_GT(room["p_seat"].whole(), 1);
    EXPECT_TRUE(qing.hear(protocolno::COMMON_ENTER_GAME).isNothing());
    qing.ask(protocolno::TEAM_READY_ROOM, Value::list({1}));
    EXPECT_EQ(qing.arrive(), server.tables().TB_teamdata.find(whole(room["fb_id"]))->levelID[0]);
    EXPECT_EQ(triesRoom(mei, room), msgno::TEAM_NOT_ROOM);
    // The room that started can't be joined any more, yet the number is the same, so another has
    // taken its place.
    EXPECT_EQ(mei.ask(protocolno::TEAM_SHOW_NUM)["p"]["team_num"].whole(), rooms);

    // Where two of them sit, he is the third, and nobody makes way for his friend.
    Adventurer fang(server, 100);
    Adventurer friendOfFang(server, 101);
    int full = 0;
    const Value list = fang.ask(protocolno::TEAM_SHOW, Value::list({1, 20}))["p"];
    for (const auto& [_, line] : list.entries()) {
        const Value number = Value::list({line["room_id"]});
        const Value joined = fang.ask(protocolno::TEAM_FIND_ROOM, number)["p"];
        // Fang goes through the listed rooms one after the other; those that still have a seat
        // after he has joined tell nothing about making way.
        if (joined["player_info"].length() < 3) continue;
        ++full;
        EXPECT_EQ(triesRoom(friendOfFang, joined), msgno::TEAM_ROOM_FULL);
    }
    // At least one room must have been full, or the check in the loop would not have run.
    EXPECT_GT(full, 0);
}

TEST_F(PracticeTeamTest, FriendsFindEachOthersRoomsBeforeThoseOfResidents) {
    const Value first = create()["room_id"];
    const Value second = qing.ask(protocolno::TEAM_CREATE, Value::list({35, 1}))["p"]["room_id"];
    // The positions count over the whole list, while the answer is numbered from 1 again: asking
    // for 2 to 2 gives the second room as entry 1.
    const auto listed = [&](int from, int to) {
        return qing.ask(protocolno::TEAM_SHOW, Value::list({from, to}))["p"];
    };
    EXPECT_EQ(listed(1, 20)[1]["room_id"], first);
    EXPECT_EQ(listed(2, 2)[1]["room_id"], second);
    EXPECT_GT(listed(1, 20).length(), 6u);
    // Higher dungeons are open to him.
    Adventurer fang(server, 60);
    // A player's room comes first even though he could go to a higher dungeon.
    EXPECT_EQ(fang.ask(protocolno::TEAM_INTO)["p"]["room_id"], first);
}

TEST_F(PracticeTeamTest, WhoeverJoinsAnyRoomGetsTheHighestDungeonOpenToHim) {
    // The last four crowd into the same dungeon.
    for (const int level : {36, 100, 60, 61, 62, 63}) {
        Adventurer hero(server, level);
        int highest = 0;
        for (const game::TeamdataRow& copy : server.tables().TB_teamdata) {
            // The greatest entry level that isn't above the hero's own. If the table had 35, 50
            // and 70, a hero of 60 would get 50.
            if (copy.fubenlv <= level) highest = std::max(highest, copy.fubenlv);
        }
        const Value room = hero.ask(protocolno::TEAM_INTO)["p"];
        EXPECT_EQ(server.tables().TB_teamdata.find(whole(room["fb_id"]))->fubenlv, highest);
    }
    Adventurer novice(server, 20);
    // Two ways to be refused: a level below the dungeons, and enough level but no energy left.
    EXPECT_EQ(novice.tries(protocolno::TEAM_INTO), msgno::SCENE_NOT_LEV);
    Adventurer tired(server, 70);
    tired.hold("energy", 0);
    EXPECT_EQ(tired.tries(protocolno::TEAM_INTO), msgno::SCENE_NOT_ENERGY);
}

}  // namespace practice

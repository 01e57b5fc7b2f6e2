/*
 * Plays duels for places on the ladder and checks what they change: places, points, tries,
 * records, quests, mail and the shop. A duel begins with a request for rivals, goes on with a
 * challenge to one of them and the arrival in the ring, and ends by a reported blow, a death, the
 * clock or flight. Asking for rivals comes first because a place that was not offered is refused.
 * Later tests run a second server whose company challenges the player by itself. Ladder values
 * count places from 1, and several tests rearrange them directly to reach a given standing.
 */
#include <memory>

#include "practice/arena/Ladder.h"
#include "practice/fight/Tries.h"
#include "practice/quests/Quests.h"
#include "src/rules/quests/QuestRules.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

constexpr int DuelTwice = 16020017;

// Members are built in the order of their declaration: the server needs the hour, and the
// adventurer needs the server.
class PracticeArenaTest : public testing::Test {
protected:
    // More than a query: it settles which rivals the role may challenge, so a test calls it before
    // a duel.
    static Value arenaOf(Adventurer& who) { return who.ask(protocolno::ARENA_RANDOM_PEOPLE)["p"]; }
    static int triesPlace(Adventurer& who, const Value& place) {
        return who.tries(protocolno::ARENA_FIGHT_PEOPLE, Value::table({{"ranking", place}}));
    }
    /// Gives the rival's record.
    static Value face(Adventurer& who, const Value& place) {
        // The duel is granted first, and the rival's data follow only once the arrival is
        // reported. Field 1 of his record is the id, 2 the name and 12 the skills.
        EXPECT_EQ(triesPlace(who, place), msgno::ARENA_FIGHT_SUC);
        who.arrive();
        const Value rival = who.told(protocolno::COMMON_SYNC_DATA)["add_player"][1];
        EXPECT_EQ(who.told(protocolno::COMMON_SCENE_ARENA_RIVAL)["rival"][1], rival[1]);
        return rival;
    }

    // Noon leaves the evening's payment still to come, so a test decides itself when to cross it.
    const game::Time noon = game::MkTime(2024, 5, 1, 12, 0, 0);
    Server server{{.tables = packagedTables(), .now = noon}};
    Adventurer mei{server, 30};
};

}  // namespace

TEST_F(PracticeArenaTest, TheWinnerTakesThePlace) {
    mei.accept(DuelTwice);
    const Value before = arenaOf(mei);
    ASSERT_EQ(before["people"].length(), 5u);
    // The first place is not among the five offered, so it is refused even though somebody holds
    // it.
    EXPECT_EQ(triesPlace(mei, 1), msgno::ARENA_NOT_RIVAL);
    const Value chosen = before["people"][1];
    const Value rival = face(mei, chosen["ranking"]);
    EXPECT_EQ(rival[2], chosen["player_name"]);
    EXPECT_GT(rival[12].length(), 0u);
    // The client has to load exactly the skills that the rival brings along.
    EXPECT_EQ(mei.needs["skill"], rival[12]);

    // The client reports the blow itself, and 1e9 is meant to be more than any rival can bear.
    mei.report(protocolno::COMMON_PLAYER_HURT, rival[1], 1e9);
    pass(server, 2);
    const Value result = mei.told(protocolno::COMMON_SCENE_ARENA_RESULT);
    EXPECT_TRUE(result["win"].flag());
    // The quest counts the duel by the time the result is told, before the winner has left the
    // ring.
    EXPECT_EQ(mei.record()["quests"][DuelTwice]["order"][1]["pkCount"].whole(), 1);
    mei.goBack();
    EXPECT_FALSE(mei.hear(protocolno::COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI).isNothing());

    const Value after = arenaOf(mei);
    const Value &was = before["player_info"], &is = after["player_info"];
    EXPECT_EQ(is["ranking"], chosen["ranking"]);
    EXPECT_EQ(is["h_ranking"], chosen["ranking"]);
    EXPECT_EQ(is["point"].whole(), was["point"].whole() + result["arena_point"].whole());
    // A victory uses up a try as well.
    EXPECT_EQ(is["c_times"].whole(), was["c_times"].whole() - 1);
    EXPECT_EQ(after["record"].length(), 1u);
    EXPECT_EQ(after["record"][1]["c_rank"], chosen["ranking"]);
    // The two have changed places: a list that begins at the winner's former place must begin with
    // the loser.
    const Value bottom = Value::table({{"upper", was["ranking"]}, {"lower", 999}});
    EXPECT_EQ(mei.ask(protocolno::ARENA_SHOW_LIST, bottom)["p"]["list"][1]["player_id"], rival[1]);
}

TEST_F(PracticeArenaTest, WhoeverLosesHisLineAfterTheLastBlowHasWon) {
    Value before, place;
    std::int64_t exp = 0;
    {
        // The end of this block takes the player away while his duel is still undecided.
        Adventurer qing(server, 31);
        before = arenaOf(qing);
        exp = qing.has("exp");
        place = before["people"][1]["ranking"];
        qing.report(protocolno::COMMON_PLAYER_HURT, face(qing, place)[1], 1e9);
        // One short step lets the server take in the blow. Without it the line could close before
        // the blow had counted.
        server.step(0.5);
    }
    pass(server, 3);
    // The same level brings back the same hero, so his place, points and experience can be
    // compared with those from before.
    Adventurer again(server, 31);
    const Value after = arenaOf(again);
    const game::ArenaFrewardRow& pay = *server.tables().TB_arena_freward.find(31);
    EXPECT_EQ(after["player_info"]["ranking"], place);
    EXPECT_EQ(after["player_info"]["point"].whole(),
              before["player_info"]["point"].whole() + pay.winDuelPoint);
    EXPECT_EQ(after["record"].length(), 1u);
    EXPECT_EQ(again.has("exp"), exp + pay.winExp);
}

TEST_F(PracticeArenaTest, DeathTheClockAndFlightAllLose) {
    const Value before = arenaOf(mei);
    const Value place = before["people"][1]["ranking"];
    face(mei, place);
    // First of the three ways to lose: his death.
    mei.suffer();
    pass(server, 2);
    EXPECT_FALSE(mei.told(protocolno::COMMON_SCENE_ARENA_RESULT)["win"].flag(true));
    mei.goBack();
    // A lost duel leaves the rival where he was, so the same place can be challenged without
    // asking again.
    face(mei, place);
    // A blow that does not kill, so that it is the clock that ends this duel.
    mei.suffer(1);
    pass(server, 180);
    EXPECT_FALSE(mei.told(protocolno::COMMON_SCENE_ARENA_RESULT)["win"].flag(true));
    mei.goBack();
    // Third way: he leaves the ring without a result. It still counts as a duel, which makes three
    // records in the end.
    face(mei, place);
    mei.goBack();
    const Value after = arenaOf(mei);
    EXPECT_EQ(after["player_info"]["ranking"], before["player_info"]["ranking"]);
    EXPECT_EQ(after["record"].length(), 3u);
}

TEST_F(PracticeArenaTest, WhoeverFleesFromTheDaysLastDuelIsAskedForNoOther) {
    Adventurer lan(server, 50);
    Role& role = *server.playing(lan.id);
    while (triesLeft(role, Tries::Arena) > 1) useTry(role, Tries::Arena);
    // One duel is already counted and another is missing, so the quest depends on the single try
    // that the loop has left.
    const Value fought = Value::list({Value::table({{"pkCount", 1}})});
    const Value entry = Value::table({{"state", game::QUEST_STATUS_INCOMPLETE}, {"order", fought}});
    role.keep("quests", Value::table({{DuelTwice, entry}}));
    // This duel takes the last try. While it runs it could still complete the quest, which is why
    // the quest survives the next check.
    face(lan, arenaOf(lan)["people"][1]["ranking"]);
    // This one may still count, whoever lets him into a guild meanwhile.
    role.keep("guild", Value::table({{"id", 1}}));
    beginGuildQuests(role);
    EXPECT_TRUE(role.kept("quests").has(DuelTwice));
    lan.goBack();
    // Flight brings no duel to the count and no try is left, so the quest could not be completed
    // today and is taken back.
    EXPECT_FALSE(role.kept("quests").has(DuelTwice));
}

TEST_F(PracticeArenaTest, APlayerCanBeBeatenInHisAbsence) {
    const Value place = arenaOf(mei)["player_info"]["ranking"];
    Adventurer qing(server, 31);
    // Called for its effect: Qing gets a place on the ladder, right below Mei's.
    arenaOf(qing);
    const Value rival = face(qing, place);
    EXPECT_EQ(rival[1].whole(), mei.id);
    qing.report(protocolno::COMMON_PLAYER_HURT, mei.id, 1e9);
    pass(server, 2);
    qing.hear(protocolno::COMMON_SCENE_ARENA_RESULT);
    // It is her likeness that fights. Mei herself stands elsewhere and must not hear of lost
    // health.
    EXPECT_TRUE(mei.hear(protocolno::COMMON_PLAYER_HP).isNothing());
    const Value record = arenaOf(mei)["record"][1];
    EXPECT_EQ(record["ch_from"].whole(), 2);
    // A negative rank tells of a fall to that place. If Mei held 500, Qing joined at 501, and
    // after the exchange the record reads -501.
    EXPECT_EQ(record["c_rank"].whole(), -(place.whole() + 1));
}

TEST_F(PracticeArenaTest, APlacePaysEveryEvening) {
    const std::int64_t points = arenaOf(mei)["player_info"]["point"].whole();
    EXPECT_TRUE(mei.hear(protocolno::MAIL_SEND_TO_PLAYER).isNothing());
    // Nine hours after noon it is 21:00, and the payment of the evening is due.
    server.setTime(noon + 9 * 3600);
    // His place is between 201 and 1000.
    const game::ArenaErewardRow& pay = *server.tables().TB_arena_ereward.find(9);
    EXPECT_EQ(mei.told(protocolno::MAIL_SEND_TO_PLAYER)["mail"]["money"].whole(), pay.money);
    EXPECT_EQ(arenaOf(mei)["player_info"]["point"].whole(), points + pay.duelPoint);
}

TEST_F(PracticeArenaTest, WhoeverWasAwayIsPaidForHisPlaceOfTheEvening) {
    std::string place;
    std::string letters;
    // The adventurer lives only as long as one call, so each visit ends with a departure. The
    // place is overwritten each time, while the letters add up.
    const auto visit = [&] {
        Adventurer qing(server, 40);
        place = arenaOf(qing)["player_info"]["ranking"].text();
        pass(server, 1);
        for (const auto& [id, letter] : qing.record()["mail"].entries())
            letters += letter["words"].text();
    };
    visit();
    // No time passes, but the server notices that the line is closed.
    server.step(0);
    ASSERT_EQ(server.rolesInPlay().size(), 1u) << "he has gone";
    // Kept now, because the second visit overwrites the place.
    const std::string ofTheEvening = "第" + place + "名";
    server.setTime(noon + 9 * 3600);
    pass(server, 1);
    Value& ladder = server.world().common("ladder");
    // He joined last and so stands at the end. After the payment he is exchanged with the first,
    // so that his place of the evening and his present one differ.
    const Value last = ladder[ladder.length()];
    ladder.set(ladder.length(), ladder[1]).set(1, last);
    visit();
    EXPECT_EQ(place, "1");
    EXPECT_NE(letters.find(ofTheEvening), std::string::npos) << letters;
}

TEST_F(PracticeArenaTest, ABandOfPlacesPaysOnceWhenSomebodyFirstRisesIntoIt) {
    arenaOf(mei);
    const std::size_t before = mei.record()["mail"].size();
    // Each pair is a place and the letters expected in all by then. 150 brings the first and 90
    // the second; 120 lies in a band already paid, and so does the return to 90.
    for (const auto& [place, letters] :
         {std::pair(150, 1u), {120, 1}, {90, 2}, {120, 2}, {90, 2}}) {
        Value& ladder = server.world().common("ladder");
        // Before each round she goes back to the end of the ladder, so every noted duel is a rise
        // from there.
        const int own = placeIn(ladderOf(server), mei.id);
        const Value last = ladder[ladder.length()];
        ladder.set(own, last).set(ladder.length(), mei.id);
        // The ladder is a plain sequence here and counts from 0: place 150 is element 149.
        noteDuel(*server.playing(mei.id), ladderOf(server)[place - 1], true);
        EXPECT_EQ(mei.record()["mail"].size(), before + letters) << place;
    }
}

TEST_F(PracticeArenaTest, TablesMayLeadAboveTheFirstPlaceAndKnowNoRing) {
    const ChangedTables tables;
    tables.write("data/TB_arena_random.txt", R"(
id | minRank | maxRank | onePosition | twoPosition | threePosition | fourPosition | fivePosition
1  | 1       | 1000    | -999        | -500        | -201          | -2           | -1)");
    tables.write("data/TB_arenalevel.txt", "id | gamecopyID | levelID\n1 | 18029030 | 18029030");
    // Offsets that lead above the first place yield nobody. Of the five, only the two nearest, -2
    // and -1, find a rival.
    Server other({.package = tables});
    Adventurer qing(other, 30);
    const Value people = arenaOf(qing)["people"];
    EXPECT_EQ(people.length(), 2u);
    // The rival was offered, yet without a ring in the tables the duel cannot be held.
    EXPECT_EQ(triesPlace(qing, people[1]["ranking"]), msgno::SCENE_CLOSED);
}

TEST_F(PracticeArenaTest, NobodyFightsAnotherThanHeHasChosen) {
    const std::int64_t place = arenaOf(mei)["people"][1]["ranking"].whole();
    Value& ladder = server.world().common("ladder");
    const Value other = ladder[1];
    // Somebody else now stands on the chosen place. The choice holds for the person, so the
    // challenge is refused until the list is asked for anew.
    ladder.set(1, ladder[place]).set(place, other);
    EXPECT_EQ(triesPlace(mei, place), msgno::ARENA_NOT_RIVAL);
    arenaOf(mei);
    EXPECT_EQ(triesPlace(mei, place), msgno::ARENA_FIGHT_SUC);
}

namespace {

/// Lan's company challenges her.
class ChallengedTest : public PracticeArenaTest {
protected:
    void SetUp() override { enter(); }
    // The new adventurer is built before the old one is dropped. Whoever wants her to leave first
    // must reset the pointer and step the server.
    void enter() { lan = std::make_unique<Adventurer>(lively, 40); }
    // Puts her on that place by exchange. Asking for the arena comes first, since without it she
    // has no place to give in return.
    void stand(int place) {
        arenaOf(*lan);
        lively.step(1);
        Value& ladder = lively.world().common("ladder");
        const Value other = ladder[place];
        // Her old place is looked up before her id is written to the new one; the other way round
        // she would be found twice.
        ladder.set(placeOf(*lan), other).set(place, lan->id);
    }
    // Gives 0 for somebody who is not on the ladder.
    int placeOf(const Adventurer& who) { return placeIn(ladderOf(lively), who.id); }
    // The clock jumps, and the step after it lets the server act on the new hour.
    void letPass(game::Time hours) {
        lively.setTime(lively.calendar().now() + hours * 3600);
        lively.step(1);
    }
    Value records() { return lan->record()["arena"]["record"]; }

    // Declared before the adventurer, so that she is destroyed while her server still exists.
    Server lively{{.tables = packagedTables(), .smallTalk = true, .now = noon}};
    std::unique_ptr<Adventurer> lan;
};

}  // namespace

TEST_F(ChallengedTest, WhoeverStandsTooHighLosesLittleInANight) {
    stand(20);
    // Eleven hours, one at a time, give the company many occasions; still only one defeat may come
    // of them.
    for (int hour = 0; hour < 11; ++hour) letPass(1);
    const int place = placeOf(*lan);
    EXPECT_GT(place, 20);
    EXPECT_LE(place, 25);
    ASSERT_EQ(records().length(), 1u);
    const Value record = records()[1];
    EXPECT_EQ(record["ch_from"].whole(), 2);
    EXPECT_EQ(record["common"].whole(), 0);
    // The new place with a minus sign: after a fall from 20 to 23 it would be -23.
    EXPECT_EQ(record["c_rank"].whole(), -place);
    EXPECT_EQ(lan->told(protocolno::CHAT_PRIVATE_PUBLISH)["name"], record["player_name"]);
}

TEST_F(ChallengedTest, TheStrongerOneKeepsHisPlace) {
    stand(150);
    for (int visit = 0; visit < 5; ++visit) letPass(2);
    EXPECT_EQ(placeOf(*lan), 150);
    // Each of the five visits brings a challenge, as a defence won does not keep the next one
    // away. Rank 0 in the record means that no place was lost.
    ASSERT_EQ(records().length(), 5u);
    EXPECT_EQ(records()[5]["common"].whole(), 1);
    EXPECT_EQ(records()[5]["c_rank"].whole(), 0);
}

TEST_F(ChallengedTest, WhoeverWasAwayIsChallengedOnceAndPaidForThePlaceThatHeHad) {
    stand(20);
    // One day or 150 make no difference: a single challenge waits for her, not one for each day.
    for (const int days : {1, 150}) {
        // Read before she leaves, because the challenge may cost her the place for which the
        // letter pays.
        const std::string place = std::to_string(placeOf(*lan));
        const std::size_t before = records().length();
        lan.reset();
        lively.step(0);
        ASSERT_TRUE(lively.rolesInPlay().empty());
        letPass(days * 24);
        enter();
        EXPECT_EQ(records().length(), before + 1);
        std::string letters;
        for (const auto& [id, letter] : lan->record()["mail"].entries())
            letters += letter["words"].text();
        EXPECT_NE(letters.find("第" + place + "名"), std::string::npos) << letters;
    }
}

TEST_F(ChallengedTest, NobodyIsChallengedDuringHisOwnDuelOrWithoutHavingBeenThere) {
    stand(20);
    // As long as this duel lasts, two hours go by without a challenge.
    face(*lan, arenaOf(*lan)["people"][1]["ranking"]);
    letPass(2);
    EXPECT_EQ(records().length(), 0u);
    lan->goBack();
    letPass(2);
    // Her own flight is the first record, and the challenge that follows it the second.
    ASSERT_EQ(records().length(), 2u);
    EXPECT_EQ(records()[2]["ch_from"].whole(), 2);

    // He never asks for the arena, so he gets neither a record nor a place to be challenged for.
    Adventurer zhu(lively, 45);
    letPass(2);
    EXPECT_FALSE(zhu.record().has("arena"));
    EXPECT_EQ(placeOf(zhu), 0);
}

TEST_F(PracticeArenaTest, TheNewGoodsThatHeHasPaidForStay) {
    const Value before = mei.ask(protocolno::ARENA_SHOW_SHOP)["p"]["shop"];
    const Value after = mei.ask(protocolno::ARENA_RE_SHOP)["p"]["shop"];
    EXPECT_FALSE(after == before);
    // Showing the shop again must not draw other goods than those just renewed.
    EXPECT_EQ(mei.ask(protocolno::ARENA_SHOW_SHOP)["p"]["shop"], after);
}

TEST_F(PracticeArenaTest, NobodyPaysPointsForABookAfterTheLastLevel) {
    Adventurer master(server, 130);
    arenaOf(master);
    // The shop has to exist in her record before a seat in it can be replaced.
    master.ask(protocolno::ARENA_SHOW_SHOP);
    const Value book = Value::table({{"item_id", 14000009}, {"num", 1}, {"price", 600}});
    master.record().at("arena").at("shop").set(1, book);
    const Value order = Value::table({{"seat_id", 1}});
    EXPECT_EQ(master.tries(protocolno::ARENA_BUY_SHOP, order), msgno::GROWTH_AT_TOP);
    // With the experience back at 0 there is room to grow, and the same order succeeds. The
    // refusal has therefore left the book on its seat.
    master.record().at("basic").set("exp", 0);
    EXPECT_EQ(master.tries(protocolno::ARENA_BUY_SHOP, order), msgno::ARENA_BUY_SHOP_SUC);
}

}  // namespace practice

/*
 * Checks which daily or guild quest a role is given, and when one he holds is exchanged. roundsOf
 * lists what he can do now, drawRound picks from that with stars, and offerRound puts the result
 * among his quests. Noted deeds, submitting, paying for another and the change of date lead to new
 * choices. Most tests write the role's quests, guild, tries or dungeons directly, trigger one of
 * these and read the quests again. The "ring" tells how far he is in the day's rounds, and "star"
 * must not drop in an exchange.
 */
#include "practice/bag/Belongings.h"
#include "practice/fight/Tries.h"
#include "practice/quests/Quests.h"
#include "practice/quests/Rounds.h"
#include "src/rules/quests/QuestRules.h"
#include "tests/practice/Client.h"
#include "tests/support/Packaged.h"

namespace practice {
namespace {

constexpr int SweepTheTemple = 16020007;
constexpr int DuelTwice = 16020017;
constexpr int LearnASkill = 16020018;
constexpr int DuelForTheGuild = 16010104;

class RoundsTest : public testing::Test {
protected:
    Role& enter(int level) { return *server.playing(mei.enterAsHero(level)); }
    // The ring is 3 so that an exchanged quest which keeps its place can be told from one that
    // starts again at 0 or 1.
    static Value entry(int state, int stars) {
        return Value::table({{"state", state}, {"star", stars}, {"ring", 3}});
    }
    /// The one of that type which he has.
    int roundOf(Role& role, int type) {
        // Gives 0 if he holds none of that type, which also ends the loop that hands in a day's
        // quests.
        for (const auto& [id, held] : role.kept("quests").entries()) {
            const int quest = game::whole(id);
            if (server.tables().TB_plotQuest.find(quest)->questType == type) return quest;
        }
        return 0;
    }
    /// Nothing is left to learn, and nobody to fight today.
    void exhaust(Role& role) const {
        Value skills;
        // A row's id holds the skill and its level: 12305 would be level 5 of skill 12300. Going
        // up by id, later levels overwrite earlier ones, so the highest remains.
        for (const game::SkillLevRow* row : server.tables().TB_skill_lev.byId()) {
            skills.set(row->id / 100 * 100, row->id % 100);
        }
        role.keep("skills", skills);
        // "tries" counts what has been used, not what is left, so 100 is meant to exceed a day's
        // allowance.
        role.keep("tries", Value::table({{static_cast<int>(Tries::Arena), 100}}));
    }

    Server server{{.tables = packagedTables()}};
    Client mei{server};
};

TEST_F(RoundsTest, AGuildsQuestsHaveStarsFromTheFirstLevelOn) {
    Role& role = enter(27);
    role.keep("guild", Value::table({{"id", 1}}));
    const Rounds rounds = roundsOf(role, game::TASK_TYEP_GUILD);
    ASSERT_FALSE(rounds.choices.empty());
    std::int64_t most = 0;
    // Stars are drawn by chance, so one draw of the 50 with more than one star is enough.
    for (int draw = 0; draw < 50; ++draw) {
        most = std::max(most, drawRound(role, rounds, 0).second["star"].whole());
    }
    EXPECT_GT(most, 1);
}

TEST_F(RoundsTest, WhoLeavesHisGuildIsPaidForWhatHeHasFinished) {
    Role& role = enter(27);
    role.keep("guild", Value::table({{"id", 1}}));
    // Picked while he is still a member. The guild is cleared before endGuildQuests runs, as it is
    // for someone who has just left.
    const int errand = roundsOf(role, game::TASK_TYEP_GUILD).choices.front();
    role.keep("guild", {});
    // Leaves the errand as his only quest, so the money gained can come from nothing else. The
    // quest must go in either state; only a finished one pays.
    const auto paidFor = [&](int state) {
        const std::int64_t before = role.kept("basic")["money"].whole();
        role.keep("quests", Value::table({{errand, entry(state, 1)}}));
        endGuildQuests(role);
        EXPECT_FALSE(role.kept("quests").has(errand));
        return role.kept("basic")["money"].whole() - before;
    };
    EXPECT_GT(paidFor(game::QUEST_STATUS_COMPLETE), 0);
    EXPECT_EQ(paidFor(game::QUEST_STATUS_INCOMPLETE), 0);
}

TEST_F(RoundsTest, WhoChangesHisGuildLosesNoRound) {
    Role& role = enter(27);
    // Leaves, joins another guild and gives back only what joining added. Quests he still held
    // without a guild, such as daily ones, are left out of the comparison.
    const auto changeGuild = [&](int guild) {
        role.keep("guild", {});
        endGuildQuests(role);
        const Value alone = role.kept("quests");
        role.keep("guild", Value::table({{"id", guild}}));
        beginGuildQuests(role);
        Value offered;
        for (const auto& [id, held] : role.kept("quests").entries()) {
            if (!alone.has(id)) offered.set(id, held);
        }
        return offered;
    };
    const Value first = changeGuild(1);
    ASSERT_EQ(first.size(), 1u);
    // The whole entry is compared, so moving from guild to guild can't draw another quest, better
    // stars or another ring.
    for (int guild = 2; guild < 8; ++guild) EXPECT_EQ(changeGuild(guild), first);

    const int id = game::whole(first.entries().front().first);
    role.keep("quests", role.kept("quests").set(id, entry(game::QUEST_STATUS_COMPLETE, 1)));
    const Value second = changeGuild(8);
    ASSERT_EQ(second.size(), 1u);
    // The finished quest has used up one round, so the next stands at 1. The 3 written by entry()
    // is not carried over.
    EXPECT_EQ(second.entries().front().second["ring"].whole(), 1);
}

TEST_F(RoundsTest, WhoeverHasLearnedEverythingIsNotAskedToLearn) {
    Role& role = enter(130);
    const auto isLesson = [&] {
        return std::ranges::count(roundsOf(role, game::TASK_TYEP_DAILY).choices, LearnASkill) > 0;
    };
    EXPECT_TRUE(isLesson());
    exhaust(role);
    EXPECT_FALSE(isLesson());

    // He has learned the last of it before he took the quest.
    role.keep("quests", Value::table({{LearnASkill, entry(game::QUEST_STATUS_AVAILABLE, 4)}}));
    // The deed comes when no skill is left, so the quest could never be finished. It is exchanged
    // for another with at least its 4 stars and in the same ring.
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::learnSkill});
    const Value quests = role.kept("quests");
    ASSERT_EQ(quests.size(), 1u);
    EXPECT_FALSE(quests.has(LearnASkill));
    EXPECT_GE(quests.entries().front().second["star"].whole(), 4);
    EXPECT_EQ(quests.entries().front().second["ring"].whole(), 3);
}

TEST_F(RoundsTest, NoQuestAsksForMoreDuelsThanTheDayHasLeft) {
    Role& role = enter(50);
    // Read before any duel is noted, so this is the full allowance. hold() stores what has been
    // used: with 15 a day and 2 left it writes 13.
    const int aDay = triesLeft(role, Tries::Arena);
    const auto hold = [&](int left, int fought) {
        role.keep("tries", Value::table({{static_cast<int>(Tries::Arena), aDay - left}}));
        const Value order = Value::list({Value::table({{"pkCount", fought}})});
        role.keep("quests",
                  Value::table(
                      {{DuelTwice, entry(game::QUEST_STATUS_INCOMPLETE, 2).set("order", order)}}));
    };
    // The quest needs two duels, so it stays if those fought and those left make two: 2 + 0 and 1
    // + 1 do, 1 + 0 and 0 + 1 don't. As a new choice it starts from nothing, so there only the
    // duels left count.
    for (const auto& [left, fought, isPossible] :
         {std::tuple(2, 0, true), {1, 0, false}, {1, 1, true}, {0, 1, false}}) {
        hold(left, fought);
        // A count of 0 adds no duel; it only makes the server look again at whether the quest can
        // still be done.
        noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::arena, .count = 0});
        EXPECT_EQ(role.kept("quests").size(), 1u);
        EXPECT_EQ(role.kept("quests").has(DuelTwice), isPossible) << left << fought;
        const std::vector<int> choices = roundsOf(role, game::TASK_TYEP_DAILY).choices;
        EXPECT_EQ(std::ranges::count(choices, DuelTwice), left >= 2 ? 1 : 0);
    }

    role.keep("guild", Value::table({{"id", 1}}));
    // The last case above left no duels for today, and that still holds here.
    role.keep("quests", Value::table({{DuelForTheGuild, entry(game::QUEST_STATUS_AVAILABLE, 2)}}));
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::arena, .count = 0});
    EXPECT_FALSE(role.kept("quests").has(DuelForTheGuild)) << "nor does a guild ask for one";
    role.keep("guild", {});

    // Midnight brings new ones.
    hold(0, 1);
    // With none left the quest would be exchanged, so the tries must be renewed before it is
    // judged. Then it stays, along with the duel already fought.
    server.setTime(server.calendar().now() + game::SecondsOfDay);
    server.step(1);
    EXPECT_EQ(role.kept("quests")[DuelTwice]["order"][1]["pkCount"].whole(), 1);
}

TEST_F(RoundsTest, AQuestLeadsOnlyToADungeonWhoseEndIsKnownAndEveryLevelHasOne) {
    Role& role = enter(40);
    const int temple = server.tables().TB_plotQuest.find(SweepTheTemple)->follow;
    const Value held = Value::table({{SweepTheTemple, entry(game::QUEST_STATUS_INCOMPLETE, 4)}});
    Value quests = held;
    offerRound(role, game::TASK_TYEP_DAILY, quests);
    // A quest that can still be done is left as it is, not drawn again.
    EXPECT_EQ(quests, held);

    // Setting nothing for the dungeon takes it away from him, so the quest that leads there has to
    // be exchanged.
    role.keep("copies", role.kept("copies").set(temple, {}));
    offerRound(role, game::TASK_TYEP_DAILY, quests);
    ASSERT_EQ(quests.size(), 1u);
    EXPECT_FALSE(quests.has(SweepTheTemple));
    EXPECT_GE(quests.entries().front().second["star"].whole(), 4);
    EXPECT_EQ(quests.entries().front().second["ring"].whole(), 3);

    // The poorest case: no dungeons, no skills to learn and no duels. Even so, each level in the
    // table must have something to offer.
    role.keep("copies", {});
    exhaust(role);
    for (const game::DailyQuestRow* row : server.tables().TB_dailyQuest.byId()) {
        // A level begins at the experience that ends the one before it, so for level 40 the row
        // 10001039 is read.
        const auto* before = server.tables().TB_player_lev.find(10001000 + row->lev - 1);
        role.keep("basic", role.kept("basic").set("exp", before->up_exp));
        ASSERT_EQ(role.level(), row->lev);
        EXPECT_FALSE(roundsOf(role, game::TASK_TYEP_DAILY).choices.empty()) << row->lev;
    }
}

TEST_F(RoundsTest, TheSameIsNotAskedTwiceRunningUnlessThereIsNothingElse) {
    Role& role = enter(40);
    role.keep("guild", Value::table({{"id", 1}}));
    beginGuildQuests(role);
    const auto handIn = [&](int id) {
        const Value done = entry(game::QUEST_STATUS_COMPLETE, 1).set("ring", 0);
        role.keep("quests", role.kept("quests").set(id, done));
        mei.ask(protocolno::QUEST_SUBMIT, Value::list({id}));
    };
    for (const int type : {game::TASK_TYEP_DAILY, game::TASK_TYEP_GUILD}) {
        for (int day = 0; day < 8; ++day) {
            // Hands in quest after quest until submitting one brings no other of that type.
            while (const int id = roundOf(role, type)) {
                handIn(id);
                EXPECT_NE(roundOf(role, type), id);
            }
            // The last quest handed in is remembered past midnight, so the new day can't open with
            // it either.
            const int last = game::whole(role.kept("questLog")["lastRound"][type]);
            server.setTime(server.calendar().now() + game::SecondsOfDay);
            server.step(1);
            EXPECT_NE(roundOf(role, type), last);
            EXPECT_TRUE(mei.hear(protocolno::QUEST_QUERY_LIST)["p"].has(roundOf(role, type)))
                << "midnight brings new ones";
        }
    }

    role.keep("copies", {});
    exhaust(role);
    // With dungeons, skills and duels gone, this is all he can be asked. Handing it in must bring
    // it again, not leave him without one.
    const int only = roundsOf(role, game::TASK_TYEP_DAILY).choices.front();
    role.keep("quests", Value::table());
    handIn(only);
    EXPECT_EQ(roundOf(role, game::TASK_TYEP_DAILY), only);
}

TEST_F(RoundsTest, WhatNobodyHasBegunIsTheNextDaysFirstUnlessItIsATenth) {
    Role& role = enter(40);
    // Rings count from 0, so 9 is the tenth. An untouched quest in ring 6 becomes ring 0 of the
    // new day; the tenth, or one already begun, keeps its ring.
    for (const auto& [state, ring, next] : {std::tuple(game::QUEST_STATUS_AVAILABLE, 6, 0),
                                            {game::QUEST_STATUS_AVAILABLE, 9, 9},
                                            {game::QUEST_STATUS_INCOMPLETE, 6, 6}}) {
        role.keep("quests",
                  Value::table({{SweepTheTemple, Value(entry(state, 4)).set("ring", ring)}}));
        server.setTime(server.calendar().now() + game::SecondsOfDay);
        server.step(1);
        const Value held = role.kept("quests")[SweepTheTemple];
        EXPECT_EQ(held["ring"].whole(), next);
        EXPECT_EQ(held["star"].whole(), 4);
        Value quests;
        offerRound(role, game::TASK_TYEP_DAILY, quests);
        // Offering to an empty list shows how many of today's rounds are taken. A quest moved to
        // ring 0 is today's first, so the next gets 1; one that kept its old ring takes none, and
        // the next gets 0.
        EXPECT_EQ(quests.entries().front().second["ring"].whole(), next == 0 ? 1 : 0)
            << "yesterday's is none of today's";
    }
}

TEST_F(RoundsTest, WhoeverPaysForAnotherQuestNeitherLosesStarsNorGetsTheSame) {
    Role& role = enter(40);
    const auto ingots = [&] { return role.kept("basic")["gold"].whole(); };
    const auto draw = [&](int state, int stars) {
        role.keep("quests", Value::table({{SweepTheTemple, entry(state, stars)}}));
        return mei.ask(protocolno::QUEST_FRESH, Value::list({SweepTheTemple}))["p"];
    };
    // Repeated because the draws are random. A finished quest stays the same and may only gain
    // stars, while an unfinished one gives way to another with no fewer.
    for (int time = 0; time < 20; ++time) {
        const Value done = draw(game::QUEST_STATUS_COMPLETE, 4);
        EXPECT_GE(done[SweepTheTemple]["star"].whole(), 4);
        const Value another = draw(game::QUEST_STATUS_INCOMPLETE, 3);
        ASSERT_EQ(another.size(), 1u);
        EXPECT_FALSE(another.has(SweepTheTemple));
        EXPECT_GE(another.entries().front().second["star"].whole(), 3);
    }
    const auto before = ingots();
    // A finished quest with the most stars can't get better, so the request is turned down and
    // costs no ingots.
    EXPECT_TRUE(draw(game::QUEST_STATUS_COMPLETE, game::MostQuestStars).isNothing());
    EXPECT_EQ(ingots(), before);

    // What he has just done he may get, for it may be the only one that he still can do.
    const Rounds rounds = roundsOf(role, game::TASK_TYEP_DAILY);
    ASSERT_GT(rounds.choices.size(), 2u);
    // Recorded as the last one handed in, which would keep it from following itself after a
    // submission. Paying for another quest has no such bar; it only rules out the one he holds.
    const int last = rounds.choices.back();
    role.keep("questLog",
              role.kept("questLog").set("lastRound", Value::table({{rounds.type, last}})));
    bool isDrawn = false;
    for (int time = 0; time < 50; ++time)
        isDrawn = isDrawn || draw(game::QUEST_STATUS_AVAILABLE, 1).has(last);
    EXPECT_TRUE(isDrawn);
}

TEST_F(RoundsTest, WhoeverHasEatenForAQuestKeepsTheRestAndTheStoryPaysOnlyOnce) {
    constexpr int EatBuns = 16010005, Bun = 14000001;
    Role& role = enter(20);
    role.keep("quests", Value::table({{EatBuns, entry(game::QUEST_STATUS_COMPLETE, 0)}}));
    role.keep("bag", Value::list({Value::list({Bun, 5, 0, 0, 0})}));
    // Asks for the reward once or doubled. Doubling is refused for this quest and leaves it in
    // place, so the plain request after it still succeeds.
    const auto submit = [&](int isDouble) {
        return mei.ask(protocolno::QUEST_SUBMIT, Value::list({EatBuns, isDouble}))["r"].whole();
    };
    EXPECT_EQ(submit(1), msgno::FAILED);
    EXPECT_EQ(submit(0), msgno::QUEST_SUBMIT_SUC);
    int paid = 0;
    // The reward may itself contain buns, so these are added to the 5 he must keep.
    for (const game::ProfessionItem& item : server.tables().TB_plotQuest.find(EatBuns)->itemReward)
        if (item.id == Bun) paid += item.count;
    EXPECT_EQ(Belongings(role).count(Bun), 5 + paid);
}

TEST(PracticeRoundsTest, AnUpdatesNewQuestsAreOfferedOnTheSameDay) {
    constexpr int NewQuest = 16999001;
    // A copy of his server's own, since the row added below must not reach the tables that other
    // tests share.
    const auto tables = std::make_shared<game::Tables>(*packagedTables());
    Server server({.tables = tables});
    Client(server).enterAs("小梅");
    // The server holds the same tables object, so it has the new row at once. Entering again on
    // the same day must then offer the quest.
    tables->TB_plotQuest.read(std::to_string(NewQuest) + "\n    questType: side");
    Client again(server);
    again.enterAs("小梅");
    EXPECT_TRUE(again.hear(protocolno::QUEST_QUERY_LIST)["p"].has(NewQuest));
}

TEST(PracticeRoundsTest, OneQuestMayBeListedSeveralTimes) {
    const auto tables = std::make_shared<game::Tables>(*packagedTables());
    Server server({.tables = tables});
    Client mei(server);
    Role& role = *server.playing(mei.enterAsHero(40));
    const std::vector<int> possible = roundsOf(role, game::TASK_TYEP_DAILY).choices;
    const int often = possible.front();
    const int once = possible.back();
    // First all six places hold the same quest, so it must follow itself. Then five hold it and
    // one holds another: that one must come, however often the first is listed.
    for (const int sixth : {often, once}) {
        std::string row = "40\n    quest_list: " + std::to_string(sixth);
        for (int place = 0; place < 5; ++place) row += ", " + std::to_string(often);
        // read() gives back its complaints; an empty list means that the row for level 40 was
        // taken over.
        ASSERT_EQ(tables->TB_dailyQuest.read(row), std::vector<std::string>());

        const Value done = Value::table({{"state", game::QUEST_STATUS_COMPLETE}, {"star", 1}});
        role.keep("quests", Value::table({{often, done}}));
        mei.ask(protocolno::QUEST_SUBMIT, Value::list({often}));
        EXPECT_TRUE(role.kept("quests").has(sixth));

        // The same must hold when he pays for another quest instead of handing one in.
        const Value open = Value::table({{"state", game::QUEST_STATUS_AVAILABLE}, {"star", 1}});
        role.keep("quests", Value::table({{often, open}}));
        EXPECT_TRUE(mei.ask(protocolno::QUEST_FRESH, Value::list({often}))["p"].has(sixth));
    }
}

}  // namespace
}  // namespace practice

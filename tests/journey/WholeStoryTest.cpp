/*
 * Plays the game from the creation of a hero through the chapters of the story, once for each of
 * three tempers, and then judges the run. `Traveller` does the playing and keeps a `Diary`; the
 * checks read that diary and the live services of the finished game, so they have to run while the
 * `PracticeGame` still exists. A player who gets stuck fails the test at once, and the checks are
 * left out.
 */
#include <gtest/gtest.h>

#include <iostream>

#include "engine/base/Random.h"
#include "engine/play/Seen.h"
#include "src/state/bag/DTBag.h"
#include "src/state/social/CacheMail.h"
#include "tests/journey/Pastimes.h"
#include "tests/journey/Sight.h"
#include "tests/journey/Traveller.h"
#include "tests/support/HeardLog.h"
#include "tests/support/Packaged.h"

namespace journey {
namespace {

/// Their chapter belongs to no story.
constexpr int FirstFights = 18100000;

// Both limits include their own value: 45 minutes and 3 deaths still pass. The checks don't abort,
// so one run names each chapter that breaks a limit.
void expectNoBoredom(const Diary& diary) {
    for (const Diary::Chapter& chapter : diary.chapters()) {
        SCOPED_TRACE(chapter.name);
        EXPECT_LE(chapter.minutes, 45);
        EXPECT_LE(chapter.deaths, 3);
    }
}

// What was unlocked in minute 30 has to be used by minute 40. An unlock that was not used counts
// as used at infinity, which fails without a case of its own.
void expectUseForAll(const Diary& diary) {
    for (const Diary::Unlock& entry : diary.unlocks()) {
        EXPECT_LE(entry.usedInMinute.value_or(HUGE_VAL), entry.minute + 10) << entry.key;
    }
}

// The count must be exactly 1, so a pastime that was not unlocked fails just as one that was noted
// twice.
void expectAllWasTried(const Diary& diary) {
    for (const Pastime& pastime : pastimes()) {
        EXPECT_EQ(std::ranges::count(diary.unlocks(), pastime.key, &Diary::Unlock::key), 1)
            << pastime.key;
    }
}

// Slots count from 1. An empty one ends the check, before its item is looked up. At level 60 a
// piece of level 35 passes and one of level 34 fails.
void expectGearOfHisLevel() {
    constexpr int MostBehind = 25;
    for (int slot = 1; slot <= RoleRecord::DTROLE_BODY_GRID_COUNT; ++slot) {
        ASSERT_NE(role().getBodyItem(slot), nullptr) << "slot " << slot;
        EXPECT_GE(the<DTBag>().getLv(role().getBodyItemID(slot)), role().mLevel - MostBehind)
            << "slot " << slot;
    }
}

/// What the bag has no room for comes by mail.
void expectRoomForAllRewards() {
    for (const auto& [id, letter] : the<CacheMail>().getInstance()) {
        EXPECT_TRUE(letter.item.empty()) << letter.title;
    }
}

/// But for those that belong to the end of the story.
void expectNoSideQuestLeft() {
    // Needs a finished main quest, since `value()` throws without one. If the last has an accept
    // level of 80, a side quest of level 79 is overdue and one of level 80 is not, nor one that
    // names this last main quest as its condition.
    const int lastMainQuest = the<CacheTask>().getLastFinishedMainTaskId().value();
    const int lastLevel = the<Tables>().TB_plotQuest.find(lastMainQuest)->acceptLevel;
    for (const TaskEntry& quest : the<CacheTask>().getTasks()) {
        const PlotQuestRow& row = *the<Tables>().TB_plotQuest.find(quest.id);
        const bool isOverdue = row.questType == TASK_TYEP_BRANCH && row.acceptLevel < lastLevel &&
                               std::ranges::count(row.preQuestId, lastMainQuest) == 0;
        EXPECT_FALSE(isOverdue) << quest.id << " " << row.name;
    }
}

/// From an empty account to the end of the story. SEED=7 in the environment plays another game, and
/// MANNER=slow one with a server of that manner.
void playWholeStory(Temper temper) {
    const HeardLog log(HeardLog::WithoutDebug);
    const char* manner = std::getenv("MANNER");
    PracticeGame game({.tables = packagedTables(),
                       .firstFights = true,
                       .smallTalk = true,
                       .strollers = true,
                       .now = practice::Calendar::timeOf("2024-05-06 09:00:00"),
                       .manner = practice::Manner::all().at(manner ? manner : "usual")});
    const char* seed = std::getenv("SEED");
    // The game and the server draw from separate generators. Both get the seed, 1 unless SEED is
    // set, or a run could not be repeated.
    the<engine::Random>().seed(seed ? std::stoul(seed) : 1);
    game.server().chance().seed(seed ? std::stoul(seed) : 1);

    Traveller traveller(game, temper);
    const Diary& diary = traveller.diary();
    try {
        traveller.makeHero();
        for (const GamecharpterRow* chapter : the<Tables>().TB_gamecharpter.byId()) {
            if (chapter->charpterID < FirstFights) traveller.playChapter(chapter->charpterID);
        }
    } catch (const Stuck& stuck) {
        // `FAIL` returns from here, so no check below judges a half-played story.
        FAIL() << diary.lastDeeds() << stuck.what() << engine::whatIsShown() << '\n' << log.text();
    }
    std::cout << diary.tables();

    EXPECT_EQ(log.text(), "");
    expectNoBoredom(diary);
    expectGearOfHisLevel();
    if (temper != Temper::Hurried) expectNoSideQuestLeft();
    // The untidy player answers for rewards left in the mail instead, and is excused from using
    // and trying things.
    if (temper == Temper::Untidy) return expectRoomForAllRewards();
    expectUseForAll(diary);
    if (temper == Temper::Thorough) expectAllWasTried(diary);
}

TEST(WholeStoryLongTest, IsPlayedByAThoroughPlayer) {
    playWholeStory(Temper::Thorough);
}

TEST(WholeStoryLongTest, IsPlayedByAHurriedPlayer) {
    playWholeStory(Temper::Hurried);
}

TEST(WholeStoryLongTest, IsPlayedByAnUntidyPlayer) {
    playWholeStory(Temper::Untidy);
}

}  // namespace
}  // namespace journey

/*
 * Feeds `noteProgress` two kinds of progress and expects just the clear of the followed dungeon to
 * complete the quest.
 */
#include <gtest/gtest.h>

#include "practice/quests/Targets.h"
#include "src/rules/quests/QuestRules.h"

namespace practice {
namespace {

TEST(TargetsTest, ADungeonAgainstTheClockIsToBeWonOnce) {
    using Kind = game::QuestTarget::OrderTypeIs;
    game::PlotQuestRow quest;
    quest.follow = 18010001;
    game::QuestTarget& target = quest.target.emplace_back();
    target.orderType = Kind::clear;
    target.limitTime = 60;
    Value entry = Value::table();
    // Both calls share one entry, so a level wrongly counted here would already show in its state.
    noteProgress(quest, {.kind = Kind::reachLevel, .reached = 7}, entry);
    EXPECT_NE(entry["state"].whole(), game::QUEST_STATUS_COMPLETE) << "he has only taken it";
    noteProgress(quest, {.kind = Kind::clear, .subject = quest.follow}, entry);
    EXPECT_EQ(entry["state"].whole(), game::QUEST_STATUS_COMPLETE);
}

}  // namespace
}  // namespace practice

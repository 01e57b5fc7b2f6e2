#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "src/tables/Tables.h"

namespace game {

/// The kinds of quests, as the tables number them. Guild, elite and team quests are followed as one
/// kind.
enum TaskType : int {
    TASK_TYEP_NEW = 1,
    TASK_TYEP_MAIN = 2,
    TASK_TYEP_BRANCH = 3,
    TASK_TYEP_DAILY = 4,
    TASK_TYEP_GUILD = 5,
    TASK_TYEP_JIYIN = 6,
    TASK_TYEP_ZHUDUI = 7,
};

/// How far a quest has come, as the server numbers it.
enum QuestStatus : int {
    QUEST_STATUS_NONE = 0,
    /// The role's level is still too low.
    QUEST_STATUS_UNAVAILABLE = 1,
    QUEST_STATUS_AVAILABLE = 2,
    QUEST_STATUS_INCOMPLETE = 3,
    /// Done, but not handed in.
    QUEST_STATUS_COMPLETE = 4,
    QUEST_STATUS_FAILED = 5,
};

/// Of daily and guild quests.
constexpr int MostQuestStars = 5;

/// One line of a reward: so many of an item, or of what the word says. "gold" and "money" are
/// coins, "gold1" and "unbindedGold" ingots, "bindedGold" bound ingots; "exp", "honor" and
/// "viplevel" speak for themselves.
struct RewardPair {
    /// Empty for an item.
    std::string kind;
    int itemId = 0;
    std::int64_t amount = 0;

    bool operator==(const RewardPair&) const = default;
};

/// Who does a quest, and how well it was rolled.
struct QuestTaker {
    int level = 0;
    int profession = 0;
    /// Of daily and guild quests.
    int star = 0;
    int ring = 0;
};

/// What the quest brings. The server pays by the same rule that the client shows.
std::vector<RewardPair> questReward(const Tables& tables, int questId, const QuestTaker& taker);
/// Each star of a guild quest adds a fifth to its coins and experience, rounded up.
std::vector<RewardPair> withStarBonus(const PlotQuestRow& quest, int stars,
                                      std::vector<RewardPair> rewards);

/// "完成38级任务", and its name on a line below: for whoever sees locked what that quest unlocks.
std::string questAhead(const Tables& tables, int questId);
/// "60级开启", for whoever sees locked what that level unlocks.
std::string levelAhead(int level);

}  // namespace game

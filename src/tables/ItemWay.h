#pragma once

namespace game {

/// The kinds of places that an item's `fubenIdAdd` names as ways to obtain it.
enum class ItemWay {
    StoryLevel = 1,
    EliteLevel,
    WorldEvents,
    Synthesis,
    Labyrinth,
    DailyQuests,
    Lottery,
    Mall,
    Arena,
    WorldBosses,
    SignIn,
    TeamCopies,
    DailyGoals,
};

}  // namespace game

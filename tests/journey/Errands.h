#pragma once

#include <map>
#include <set>
#include <string>

#include "src/state/quests/CacheTask.h"
#include "tests/journey/Diary.h"
#include "tests/journey/Hands.h"

namespace journey {

struct Pastime;

/// Which quests the player cares for.
enum class Temper {
    /// Does each side quest as it comes.
    Thorough,
    /// Keeps to the story and the menu.
    Hurried,
    /// As thorough, but opens neither his bag nor his mail, and wears only what he is offered.
    Untidy,
};

/// What the player takes up next when he stands in town with nothing open: an entry of the menu
/// that is due, or a quest. He only sets out; what comes on the way is the `Traveller`'s.
class Errands {
public:
    Errands(Hands& hands, Diary& diary, Temper temper)
        : mHands(hands), mDiary(diary), mTemper(temper) {}

    void setOut();
    /// One thing that needs no walk: a quest to hand in or to accept, or an entry of the menu.
    /// False when nothing is due.
    bool putAffairsInOrder();

private:
    bool seeToMenu();
    bool isToHisTaste(const Pastime& pastime) const;
    /// Whoever runs short of stamina eats what he has been given.
    bool eat();
    /// One in that state which he cares for, beside the main quest.
    std::optional<game::TaskEntry> otherQuest(int state) const;
    void handIn(int questId);
    void choose(int questId);
    void pursue(const game::TaskEntry& quest);

    Hands& mHands;
    Diary& mDiary;
    const Temper mTemper;
    /// Every few levels he makes the round of the menu, and gives the quests that he has put off
    /// another try.
    int mLevelOfRound = 0;
    std::set<std::string> mVisited;
    std::set<int> mPutOff;
    /// The entries that he is done with.
    std::set<std::string> mDone;
    /// For each quest, how often he has gone for it without coming further.
    std::map<int, int> mVainTries;
    std::map<int, engine::Value> mProgress;
};

}  // namespace journey

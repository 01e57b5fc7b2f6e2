#pragma once

#include <string>

#include "tests/journey/Diary.h"
#include "tests/journey/Errands.h"
#include "tests/journey/Fighter.h"
#include "tests/journey/Hands.h"

namespace journey {

/// A player on his way through the story. He looks at the screen and answers whatever stands in
/// front: a cut-scene, the guide, a question, a window, a fight. Only when the town is quiet does
/// he think of his `Errands`.
class Traveller {
public:
    Traveller(PracticeGame& game, Temper temper)
        : mHands(game), mDiary(mHands), mFighter(mHands), mErrands(mHands, mDiary, temper) {}

    /// From the start of the game into his first fight.
    void makeHero();
    /// Until its last main quest is handed in and what that unlocks has been tried.
    void playChapter(int chapterId);

    /// One move each. False when the town is quiet, and when the guide asks for no tap.
    bool answerWhatComes();
    bool followGuide();

    Hands& hands() { return mHands; }
    Diary& diary() { return mDiary; }

private:
    void answerScreen(const std::string& screen);
    void enterDungeon(const std::string& button);
    bool staysQuiet();
    void watchForProgress();

    Hands mHands;
    Diary mDiary;
    Fighter mFighter;
    Errands mErrands;
    bool mWasInTown = true;
    /// The screen of the elite also opens when he comes back from them, and in a guide.
    bool mHasSetOut = false;
    std::int64_t mExperience = 0;
    double mLastProgress = 0;
};

}  // namespace journey

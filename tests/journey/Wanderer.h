#pragma once

#include <set>
#include <string>

#include "tests/journey/Mischief.h"
#include "tests/journey/RestlessPlayer.h"
#include "tests/journey/Traveller.h"

namespace journey {

/// A player who tries to bring the game down. Each outing begins with some sense, which gets him
/// somewhere: behind an entry of the menu, into a fight, on in the story. There he turns into the
/// `RestlessPlayer`, while the line plays its tricks and breaks. Afterwards the line is good, and
/// without closing the game he has to get back into a town that answers his taps.
class Wanderer {
public:
    Wanderer(PracticeGame& game, std::string account, std::uint64_t seed);

    /// There and back. `Stuck` when an error was trapped or there is no way back.
    void makeOuting();

    /// How long he has played, and the screens and kinds of scene that he has come across.
    std::string report() const;
    /// What he and the line have done last.
    std::string lastDeeds();

private:
    /// What each start of the game needs.
    void settleIn();
    void setOut();
    void followStory(double seconds);
    void openUnlisted();
    void logOut();
    void joinContest();
    void dawdle();
    void runRiot(int deeds);
    void fidget();
    void troubleLine();

    void comeHome();
    /// False when he is there.
    bool headForHome();
    bool logIn(const std::string& screen);
    bool doesTownAnswer();

    /// A plan may fail on such a line; only a trapped error ends the game.
    void attempt(const std::function<void()>& plan);
    void lookAround();
    bool happens(int percent) { return mChance.whole(1, 100) <= percent; }

    PracticeGame& mGame;
    const std::string mAccount;
    engine::Random mChance;
    Traveller mTraveller;
    Hands& mHands = mTraveller.hands();
    Diary& mDiary = mTraveller.diary();
    RestlessPlayer mRestless;
    Mischief mMischief;
    int mOutings = 0;
    /// He takes the entries of the menu, and the screens without one, in turn.
    std::size_t mNextPastime;
    std::size_t mNextUnlisted;
    std::set<std::string> mSeen;
    std::set<int> mSceneKinds;
};

}  // namespace journey

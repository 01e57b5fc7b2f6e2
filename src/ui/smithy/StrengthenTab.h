#pragma once

#include <optional>
#include <vector>

#include "src/ui/smithy/PieceChooser.h"
#include "src/ui/smithy/SlidingDetail.h"
#include "src/ui/smithy/Workbench.h"

namespace game {

/// The tab that raises the level of one piece with a stone. A failure puts the piece back to 0, so
/// every attempt, above all an automatic one, goes out only while the very piece that was chosen
/// still lies in its place, and no other can be chosen meanwhile.
class StrengthenTab : public engine::Owner {
public:
    explicit StrengthenTab(const Workbench& bench);

    /// Each time that the tab is shown, and when another is.
    void initStrengthenUI();
    void leave();
    /// Something that is worn or carried has changed.
    void followItems();

    /// The server's two answers. The second one is also none at all, so what is shown is looked at
    /// anew.
    void showStrengthened(const ItemPlace& place, bool isTaken);
    void endAttempt();

private:
    enum class State { Single, Auto, Idle, Stopping, AtMaximum };

    bool isRunning() const { return mStrState != State::Idle && mStrState != State::AtMaximum; }
    void setState(State state);
    void choose(const PointedItem& piece);
    void forgetChoice();
    void closeDetail();
    /// Shows the chosen piece as it is by now, unless it is being worked on.
    void lookAgain();
    /// Whether the very piece lies there, as far as its latest attempts have been told.
    bool isStillThere() const;

    void updateLayTip();
    void showMaximum();
    void showNextLevel();
    void showStones();
    void countStones();
    void updateCBShow(int kind, bool isTicked);
    int baseRate() const;

    void strengthenOnce();
    void toggleAuto();
    void autoStr();
    void continueStr();
    void cancelStr() { setState(State::Idle); }
    /// Tells the player why not.
    bool hasStone() const;
    bool sendAttempt();
    void onWorkEnded();

    const Workbench& mBench;
    PieceChooser mChooser;
    SlidingDetail mDetail;
    State mStrState = State::Idle;
    PointedItem mChosen;
    /// What it was before its latest attempts, which may be told long after their answers.
    std::vector<PointedItem> mFormer;
    /// The piece as it was sent, until the answer.
    std::optional<PointedItem> mAttempt;
    bool mIsHammering = false;

    /// The kind of stone whose box was touched last, from 1, and whether it was left ticked.
    int mLastSelectStone = 1;
    bool mLastSelectStoneState = false;
    std::optional<int> mSmithyStoneID;
    int mRate = 0;
};

}  // namespace game

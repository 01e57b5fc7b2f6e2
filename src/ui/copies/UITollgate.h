#pragma once

#include <vector>

#include "src/ui/stack/UIBase.h"

namespace engine {
class PageView;
}

namespace game {

struct GamecharpterRow;
struct GamelevelRow;

/// Where the player picks a copy of the story: a page for each chapter that is open to him, with
/// its copies, their stars and what they may bring. From here he enters one, or sweeps one that he
/// has three stars on. Entering only asks; the server's change of scene ends the screen.
class UITollgate : public UIBase {
public:
    /// {chapters: [ids], level: the copy to begin on}. Without chapters it offers all that a door
    /// leads to.
    explicit UITollgate(const engine::Value& arguments);

    /// One sweep at a time: the next may be sent once this was called, or the result is overdue.
    void endSweep() { mSweeping.stop(); }

protected:
    void onEnter() override;

private:
    void addPage(const GamecharpterRow& chapter);
    /// On that copy, or on the chapter's first.
    void showChapter(int index, const GamelevelRow* copy = nullptr);
    void onProgress();
    void turnTo(int index);
    void showNumber(const GamecharpterRow& chapter);
    void select(const GamelevelRow& copy);

    void challenge();
    void sweep(int runs);
    void leave();

    std::vector<const GamecharpterRow*> mChapters;
    /// The first that is not open.
    const GamecharpterRow* mClosed = nullptr;
    engine::PageView* mPages = nullptr;
    int mPage = 0;
    const GamelevelRow* mCopy = nullptr;
    engine::Weak<engine::Widget> mFrame;
    engine::Timer mSweeping;
};

}  // namespace game

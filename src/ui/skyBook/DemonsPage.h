#pragma once

#include <functional>
#include <vector>

#include "src/ui/common/lists/ChoiceList.h"
#include "src/ui/common/motion/FigurePreview.h"
#include "src/ui/skyBook/Bookmarks.h"

namespace game {

struct SoulRow;

/// The sky book's page of the hundred demons: all souls by quality, whose they were, and how far
/// the role has come in collecting each.
class DemonsPage {
public:
    /// `goGet` is told which soul the player wants more of.
    DemonsPage(engine::Widget& page, std::function<void(const SoulRow&)> goGet);

    void refresh() { mQualities.choose(mQualities.current()); }

private:
    void createBaiYaoList(int quality);
    void createBaiYaoCellRightPage(const SoulRow& soul);
    void createRightProperty(const SoulRow& soul) const;

    engine::Widget& mPage;
    Bookmarks mQualities;
    ChoiceList mCells;
    FigurePreview mModel;
    std::vector<const SoulRow*> mSouls;
    /// None while the list is empty.
    const SoulRow* mChosen = nullptr;
};

}  // namespace game

#pragma once

#include <vector>

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/smithy/CellPages.h"
#include "src/ui/smithy/SlidingDetail.h"
#include "src/ui/smithy/Workbench.h"

namespace game {

/// The tab that makes a new piece out of materials, listed in three classes of quality. Red marks
/// lead from the tab's button over the class to each piece that the bag suffices for.
class ComposeTab {
public:
    explicit ComposeTab(const Workbench& bench);
    ComposeTab(const ComposeTab&) = delete;

    /// Each time that the tab is shown.
    void initComposeUI();
    void checkComposeRemind();
    /// The bag holds something else.
    void followItems();
    void playComposeEffect();

private:
    int currentClass() const { return mClasses.current() + 1; }
    void updateComposePageView();
    void actionShowComposeDetail(bool isShown);
    void updateComposeDetailView();
    void updateComposeMaterial();
    void showFurtherAttributes();

    const Workbench& mBench;
    CellPages mPages;
    TabGroup mClasses;
    SlidingDetail mDetail;
    /// Of the current class, cell by cell.
    std::vector<ItemRecord> mPieces;
    int selectComposeEquipID = 0;
    /// What was asked for last.
    int mSent = 0;
};

}  // namespace game

#pragma once

#include <optional>
#include <vector>

#include "src/tables/Tables.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/smithy/CellPages.h"
#include "src/ui/smithy/SlidingDetail.h"
#include "src/ui/smithy/Workbench.h"

namespace game {

/// The tab that raises a piece by a step once it is strengthened as far as it goes. It lists worn
/// and carried pieces together, and leaves it to the server whether the stones suffice.
class ForgeTab {
public:
    explicit ForgeTab(const Workbench& bench);
    ForgeTab(const ForgeTab&) = delete;

    /// Each time that the tab is shown.
    void initForgeUI();
    /// Lists the candidates anew.
    void refreshForge();
    /// Something that is worn or carried has changed.
    void followItems();
    void playForgeEffect();

private:
    void showDetail(bool isShown);
    void markView(bool isDetail);
    void updateDetailView();
    void showValues(bool canRise);
    void updateMaterialPanel();
    void clickGoToForgeCallBack();

    const Workbench& mBench;
    CellPages mPages;
    SlidingDetail mDetail;
    std::vector<PointedItem> mCandidates;
    /// As it was when it was chosen; it outlasts the list.
    std::optional<PointedItem> mSelectEquipTab;
    PointedItem mSent;
    bool mIsHammering = false;
};

}  // namespace game

#pragma once

#include <vector>

#include "src/ui/stack/UIBase.h"

namespace game {

struct HaloRow;

/// The halo: on the left a page for each look, on which a model of the hero stands in it; on the
/// right how far it is trained and what the next level costs. Buttons only ask. The screen changes
/// when `UIHaloMgr` has heard the server's push.
class UIHalo : public UIBase {
protected:
    void onEnter() override;

private:
    void initPageView();
    void updateHaloData();
    void showLevel(const HaloRow& level);
    void showCost(const HaloRow& level, bool isTop);
    /// The arrows, and name and button of the page that is shown.
    void setBtn();
    /// That page's row; none without pages.
    const HaloRow* selectedHalo() const;

    std::vector<const HaloRow*> mPages;
};

}  // namespace game

#pragma once

#include <optional>

#include "src/ui/common/lists/Pager.h"
#include "src/ui/stack/UIBase.h"

namespace game {

class UIHeroBookAdvance;

/// Turns the pages of the hero book: one for each book that is activated, and one for the next as
/// long as there is one. What a page shows is the business of `UIHeroBookAdvance`.
class UIHeroBook : public UIBase {
protected:
    void onEnter() override;

private:
    /// Counts the pages anew and draws the present one.
    void refresh();
    void showPage();

    UIHeroBookAdvance* mPage = nullptr;
    std::optional<Pager> mPager;
    int mPageCount = 1;
};

}  // namespace game

#pragma once

#include <optional>

#include "src/state/growth/CacheSkyBook.h"
#include "src/ui/common/lists/Pager.h"
#include "src/ui/stack/UIBase.h"

namespace game {

class UIHeroBookAdvance;

/// Turns the pages of the hero book: one for each book that is activated, and one for the next as
/// long as there is one. What a page shows is the business of `UIHeroBookAdvance`.
class UIHeroBook : public UIBase, public HeroBookScreen {
public:
    /// Counts the pages anew and draws the present one.
    void refresh() override;

protected:
    void onEnter() override;

private:
    void onActivated(const NotifyEvent&) { refresh(); }
    void showPage();

    UIHeroBookAdvance* mPage = nullptr;
    std::optional<Pager> mPager;
    int mPageCount = 1;
};

}  // namespace game

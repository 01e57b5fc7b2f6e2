/*
 * Keeps the number of pages in step with the activated books and passes the current page's book to
 * `UIHeroBookAdvance`. An activation or a change in the bag counts and draws anew.
 */
#include "src/ui/heroBook/UIHeroBook.h"

#include "src/state/bag/DTBag.h"
#include "src/state/growth/HeroBookMgr.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/heroBook/UIHeroBookAdvance.h"

namespace game {

using namespace engine;

void UIHeroBook::onEnter() {
    UIBase::onEnter();
    // `refresh` draws through `mPage`, so it must be set first.
    mPage = widget("pl_chapter")->add(make<UIHeroBookAdvance>());
    whenTapped("btn_back", [this] { close(); });
    mPager.emplace(Pager::Controls{widget("btn_left"), widget("btn_right")},
                   [this](int) { showPage(); });
    refresh();
    for (const char* event : {HeroBookMgr::ACTIVATED, DTBag::GRID_CHANGED}) {
        the<NotifyMgr>().reg(event, callback<&UIHeroBook::refresh>(this));
    }
    tellGuide();
}

void UIHeroBook::refresh() {
    const HeroBookExp& activated = the<HeroBookMgr>().expList;
    mPageCount = 1;
    // Books are numbered from 1 without gaps. With 1 and 2 activated and a row for 3 there are
    // three pages; without that row, two.
    while (activated.contains(mPageCount) && the<Tables>().TB_herobook.find(mPageCount + 1)) {
        ++mPageCount;
    }
    mPager->setCount(mPageCount);
    showPage();
}

void UIHeroBook::showPage() {
    // The pager counts from 0, books from 1.
    const int page = mPager->page() + 1;
    setText(root, "lb_page", fractionText(page, mPageCount));
    mPage->setData(page);
}

}  // namespace game

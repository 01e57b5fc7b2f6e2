/*
 * Lays pages side by side in the inner area of a scroll view and always comes to rest on one of
 * them. Drags and rolling come from the base class; `letGo` turns the speed at release into a page
 * number, and `scrollToPage` starts the motion there. The listener is told later, from `step`.
 */
#include "engine/widget/PageView.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// A flick turns the page, however short the way.
constexpr float FlickSpeed = 250;

}  // namespace

PageView::PageView(Size size) : ScrollView(size, Direction::Horizontal) {}

void PageView::setContentSize(Size size) {
    ScrollView::setContentSize(size);
    placePages();
}

// Puts the lower left corner of page n at n view widths, whatever the page's anchor, then jumps to
// the current page without reporting a turn.
void PageView::placePages() {
    const Size view = contentSize();
    mPlaced = pageCount();
    setInnerSize({view.width * static_cast<float>(mPlaced), view.height});
    float left = 0;
    for (const auto& page : inner().children()) {
        const Point anchor = page->anchor();
        const Size size = page->contentSize();
        page->setPosition({left + anchor.x * size.width, anchor.y * size.height});
        left += view.width;
    }
    // Pages may have gone, so the index is pulled back into range; with none left it is 0.
    mCurrent = std::clamp(mCurrent, 0, std::max(0, mPlaced - 1));
    scrollTo({-view.width * static_cast<float>(mCurrent), 0}, 0);
}

void PageView::addPage(std::shared_ptr<Widget> page) {
    inner().addChild(std::move(page));
    placePages();
}

void PageView::removeAllPages() {
    inner().removeAllChildren();
    placePages();
}

Widget* PageView::page(int index) const {
    if (index < 0 || index >= pageCount()) return nullptr;
    return dynamic_cast<Widget*>(inner().children()[index].get());
}

void PageView::scrollToPage(int index, double seconds) {
    if (pageCount() == 0) return;
    mCurrent = std::clamp(index, 0, pageCount() - 1);
    mHasTurned = true;
    scrollTo({-contentSize().width * static_cast<float>(mCurrent), 0}, seconds);
}

void PageView::letGo(Point speed) {
    const float width = std::max(1.0f, contentSize().width);
    // With a width of 400 and the inner area at -500, 1.25 rounds to page 1. A flick overrides
    // this, and one release moves at most one page from the current one.
    int page = static_cast<int>(std::lround(-innerPlace().x / width));
    if (std::abs(speed.x) > FlickSpeed) page = speed.x < 0 ? mCurrent + 1 : mCurrent - 1;
    scrollToPage(std::clamp(page, mCurrent - 1, mCurrent + 1), 0.25);
}

void PageView::step(float seconds) {
    // Pages can come and go through `inner` directly, so a changed count is the sign to place them
    // anew.
    if (pageCount() != mPlaced) placePages();
    ScrollView::step(seconds);
    if (!mHasTurned) return;
    // Cleared before the call, so that a listener that turns the page again is heard in the next
    // step.
    mHasTurned = false;
    tell(mTurned, mCurrent);
}

void PageView::takeLook(const Widget& other) {
    ScrollView::takeLook(other);
    mSwiping = static_cast<const PageView&>(other).mSwiping;
}

void PageView::takeContents(const Widget& other) {
    ScrollView::takeContents(other);
    placePages();
}

}  // namespace engine

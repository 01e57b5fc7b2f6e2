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

void PageView::placePages() {
    const Size view = contentSize();
    setInnerSize({view.width * static_cast<float>(mPages.size()), view.height});
    for (std::size_t i = 0; i < mPages.size(); ++i) {
        const Point anchor = mPages[i]->anchor();
        const Size size = mPages[i]->contentSize();
        mPages[i]->setPosition(
            {view.width * static_cast<float>(i) + anchor.x * size.width, anchor.y * size.height});
    }
    mCurrent = std::clamp(mCurrent, 0, std::max(0, pageCount() - 1));
    scrollTo({-view.width * static_cast<float>(mCurrent), 0}, 0);
}

void PageView::addPage(std::shared_ptr<Widget> page) {
    mPages.push_back(page);
    inner().addChild(std::move(page));
    placePages();
}

void PageView::removePage(int index) {
    Widget* gone = page(index);
    if (gone == nullptr) return;
    inner().removeChild(gone);
    mPages.erase(mPages.begin() + index);
    placePages();
}

void PageView::removeAllPages() {
    inner().removeAllChildren();
    mPages.clear();
    placePages();
}

Widget* PageView::page(int index) const {
    return index >= 0 && index < pageCount() ? mPages[index].get() : nullptr;
}

void PageView::scrollToPage(int index, double seconds) {
    if (mPages.empty()) return;
    mCurrent = std::clamp(index, 0, pageCount() - 1);
    mHasTurned = true;
    scrollTo({-contentSize().width * static_cast<float>(mCurrent), 0}, seconds);
}

void PageView::letGo(Point speed) {
    const float width = std::max(1.0f, contentSize().width);
    int page = static_cast<int>(std::lround(-innerPlace().x / width));
    if (std::abs(speed.x) > FlickSpeed) page = speed.x < 0 ? mCurrent + 1 : mCurrent - 1;
    scrollToPage(std::clamp(page, mCurrent - 1, mCurrent + 1), 0.25);
}

void PageView::step(float seconds) {
    ScrollView::step(seconds);
    if (!mHasTurned) return;
    mHasTurned = false;
    if (const auto turned = mTurned) turned(mCurrent);
}

void PageView::takeLook(const Widget& other) {
    ScrollView::takeLook(other);
    mSwiping = static_cast<const PageView&>(other).mSwiping;
    placePages();
}

}  // namespace engine

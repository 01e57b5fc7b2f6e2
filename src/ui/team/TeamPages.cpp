/*
 * Lays cells out on swiped pages in a fixed grid. makeRoomFor has to come before put, since put
 * looks up a page that must exist already. The label and the listener are refreshed through
 * showPage, both on a page turn and after a rebuild.
 */
#include "src/ui/team/TeamPages.h"

#include <algorithm>
#include <utility>

#include "src/ui/common/lines/Amounts.h"

namespace game {

using namespace engine;

namespace {

constexpr int RowsOfAPage = 2;

}  // namespace

TeamPages::TeamPages(PageView& view, Text& label, int columns, std::function<void(int, int)> turned)
    : mView(view), mLabel(label), mColumns(columns), mTurned(std::move(turned)) {
    mView.setPageListener(whileAlive(this, [this](int index) { showPage(index); }));
}

void TeamPages::makeRoomFor(int cells) {
    const int perPage = mColumns * RowsOfAPage;
    mView.removeAllPages();
    for (int first = 0; first < cells; first += perPage) {
        mView.addPage(make<Panel>(mView.contentSize()));
    }
    mView.setSwiping(cells >= perPage);
    showPage(0);
}

void TeamPages::put(int index, std::shared_ptr<Widget> cell) {
    const int perPage = mColumns * RowsOfAPage;
    const auto column = static_cast<float>(index % mColumns);
    // With 3 columns a page holds 6, so index 10 lands on page 1 in column 1 and row 10 % 6 / 3 =
    // 1.
    const auto row = static_cast<float>(index % perPage / mColumns);
    const Size page = mView.contentSize();
    cell->setAnchor({0.5f, 0.5f});
    // Heights count from the bottom, so row 0 is centred at three quarters of the page.
    cell->setPosition({(column + 0.5f) * page.width / static_cast<float>(mColumns),
                       page.height - (row + 0.5f) * page.height / RowsOfAPage});
    mView.page(index / perPage)->addChild(std::move(cell));
}

void TeamPages::showPage(int index) {
    // Without cells there are no pages, and the label still reads 1 of 1.
    const int count = std::max(mView.pageCount(), 1);
    mLabel.setText(fractionText(index + 1, count));
    if (mTurned) mTurned(index + 1, count);
}

}  // namespace game

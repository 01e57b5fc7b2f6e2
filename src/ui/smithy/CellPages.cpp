/*
 * Spreads a list of pieces over pages of cells and keeps the dots in step with the page. show
 * builds new pages only when their number changes and otherwise refills the cells, so the player
 * stays on his page.
 */
#include "src/ui/smithy/CellPages.h"

#include <algorithm>

#include "src/state/bag/DTBag.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

namespace {

constexpr int MostDots = 5;

}  // namespace

CellPages::CellPages(const Node& root, const Names& names, std::function<void(int)> tapped)
    : mView(*partOf<PageView>(&root, names.view)),
      mTapped(std::move(tapped)),
      mPager({partOf(&root, names.left), partOf(&root, names.right),
              partOf<Text>(&root, names.label), &mView},
             [this](int) { showDots(); }) {
    // Without dots mDots stays empty, and the loop in showDots has nothing to do.
    if (names.dots.empty()) return;
    for (int dot = 1; dot <= MostDots; ++dot) {
        mDots.push_back(partOf(&root, names.dots + std::to_string(dot)));
    }
    mMiddleOfDots = mDots[MostDots / 2]->x();
}

void CellPages::show(const std::vector<ItemRecord>& pieces, int leastPages) {
    constexpr int PerPage = DTBag::DTBAG_GRID_PER_PAGE;
    const int count = static_cast<int>(pieces.size());
    // Rounds up: with 9 cells a page, 10 pieces give 18 / 9 = 2 pages. No pieces give 0, which
    // leastPages raises.
    const int pages = std::max((count + PerPage - 1) / PerPage, leastPages);
    if (pages != mView.pageCount()) {
        mView.removeAllPages();
        mCells = addCellPages(mView, pages, DTBag::DTBAG_ROW, DTBag::DTBAG_COL,
                              [this](int number) { mTapped(number - 1); });
        mPager.setCount(static_cast<std::size_t>(pages));
        showFirstPage();
    }
    // This also takes away marks that others hung on the cells, so those have to be set after
    // show.
    for (Button* const each : mCells) each->removeAllChildren();
    for (int index = 0; index < count; ++index) {
        showPiece(cell(index), pieces[index].itemID, pieces[index].itemStr, pieces[index].itemStep);
    }
    showDots();
}

void CellPages::showDots() {
    constexpr float Pitch = 30;
    const int shown = std::min(mView.pageCount(), MostDots);
    // Centres the visible dots on the middle one's place: two stand at -15 and +15 from it, five
    // from -60 to +60.
    const float first = mMiddleOfDots - Pitch * static_cast<float>(shown - 1) / 2;
    for (int page = 0; page < std::ssize(mDots); ++page) {
        mDots[page]->setVisible(page < shown);
        mDots[page]->setBright(page == mPager.page());
        mDots[page]->setX(first + Pitch * static_cast<float>(page));
    }
}

}  // namespace game

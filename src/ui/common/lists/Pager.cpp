/*
 * Keeps a page number in step with two arrows, a label and perhaps a page view. Arrow taps go
 * through `turnTo`, which limits the page and scrolls the view, while the view's own reports go
 * straight to `take`. There the page is stored, the controls are redrawn and `mTurned` is told,
 * but only if the page is a different one. `addCellPages` stands apart and fills a view with
 * numbered buttons.
 */
#include "src/ui/common/lists/Pager.h"

#include <algorithm>
#include <utility>

#include "src/base/NodeHelpers.h"
#include "src/ui/common/Grids.h"

namespace game {

using namespace engine;

Pager::Pager(const Controls& controls, std::function<void(int)> turned)
    : mControls(controls), mTurned(std::move(turned)) {
    addCallBackToGUIButton(controls.previous,
                           whileAlive(this, [this](Widget&) { turnTo(mPage - 1); }));
    addCallBackToGUIButton(controls.next, whileAlive(this, [this](Widget&) { turnTo(mPage + 1); }));
    if (controls.view != nullptr) {
        controls.view->setPageListener(whileAlive(this, [this](int page) { take(page); }));
        mCount = std::max(controls.view->pageCount(), 1);
    }
    show();
}

void Pager::setCount(std::size_t things, int perPage) {
    // Rounds up: 11 things at 5 a page give (11 + 4) / 5 = 3. `perPage` has to be at least 1.
    mCount = std::max((static_cast<int>(things) + perPage - 1) / perPage, 1);
    // When the pages become fewer, the current one falls back to the last that is left.
    mPage = std::min(mPage, mCount - 1);
    show();
}

void Pager::turnTo(int page) {
    // Without a view the count is 0 until `setCount`; the inner maximum then keeps the upper bound
    // at 0, as `clamp` needs it no lower than the lower one.
    page = std::clamp(page, 0, std::max(mCount, 1) - 1);
    if (mControls.view != nullptr) mControls.view->scrollToPage(page);
    // Needed for pagers without a view. Should the view report the same page as well, `take`
    // ignores the repeat.
    take(page);
}

void Pager::take(int page) {
    if (std::exchange(mPage, page) == page) return;
    show();
    if (mTurned) mTurned(page);
}

void Pager::show() {
    setBtnState(mControls.previous, mPage > 0);
    setBtnState(mControls.next, mPage < mCount - 1);
    if (mControls.label != nullptr) {
        mControls.label->setText(
            mCount > 0 ? std::to_string(mPage + 1) + " / " + std::to_string(mCount) : "");
    }
}

std::vector<Button*> addCellPages(PageView& view, int pages, int rows, int columns,
                                  const std::function<void(int)>& tapped) {
    const Size size = view.contentSize();
    const Size room{size.width / static_cast<float>(columns),
                    size.height / static_cast<float>(rows)};
    std::vector<Button*> cells;
    for (int page = 0; page < pages; ++page) {
        const auto sheet = make<Panel>(size);
        for (int place = 0; place < rows * columns; ++place) {
            Button* const cell =
                cells.emplace_back(sheet->add(make<Button>(GridPicture, GridPicture)));
            // Read after the cell was added, so it starts at 1 and runs on across pages: with 2
            // rows of 3, the second page begins at 7.
            const int number = static_cast<int>(cells.size());
            cell->setName("cell");
            cell->setTag(number);
            // Heights count from the bottom, so rows are taken off the top. In 300 by 200 with 2
            // rows of 3, place 4 is column 1 of row 1, centred at 150, 50.
            cell->setPosition(
                {(static_cast<float>(place % columns) + 0.5f) * room.width,
                 size.height - (static_cast<float>(place / columns) + 0.5f) * room.height});
            cell->setTouchEnabled(true);
            addCallBackToGUIButton(cell, [tapped, number](Widget&) { tapped(number); });
        }
        view.addPage(sheet);
    }
    return cells;
}

}  // namespace game

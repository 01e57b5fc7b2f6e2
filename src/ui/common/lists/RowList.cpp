/*
 * Shows a long list as one strip with the length of all rows, on which only those near the view
 * exist. At each step `follow` reads the scroll position, removes rows that are far off and has
 * `addRow` clone, place and fill the ones that came into sight. `show` and `refresh` mark the rows
 * as stale, and `follow` rebuilds them once the list is not held. Rows are found by index in
 * `mRows` but carry their id as tag, which is what selection and `rowOf` compare.
 */
#include "src/ui/common/lists/RowList.h"

#include <algorithm>
#include <numeric>

#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

// `mColumns` calls `isSideways`, which reads `mList`, so `mList` has to stay declared before it. A
// sideways list has one row to a line, whatever `columns` says.
RowList::RowList(ListView& list, Widget& model, Fill fill, int columns)
    : mList(list),
      mModel(model.clone()),
      mStrip(make<Widget>()),
      mFill(std::move(fill)),
      mColumns(isSideways() ? 1 : std::max(columns, 1)) {
    model.setVisible(false);
    // The model may have been hidden already, for instance by another list made from it, so the
    // copy is shown explicitly.
    mModel->setVisible(true);
    mModel->setAnchor({0, 0});
    // The model may stand in this list and leave with the other items; from here on only the copy
    // is used.
    mList.removeAllItems();
    mList.append(mStrip);
    // After the list has moved in the same step.
    mStrip->setUpdate(whileAlive(this, [this](float) { follow(); }), 1);
}

void RowList::show(std::vector<Id> ids) {
    mIds = std::move(ids);
    // Comes after the new ids are in place: choosing the same id again drops it if it is no longer
    // listed.
    select(mSelected);
    refresh();
}

void RowList::showCount(std::size_t count) {
    std::vector<Id> ids(count);
    std::iota(ids.begin(), ids.end(), 0);
    show(std::move(ids));
}

void RowList::refresh() {
    mIsStale = true;
    follow();
}

void RowList::whenSelected(std::function<void(Id)> selected, std::string highlight) {
    mOnSelected = std::move(selected);
    mHighlight = std::move(highlight);
    refresh();
}

void RowList::select(std::optional<Id> id) {
    mSelected = id && std::ranges::count(mIds, *id) > 0 ? id : std::nullopt;
    for (const auto& [index, row] : mRows) showSelection(*row);
}

void RowList::scrollTo(Id id) {
    const auto found = std::ranges::find(mIds, id);
    const float range = wholeLength() - viewLength();
    if (found == mIds.end() || range <= 0) return;
    mList.jumpToPercent(100 * static_cast<float>((found - mIds.begin()) / mColumns) * pitch() /
                        range);
    // Makes the rows at the new position at once instead of at the next step.
    follow();
}

void RowList::reveal(Id id) {
    const auto found = std::ranges::find(mIds, id);
    const float range = wholeLength() - viewLength();
    if (found == mIds.end() || range <= 0) return;
    const float begin = static_cast<float>((found - mIds.begin()) / mColumns) * pitch();
    const float end = begin + pitch() - mList.itemMargin();
    const float gone = mList.percent() / 100 * range;
    // Scrolls on until the row's end is in view, but never past its beginning. For a row from 150
    // to 190 in a view of 100, a position of 0 becomes 90, 170 becomes 150, and 120 stays.
    mList.jumpToPercent(100 * std::min(begin, std::max(gone, end - viewLength())) / range);
    follow();
}

Widget* RowList::rowOf(Id id) const {
    for (const auto& [index, row] : mRows) {
        if (row->tag() == id) return row;
    }
    return nullptr;
}

bool RowList::isSideways() const {
    return mList.direction() == Direction::Horizontal;
}

float RowList::pitch() const {
    const Size size = mModel->contentSize();
    // At least 1, because `follow` divides by it.
    return std::max((isSideways() ? size.width : size.height) + mList.itemMargin(), 1.0f);
}

float RowList::viewLength() const {
    return isSideways() ? mList.contentSize().width : mList.contentSize().height;
}

float RowList::wholeLength() const {
    // A line that is only partly filled counts whole: 7 rows in 3 columns take (7 + 2) / 3 = 3
    // lines.
    const auto lines = (std::ssize(mIds) + mColumns - 1) / mColumns;
    // No margin follows the last line. An empty list would come out below zero without the limit.
    return std::max(static_cast<float>(lines) * pitch() - mList.itemMargin(), 0.0f);
}

void RowList::follow() {
    // A row that leaves would take the finger's drag with it.
    const bool mayRemove = !mList.isHeld();
    // The mark stays set, so a later step rebuilds once the finger is lifted.
    if (mIsStale && !mayRemove) return;
    if (mIsStale) rebuild();

    const float gone = mList.percent() / 100 * std::max(wholeLength() - viewLength(), 0.0f);
    const int first = static_cast<int>(gone / pitch()) * mColumns;
    // One past the last line in sight. With a pitch of 50, a view of 120, one column and 60
    // scrolled away, `first` is 1 and `end` is 4.
    const int end = (static_cast<int>((gone + viewLength()) / pitch()) + 1) * mColumns;
    for (auto row = mRows.begin(); mayRemove && row != mRows.end();) {
        // Keeps one line more on either side than is made below, so that small moves across a
        // border do not remove and refill the same row over and over.
        const bool isNear = row->first >= first - mColumns && row->first < end + mColumns;
        if (!isNear) row->second->removeFromParent();
        row = isNear ? std::next(row) : mRows.erase(row);
    }
    for (int index = first; index < end && index < std::ssize(mIds); ++index) {
        if (!mRows.contains(index)) addRow(index);
    }
}

void RowList::rebuild() {
    mIsStale = false;
    // These point to the strip's children, so both have to be emptied together.
    mRows.clear();
    mStrip->removeAllChildren();
    const Size row = mModel->contentSize();
    const float width =
        static_cast<float>(mColumns) * (row.width + mList.itemMargin()) - mList.itemMargin();
    mStrip->setContentSize(isSideways() ? Size{wholeLength(), row.height}
                                        : Size{width, wholeLength()});
    mList.layOut();
}

void RowList::addRow(int index) {
    const Id id = mIds[index];
    Widget* const row = mRows[index] = mStrip->add(mModel->clone());
    const Size size = row->contentSize();
    const float along = static_cast<float>(index / mColumns) * pitch();
    const float across = static_cast<float>(index % mColumns) * (size.width + mList.itemMargin());
    row->setPosition(isSideways() ? Point{along, 0}
                                  : Point{across, wholeLength() - along - size.height});
    row->setTag(id);
    if (mOnSelected) {
        row->setTouchEnabled(true);
        addCallBackToGUIButton(row, whileAlive(this, [this, id](Widget&) {
                                   select(id);
                                   // While new ids wait for the finger to lift, an old row can
                                   // still be tapped. If its id is no longer listed, `select`
                                   // leaves nothing selected and nobody is told.
                                   if (mSelected) mOnSelected(id);
                               }));
    }
    showSelection(*row);
    // Called last, when the row already has its place, tag and highlight and can be found by
    // `rowOf`.
    mFill(*row, id, index);
}

void RowList::showSelection(Widget& row) const {
    if (mHighlight.empty()) return;
    partOf(&row, mHighlight)->setVisible(mSelected == row.tag());
}

}  // namespace game

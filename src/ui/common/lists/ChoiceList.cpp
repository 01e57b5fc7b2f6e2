/*
 * Builds a list from clones of a hidden button and marks one of them as chosen. `add` takes its
 * cell from `addDeaf` and also records it in `mCells`, so indices count only the cells that can be
 * chosen. Taps and callers alike go through `choose`.
 */
#include "src/ui/common/lists/ChoiceList.h"

#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

ChoiceList::ChoiceList(ListView& list, Button& model, std::function<void(int)> chosen,
                       std::optional<Color> idle)
    : mList(list), mModel(model), mChosen(std::move(chosen)), mIdle(idle) {
    model.setVisible(false);
}

void ChoiceList::clear() {
    mCells.clear();
    mList.removeAllItems();
    mList.jumpToTop();
}

Button& ChoiceList::add() {
    Button& cell = addDeaf();
    cell.setTouchEnabled(true);
    // `at` is the size before the cell is recorded below, and so this cell's own index.
    addCallBackToGUIButton(&cell, whileAlive(this, [this, at = size()](Widget& tapped) {
        // `choose` dims the chosen cell but leaves it touchable, so its second tap is stopped
        // here.
        if (tapped.isBright()) choose(at);
    }));
    mCells.push_back(&cell);
    return cell;
}

Button& ChoiceList::addDeaf() {
    const auto cell = std::static_pointer_cast<Button>(mModel.clone());
    cell->setVisible(true);
    cell->setTouchEnabled(false);
    mList.append(cell);
    return *cell;
}

void ChoiceList::choose(int cell) {
    check(cell >= 0 && cell < size(), "ChoiceList: there is no such cell");
    for (int each = 0; each < size(); ++each) {
        mCells[each]->setBright(each != cell);
        partOf(mCells[each], "chosen")->setVisible(each == cell);
        if (mIdle) mCells[each]->setTitleColor(each == cell ? colors::White : *mIdle);
    }
    mList.layOut();
    // Told last, when the cells already show the new choice.
    mChosen(cell);
}

}  // namespace game

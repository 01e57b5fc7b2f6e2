/*
 * Ties a set of numbered layout widgets to the records of what is worn. Construction finds, tags
 * and wires them; later calls only redraw their contents or move the frame. The vector holds plain
 * pointers, so the object must not be used after the layout's widgets are gone.
 */
#include "src/ui/common/lists/WornSlots.h"

#include "src/state/role/RoleRecord.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

WornSlots::WornSlots(const Node* root, const std::string& prefix,
                     const std::function<void(int)>& tapped) {
    for (int number = 1; number <= RoleRecord::DTROLE_BODY_GRID_COUNT; ++number) {
        Widget* const button = mSlots.emplace_back(partOf(root, prefix + std::to_string(number)));
        button->setTag(number);
        button->setTouchEnabled(true);
        addCallBackToGUIButton(button, [tapped, number](Widget&) { tapped(number); });
    }
}

void WornSlots::show(const std::map<int, ItemRecord>& worn) {
    for (int number = 1; number <= std::ssize(mSlots); ++number) {
        const auto found = worn.find(number);
        // A number missing from the map gets a default record, so each slot is redrawn and none
        // keeps an earlier item.
        show(number, found == worn.end() ? ItemRecord() : found->second);
    }
}

void WornSlots::show(int number, const ItemRecord& item) {
    if (number < 1 || number > std::ssize(mSlots)) return;
    Widget& button = slot(number);
    button.removeAllChildren();
    addCentred(button, createImage(RoleRecord::getBodyBgImg(number)));
    if (item.itemCount > 0) addCentred(button, getGrid(GRIDTYPE_EQUIP, of(item)));
    // The children were just removed, so the frame is set again from the remembered choice.
    setChosen(button, number == mSelected);
}

void WornSlots::select(int number) {
    mSelected = number;
    for (Widget* const button : mSlots) setChosen(*button, button->tag() == number);
}

}  // namespace game

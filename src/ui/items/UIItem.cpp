/*
 * Builds a button from an item's quality frame and its icon, the frame added first so that the
 * icon lies over it; a tap opens the details of that id.
 */
#include "src/ui/items/UIItem.h"

#include "src/state/bag/DTBag.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

using namespace engine;

UIItem::UIItem(int itemId) : Button(GridPicture, GridPicture) {
    addCentred(*this, createImage(the<DTBag>().getQualityTexture(itemId)));
    addCentred(*this, createImage(the<DTBag>().getIcon(itemId)));
    setPosition({200, 200});
    setTouchEnabled(true);
    addCallBackToGUIButton(this, [itemId](Widget&) { showItem({.item = {.itemID = itemId}}); });
}

}  // namespace game

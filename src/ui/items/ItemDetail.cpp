/*
 * Turns loose arguments into an `ItemDetail` and picks the pop-up that shows one, so that openers
 * by type and callers of `showItem` end with the same struct.
 */
#include "src/ui/items/ItemDetail.h"

#include <map>

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/items/ItemPopups.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

ItemDetail ItemDetail::of(const Value& arguments) {
    // The other modes need a price or buttons.
    static const std::map<std::string, ItemMode> modes = {{"GETMETHOD", ItemMode::GETMETHOD},
                                                          {"LOOKUPOTHER", ItemMode::LOOKUPOTHER}};
    const auto mode = modes.find(arguments["mode"].text());
    // Any name outside the map becomes `COMMON`, even `SHOP`. The offer and the buttons keep their
    // defaults.
    return {.mode = mode == modes.end() ? ItemMode::COMMON : mode->second,
            .item = {.itemID = whole(arguments["itemID"]),
                     .itemTime = whole(arguments["itemTime"]),
                     .itemStr = whole(arguments["itemStr"]),
                     .itemStep = whole(arguments["itemStep"])}};
}

UIBase* showItem(ItemDetail detail) {
    // The mode is asked as well, because equipment in `PVPSHOP` has to go on to the plain pop-up
    // below.
    if (the<DTBag>().isEquip(detail.item.itemID) && detail.mode != ItemMode::PVPSHOP) {
        return the<UIMgr>().open<UIBagEquip>(std::move(detail));
    }
    return the<UIMgr>().open<UIBagItem>(std::move(detail));
}

}  // namespace game

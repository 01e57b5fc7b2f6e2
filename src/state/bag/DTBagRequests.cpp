/*
 * Sends what the player does with items through `mRequests.sendAlone`, each request with a lambda
 * that handles its answer. Most answers end in a notice or an event and leave the bag alone;
 * sorting is the exception, as its answer rewrites both the stacks and the cells. Item ids for
 * notices are captured when the request is made, because by the time of the answer the grid or
 * slot may hold something else.
 */
#include <ranges>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/ItemNotice.h"
#include "src/state/role/DTRole.h"

// What the player does with items, one thing of a kind at a time.

namespace game {

using engine::the;
using engine::Value;

namespace {

int codeOf(const Value& message) {
    return whole(message["r"]);
}

void tellResultOf(const Value& answer) {
    printErrorCode(codeOf(answer));
}

TipLine inBrackets(int itemId) {
    TipLine item = itemTip(itemId);
    item.text = "[" + item.text + "]";
    return item;
}

bool isOpen(const std::string& screen) {
    return the<Screens>().getUIByType(screen) != nullptr;
}

/// An answer of the smithy: `event` is pushed after a success.
Requests::Answer smithingAnswer(int success, const char* event) {
    // The lambda keeps `event` as a bare pointer, so it must outlive the answer, as the string
    // constants of `DTBag` do.
    return [success, event](const Value& answer) {
        const int code = codeOf(answer);
        if (code == success) return the<NotifyMgr>().push(event, answer["p"]);
        the<NotifyMgr>().push(DTBag::SMITHY_REFUSED, msgno::get_content(code));
    };
}

}  // namespace

bool DTBag::sendWearItem(int grid, int slot) {
    const auto tell = [itemId = getBagItemID(grid)](const Value& answer) {
        if (codeOf(answer) != msgno::BAG_EQUIP_ITEM_SUC) {
            printErrorCode(codeOf(answer));
        } else if (!isOpen("UIBag")) {
            the<Tips>().showRoleTips({{"装备穿戴成功"}}, LongTip);
        } else {
            the<Tips>().showRoleTips({{"你穿上了"}, inBrackets(itemId)}, LongTip);
        }
    };
    return mRequests.sendAlone(protocolno::BAG_EQUIP_ITEM, Value::list({grid, slot}), tell);
}

void DTBag::sendUndressItem(int slot) {
    const auto tell = [itemId = the<DTRole>().getBodyItemID(slot)](const Value& answer) {
        if (codeOf(answer) != msgno::BAG_UNEQUIP_ITEM_SUC) {
            printErrorCode(codeOf(answer));
        } else if (isOpen("UIRole") || isOpen("UIBag")) {
            // If neither screen is open, a success passes without a notice.
            the<Tips>().showRoleTips({{"你脱下了"}, inBrackets(itemId)}, LongTip);
        }
    };
    mRequests.sendAlone(protocolno::BAG_UNEQUIP_ITEM, Value::list({slot}), tell);
}

void DTBag::sendSaleItem(int grid, int count) {
    mRequests.sendAlone(protocolno::BAG_SELL_ITEM, Value::list({grid, count}), tellResultOf);
}

void DTBag::sendBatchSale(const std::map<int, int>& selection) {
    Value grids = Value::table();
    // The places are kept as keys, so gaps survive: a selection of places 1 and 3 goes out as 1
    // and 3, not as 1 and 2.
    for (const auto& [place, grid] : selection) grids.set(place, grid);
    mRequests.sendAlone(protocolno::BAG_QUICK_SELL_ITEM, Value::list({grids}), tellResultOf);
}

void DTBag::sendUseItem(int grid, int count) {
    const auto tell = [itemId = getBagItemID(grid), this](const Value& answer) {
        const int code = codeOf(answer);
        // What `p` holds depends on the code: the pill for this refusal, what came out of the item
        // for a success. So `drug` is used only together with the refusal code.
        const int drug = whole(answer["p"]);
        if (code == msgno::FORGE_DRUG_COUNT_ERR && isForgedrug(drug)) {
            return the<NotifyMgr>().push(PILL_REFUSED, drug);
        }
        // Reached by a success too, so its code is reported before the event goes out.
        printErrorCode(code);
        if (code != msgno::BAG_USE_ITEM_SUC) return;
        the<NotifyMgr>().push(USED, Value::table({{"item", itemId}, {"items", answer["p"]}}));
    };
    mRequests.sendAlone(protocolno::BAG_USE_ITEM, Value::list({grid, count}), tell);
}

void DTBag::sendArrangeItems() {
    const auto arrange = [this](const Value& answer) {
        tellResultOf(answer);
        if (codeOf(answer) != msgno::BAG_COLLATING_ITEM_LIST_SUCC) return;
        std::map<int, int> owned;
        // The totals per item from before the answer is applied; below they show which stacks are
        // surplus.
        for (const auto& [grid, item] : mBagGrid) owned[item.itemID] += item.itemCount;
        for (const auto& [grid, values] : answer["p"].entries()) {
            updateDatBagGrid(whole(grid), values);
        }
        // Sorting creates nothing: what is there once more has left a grid that was not named, and
        // the last ones are left first.
        const std::map<int, ItemRecord> told = mBagGrid;
        // Walks a copy because stacks are erased from `mBagGrid` on the way, while the counts come
        // from the bag itself and so reflect earlier erasures. Say grids 3 and 8 held 5 each and
        // the answer names only grid 3, now with 10. The bag then counts 15; without grid 8 there
        // are still 10, as many as were owned, so grid 8 goes. A grid that the answer names is
        // never erased.
        for (const auto& [grid, item] : std::views::reverse(told)) {
            const int others = getItemCountByItemID(item.itemID) - item.itemCount;
            if (answer["p"][grid].isNothing() && others >= owned[item.itemID]) mBagGrid.erase(grid);
        }
        // Erasing above left `mAllMap` pointing at grids that are gone. The cells are rebuilt
        // before the event, so that listeners do not read stale ones.
        arrangeItem();
        the<NotifyMgr>().push(GRID_CHANGED);
    };
    mRequests.sendAlone(protocolno::BAG_COLLATING_ITEM_LIST, Value::list({}), arrange);
}

bool DTBag::sendStrEquip(const ItemPlace& item, int stoneId) {
    const auto tell = [item](const Value& answer) {
        const int code = codeOf(answer);
        if (code != msgno::EQUIP_STRENGTHEN_SUC) {
            the<NotifyMgr>().push(STRENGTHEN_REFUSED);
            return the<NotifyMgr>().push(SMITHY_REFUSED, msgno::get_content(code));
        }
        // The success code only says that the attempt was made. Whether the strengthening took is
        // the first value of `p`, where 1 means yes.
        the<NotifyMgr>().push(STRENGTHENED,
                              Value::table({{"where", item.where},
                                            {"index", item.index},
                                            {"isTaken", answer["p"][1].whole() == 1}}));
    };
    return mRequests.sendAlone(protocolno::EQUIPMENT_STRENGTHEN,
                               Value::list({item.where, item.index, stoneId}), tell);
}

void DTBag::sendFuseEquip(int itemId) {
    mRequests.sendAlone(protocolno::EQUIPMENT_FUSE, Value::list({itemId}),
                        smithingAnswer(msgno::EQUIP_FUSE_SUC, COMPOSED));
}

void DTBag::sendExtendEquip(const ItemPlace& target, const ItemPlace& source, int materialId) {
    mRequests.sendAlone(
        protocolno::EQUIPMENT_MIGRATE,
        Value::list({target.where, target.index, source.where, source.index, materialId}),
        smithingAnswer(msgno::EQUIP_MIGRATE_SUC, EXTENDED));
}

}  // namespace game

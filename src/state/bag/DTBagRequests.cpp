#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/bag/BagScreens.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/ItemNotice.h"
#include "src/state/role/DTRole.h"

// What the player does with items. While a request is unanswered the line refuses the same one, so
// each needs to remember only once what it is about.

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

int codeOf(const Value& message) {
    return whole(message["r"]);
}

TipLine inBrackets(int itemId) {
    TipLine item = itemTip(itemId);
    item.text = "[" + item.text + "]";
    return item;
}

/// A refusal shown where the player looks.
void tellSmithy(int code) {
    const std::string text = msgno::get_content(code);
    auto* smithy = openScreen<SmithyScreen>("UISmithy");
    if (smithy == nullptr) return;
    smithy->showSmithyError(text.empty() ? std::vector<TipLine>() : std::vector<TipLine>{{text}});
}

}  // namespace

bool DTBag::sendWearItem(int grid, int slot) {
    const bool isSent = the<GnetMgr>().send(protocolno::BAG_EQUIP_ITEM, Value::list({grid, slot}),
                                            callback<&DTBag::recvWearItem>(this));
    if (isSent) mItemToWear = getBagItemID(grid);
    return isSent;
}

void DTBag::recvWearItem(const Value& message) {
    if (codeOf(message) != msgno::BAG_EQUIP_ITEM_SUC) {
        printErrorCode(codeOf(message));
    } else if (openScreen<BagScreen>("UIBag") == nullptr) {
        the<Tips>().showRoleTips({{"装备穿戴成功"}}, LongTip);
    } else {
        the<Tips>().showRoleTips({{"你穿上了"}, inBrackets(mItemToWear)}, LongTip);
    }
}

void DTBag::sendUndressItem(int slot) {
    const int itemId = the<DTRole>().getBodyItemID(slot);
    if (the<GnetMgr>().send(protocolno::BAG_UNEQUIP_ITEM, Value::list({slot}),
                            callback<&DTBag::recvUndressItem>(this))) {
        mItemToUndress = itemId;
    }
}

void DTBag::recvUndressItem(const Value& message) {
    if (codeOf(message) != msgno::BAG_UNEQUIP_ITEM_SUC) {
        printErrorCode(codeOf(message));
    } else if (the<Screens>().getUIByType("UIRole") || openScreen<BagScreen>("UIBag")) {
        the<Tips>().showRoleTips({{"你脱下了"}, inBrackets(mItemToUndress)}, LongTip);
    }
}

void DTBag::sendSaleItem(int grid, int count) {
    the<GnetMgr>().send(protocolno::BAG_SELL_ITEM, Value::list({grid, count}),
                        callback<&DTBag::recvSaleItem>(this));
}

void DTBag::recvSaleItem(const Value& message) {
    printErrorCode(codeOf(message));
}

void DTBag::sendBatchSale(const std::map<int, int>& selection) {
    Value grids = Value::table();
    for (const auto& [place, grid] : selection) grids.set(place, grid);
    the<GnetMgr>().send(protocolno::BAG_QUICK_SELL_ITEM, Value::list({grids}),
                        callback<&DTBag::recvBatchSale>(this));
}

void DTBag::recvBatchSale(const Value& message) {
    printErrorCode(codeOf(message));
}

void DTBag::sendUseItem(int grid, int count) {
    const int itemId = getBagItemID(grid);
    if (the<GnetMgr>().send(protocolno::BAG_USE_ITEM, Value::list({grid, count}),
                            callback<&DTBag::recvUseItem>(this))) {
        mItemToUse = itemId;
    }
}

void DTBag::recvUseItem(const Value& message) {
    const int code = codeOf(message);
    const int drug = whole(message["p"]);
    if (code == msgno::FORGE_DRUG_COUNT_ERR && isForgedrug(drug)) {
        return the<NotifyMgr>().push(PILL_REFUSED, drug);
    }
    printErrorCode(code);
    auto* bag = openScreen<BagScreen>("UIBag");
    if (code != msgno::BAG_USE_ITEM_SUC || bag == nullptr) return;
    bag->playUseItem();
    if (isPackage(mItemToUse) && message["p"].size() > 0) {
        the<Screens>().openByType("UIChestShow",
                                  Value::table({{"items", message["p"]}, {"package", mItemToUse}}));
    }
}

void DTBag::sendArrangeItems() {
    the<GnetMgr>().send(protocolno::BAG_COLLATING_ITEM_LIST, Value::list({}),
                        callback<&DTBag::recvArrangeItems>(this));
}

void DTBag::recvArrangeItems(const Value& message) {
    printErrorCode(codeOf(message));
    if (codeOf(message) != msgno::BAG_COLLATING_ITEM_LIST_SUCC) return;
    for (const auto& [grid, values] : message["p"].entries()) {
        updateDatBagGrid(whole(grid), values);
    }
    arrangeItem();
    the<NotifyMgr>().push(GRID_CHANGED);
}

bool DTBag::sendStrEquip(const ItemPlace& item, int stoneId) {
    const bool isSent = the<GnetMgr>().send(protocolno::EQUIPMENT_STRENGTHEN,
                                            Value::list({item.where, item.index, stoneId}),
                                            callback<&DTBag::recvStrEquip>(this));
    if (isSent) mItemToStrengthen = item;
    return isSent;
}

void DTBag::recvStrEquip(const Value& message) {
    if (codeOf(message) != msgno::EQUIP_STRENGTHEN_SUC) {
        the<NotifyMgr>().push(STRENGTHEN_REFUSED);
        tellSmithy(codeOf(message));
    } else if (auto* smithy = openScreen<SmithyScreen>("UISmithy")) {
        smithy->showStrengthened(mItemToStrengthen, message["p"][1].whole() == 1);
    }
}

void DTBag::sendFuseEquip(int itemId) {
    the<GnetMgr>().send(protocolno::EQUIPMENT_FUSE, Value::list({itemId}),
                        callback<&DTBag::recvFuseEquip>(this));
}

void DTBag::recvFuseEquip(const Value& message) {
    if (codeOf(message) != msgno::EQUIP_FUSE_SUC) {
        tellSmithy(codeOf(message));
    } else if (auto* smithy = openScreen<SmithyScreen>("UISmithy")) {
        smithy->playComposeEffect();
    }
}

void DTBag::sendExtendEquip(const ItemPlace& target, const ItemPlace& source, int materialId) {
    the<GnetMgr>().send(
        protocolno::EQUIPMENT_MIGRATE,
        Value::list({target.where, target.index, source.where, source.index, materialId}),
        callback<&DTBag::recvExtendEquip>(this));
}

void DTBag::recvExtendEquip(const Value& message) {
    if (codeOf(message) != msgno::EQUIP_MIGRATE_SUC) {
        tellSmithy(codeOf(message));
    } else if (auto* smithy = openScreen<SmithyScreen>("UISmithy")) {
        smithy->playExtendEffect();
    }
}

}  // namespace game

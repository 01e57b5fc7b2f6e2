/*
 * Keeps the stacks by the server's grid number in `mBagGrid` and, separately, which cell shows
 * which grid in `mAllMap`. Item messages go through `updateDatBagGrid`, which changes both maps
 * together, and `GRID_CHANGED` is pushed only after the whole message has been taken in. A full
 * list starts from empty maps, while a single change is laid over what is held. Counts, the sort
 * order and the fusing choices are worked out anew from these maps on each call.
 */
#include "src/state/bag/DTBag.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/base/global.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/rules/fight/Attr.h"
#include "src/rules/fight/RowLookups.h"
#include "src/state/bag/ItemNotice.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void DTBag::registerMsg() {
    // The next hero may look into his before the server has told of it.
    init();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::BAG_GET_ITEM_LIST, callback<&DTBag::recvGetItems>(this));
    line.reg(protocolno::BAG_ITEM_CHANGE, callback<&DTBag::recvUpdateItem>(this));
    line.reg(protocolno::SOUL_CREATE_OUT, callback<&DTBag::recvGetSoul>(this));
    line.reg(protocolno::ITEM_GIFT_OPEN, callback<&DTBag::recvObtainItem>(this));
    line.reg(protocolno::PLAYER_AUTO_EQUIP, callback<&DTBag::recvNoticeAutoWearEquip>(this));
    line.reg(protocolno::ITEM_AUTO_FUSEITEM, callback<&DTBag::recvNoticeCompose>(this));
}

void DTBag::init() {
    mBagGrid.clear();
    mAllMap.clear();
    // This runs again for every full item list, so a timer that is already going is kept rather
    // than started anew.
    if (!mExpiry.isRunning()) {
        mExpiry.start([this](double) { countDown(); }, 1);
    }
}

void DTBag::countDown() {
    const auto lower = [](std::map<int, ItemRecord>& items) {
        for (auto& [place, item] : items) {
            // A time that has run down stays at 0. The stack itself is not removed here.
            if (item.itemTime > 0) --item.itemTime;
        }
    };
    lower(mBagGrid);
    lower(the<DTRole>().mBodyGrid);
}

const ItemRecord* DTBag::getBagItem(int grid) const {
    const auto found = mBagGrid.find(grid);
    return found == mBagGrid.end() ? nullptr : &found->second;
}

// The member pointer picks the field, so the getters for id, count, time and the rest share one
// lookup and one answer for an empty grid.
int DTBag::bagValue(int grid, int ItemRecord::*field) const {
    const ItemRecord* item = getBagItem(grid);
    return item ? item->*field : 0;
}

std::optional<int> DTBag::getGridIndex(int grid) const {
    // The map leads from cell to grid, so the way back is a search through the cells.
    for (const auto& [cell, shown] : mAllMap) {
        if (shown == grid) return cell;
    }
    return {};
}

std::optional<int> DTBag::getFirstEmptyGridIndex() const {
    for (int cell = 1; cell <= DTBAG_GRID; ++cell) {
        if (!mAllMap.contains(cell)) return cell;
    }
    return {};
}

std::optional<int> DTBag::updateDatBagGrid(int grid, const Value& values) {
    const auto held = mBagGrid.find(grid);
    // The values are taken into a copy of the held record, or into a blank one if the grid was
    // empty.
    ItemRecord item = held == mBagGrid.end() ? ItemRecord() : held->second;
    item.take(values);
    // A grid that is already shown keeps its cell. A new one gets the lowest free cell: 3 when 1,
    // 2 and 4 are taken.
    std::optional<int> cell = getGridIndex(grid);
    // A count of 0 or less empties the grid and frees its cell. The freed cell is still returned,
    // so that listeners learn which one to clear.
    if (item.itemCount <= 0) {
        mBagGrid.erase(grid);
        if (cell) mAllMap.erase(*cell);
        return cell;
    }
    mBagGrid[grid] = item;
    // A stack that no cell is left for is kept all the same.
    if (!cell) cell = getFirstEmptyGridIndex();
    if (cell) mAllMap[*cell] = grid;
    return cell;
}

void DTBag::recvGetItems(const Value& message) {
    if (whole(message["r"]) != msgno::BAG_GET_ITEM_LIST_SUC) return;
    // Clearing waits for the success code; a refused list leaves the bag as it was.
    init();
    for (const auto& [grid, values] : message["p"].entries()) {
        // A stack without field 5 is logged and skipped. As the maps were just cleared, its grid
        // then counts as empty.
        if (values[5].isNothing()) {
            engine::log::complain("缺少背包物品的阶位数据");
        } else {
            updateDatBagGrid(whole(grid), values);
        }
    }
    the<NotifyMgr>().push(GRID_CHANGED);
}

void DTBag::recvUpdateItem(const Value& message) {
    // Noted before the changes, so the warning comes only with the message that fills the bag and
    // not with each later one while it stays full.
    const bool wasFull = isFull();
    std::vector<Value> changes;
    for (const auto& [grid, values] : message["p"].entries()) {
        const auto cell = updateDatBagGrid(whole(grid), values);
        changes.push_back(Value::table({{"grid", whole(grid)}}));
        if (cell) changes.back().set("cell", *cell);
    }
    for (const Value& change : changes) the<NotifyMgr>().push(GRID_CHANGED, change);
    if (isFull() && !wasFull) {
        the<Tips>().showRoleTips({{"背包已满，先清理几格吧", colors::Red}}, LongTip);
    }
}

void DTBag::recvGetSoul(const Value& message) {
    for (const auto& [soulId, count] : message["p"].entries()) {
        const SoulRow* soul = getSoul(whole(soulId));
        // A soul without a row gets no notice, but the others in the message still do.
        if (soul == nullptr) continue;
        const engine::Color color =
            getQualityColorByQuality(soul->quality).value_or(engine::Color{});
        the<Tips>().showRoleTips(
            {{"获得"}, {"【魂·" + soul->name + "】", color}, {" *" + count.text()}}, LongTip);
    }
}

void DTBag::recvObtainItem(const Value& message) {
    for (const auto& [itemId, count] : message["p"].entries()) {
        the<Tips>().showRoleTips({{"获得 "}, itemTip(whole(itemId)), {" *" + count.text()}},
                                 LongTip);
    }
}

void DTBag::recvNoticeAutoWearEquip(const Value& message) {
    if (the<Screens>().getUIByType("UISmithy2") != nullptr) return;
    the<Tips>().showRoleTips({{"已为您自动穿上 "}, itemTip(whole(message["p"][1]))}, LongTip);
}

void DTBag::recvNoticeCompose(const Value& message) {
    for (const auto& [place, itemId] : message["p"].entries()) {
        const std::string item = itemTip(whole(itemId)).text;
        the<Tips>().showRoleTips({{"合成 " + item}}, LongTip);
    }
}

int DTBag::getItemCountByItemID(int itemId) const {
    int count = 0;
    for (const auto& [grid, item] : mBagGrid) {
        if (item.itemID == itemId) count += item.itemCount;
    }
    return count;
}

std::map<int, ItemRecord> DTBag::getItemListByItemID(int itemId) const {
    std::map<int, ItemRecord> list = mBagGrid;
    std::erase_if(list, [itemId](const auto& stack) { return stack.second.itemID != itemId; });
    return list;
}

std::vector<ItemRecord> DTBag::getCanDonateGuildItems() const {
    std::vector<ItemRecord> items;
    for (const auto& [grid, item] : mBagGrid) {
        if (isCanDonateGuild(item.itemID)) items.push_back(item);
    }
    return items;
}

std::map<int, int> DTBag::getAllEquipByDressLocation(int location) const {
    // Starts from the cells, so a stack that no cell shows is missing here although
    // `getItemCountByItemID` counts it.
    std::map<int, int> equipment = mAllMap;
    std::erase_if(equipment, [&](const auto& shown) {
        const int itemId = getBagItemID(shown.second);
        return isEquip(itemId) == nullptr || getDressLocation(itemId) != location;
    });
    return equipment;
}

bool DTBag::isBefore(const ItemRecord& item, const ItemRecord& other) const {
    // Of two stacks of the same item the larger comes first; different items are ordered by the
    // catalogue.
    if (item.itemID == other.itemID) return item.itemCount > other.itemCount;
    return ItemCatalogue::isBefore(item.itemID, other.itemID);
}

std::vector<BagEntry> DTBag::sortEquip(const std::map<int, ItemRecord>& grids) const {
    std::vector<std::pair<int, ItemRecord>> stacks(grids.begin(), grids.end());
    // The map yields its grids in ascending order and the sort is stable, so stacks that tie stay
    // in the order of their grids.
    std::ranges::stable_sort(stacks, [this](const auto& one, const auto& other) {
        return isBefore(one.second, other.second);
    });
    std::vector<BagEntry> entries;
    for (const auto& [grid, item] : stacks) entries.push_back({grid, item.itemID, item.itemCount});
    return entries;
}

void DTBag::arrangeItem() {
    // Only the cells are dealt out anew. The grids keep the server's numbers, which requests
    // depend on.
    mAllMap.clear();
    int cell = 0;
    for (const BagEntry& entry : sortItem()) {
        // With 46 stacks the last gets no cell, but it stays in `mBagGrid` and is still counted.
        if (++cell > DTBAG_GRID) break;
        mAllMap[cell] = entry.gridID;
    }
}

bool DTBag::isForOwnProfession(int itemId) const {
    const int profession = getProfession(itemId);
    return profession == NO_PROFESSION || profession == the<DTRole>().profession;
}

std::vector<DTBag::FuseChoice> DTBag::getCanFuseEquip() const {
    constexpr std::ptrdiff_t mostMaterials = 4;
    // Any of the listed ids will do for a material, and their counts add up: if 5 are needed, 3 of
    // one and 2 of another suffice.
    const auto suffices = [this](const FuseMaterial& material) {
        int owned = 0;
        for (const int itemId : material.ids) owned += getItemCountByItemID(itemId);
        return owned >= material.count;
    };
    std::vector<FuseChoice> choices;
    for (const int fuseClass : {EQUIPTYPE_HIGHGUALITY, EQUIPTYPE_OUTSTANDING, EQUIPTYPE_LEGEND}) {
        int place = 0;
        for (const EquipmentRow* row : getCanFuseEquipListByQuality(fuseClass)) {
            // Counted before the profession is checked, so it remains the place in the full list:
            // if the first piece is skipped, the second is still place 2.
            ++place;
            if (!isForOwnProfession(row->id)) continue;
            const auto& needs = row->fuse_material;
            // At most the first four materials are checked, and the minimum keeps a shorter list
            // from being read past its end. A piece without materials passes.
            const auto last = needs.begin() + std::min(std::ssize(needs), mostMaterials);
            if (std::all_of(needs.begin(), last, suffices)) choices.push_back({fuseClass, place});
        }
    }
    return choices;
}

}  // namespace game

#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/scene/Scheduler.h"
#include "src/net/Requests.h"
#include "src/rules/growth/GuildRules.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// A stack of the bag as the bag's order lists it.
struct BagEntry {
    int gridID = 0;
    int itemID = 0;
    int itemCount = 0;
};

/// The role's bag, and everything the player does with items. The server numbers the grids, and
/// requests name a stack by its grid; the 45 cells that the player sees are ours, so that things
/// stay where they are while others come and go. What a request changes arrives as a push; its
/// answer only tells how it went. As a catalogue it also answers what an item is.
class DTBag : public ItemCatalogue, public engine::Owner {
public:
    static constexpr int DTBAG_PAGE = 5;
    static constexpr int DTBAG_ROW = 3;
    static constexpr int DTBAG_COL = 3;
    static constexpr int DTBAG_GRID_PER_PAGE = DTBAG_ROW * DTBAG_COL;
    static constexpr int DTBAG_GRID = DTBAG_PAGE * DTBAG_GRID_PER_PAGE;

    /// The event of another stack in a grid, or of none: {grid, cell}, without a cell if nothing
    /// shows it; nothing for all of them. What came in the same message is in the bag by then.
    static constexpr const char* GRID_CHANGED = "onBagGridChanged";
    /// The event when a piece could not be strengthened. The guide may be waiting for that.
    static constexpr const char* STRENGTHEN_REFUSED = "onStrengthenRefused";
    /// The event when the role may take no more of a pill at its level, or at all: the pill.
    static constexpr const char* PILL_REFUSED = "onPillRefused";
    /// The event when something was used: {item, items}, the latter what came out of it.
    static constexpr const char* USED = "onItemUsed";
    // The events of the smithy. A strengthening took or not: {where, index, isTaken}.
    static constexpr const char* STRENGTHENED = "onStrengthened";
    static constexpr const char* COMPOSED = "onComposed";
    static constexpr const char* EXTENDED = "onExtended";
    /// Any of it was refused: why, if its code has a text.
    static constexpr const char* SMITHY_REFUSED = "onSmithyRefused";

    /// Grid to stack.
    std::map<int, ItemRecord> mBagGrid;
    /// Cell 1 to 45 to the grid shown there.
    std::map<int, int> mAllMap;
    /// The same for the tabs of the bag and for the smithy. Those screens fill them.
    std::map<int, int> mEquMap;
    std::map<int, int> mIteMap;
    std::map<int, int> mMatMap;
    std::map<int, int> mStrMap;

    void registerMsg();

    /// The stack in that grid, or nothing.
    const ItemRecord* getBagItem(int grid) const;
    /// Of an empty grid these are 0.
    int getBagItemID(int grid) const { return bagValue(grid, &ItemRecord::itemID); }
    int getBagItemCount(int grid) const { return bagValue(grid, &ItemRecord::itemCount); }
    int getBagItemTime(int grid) const { return bagValue(grid, &ItemRecord::itemTime); }
    int getBagItemStr(int grid) const { return bagValue(grid, &ItemRecord::itemStr); }
    int getBagItemStep(int grid) const { return bagValue(grid, &ItemRecord::itemStep); }
    /// The cell that shows this grid.
    std::optional<int> getGridIndex(int grid) const;
    std::optional<int> getFirstEmptyGridIndex() const;
    int getUsableGridCount() const { return DTBAG_GRID; }
    /// Nothing new finds room then; the server sends it by mail.
    bool isFull() const { return std::ssize(mBagGrid) >= getUsableGridCount(); }

    int getItemCountByItemID(int itemId) const;
    /// The grids that hold this item.
    std::map<int, ItemRecord> getItemListByItemID(int itemId) const;
    int getGuildTokenItemCount() const { return getItemCountByItemID(GuildToken); }
    std::vector<ItemRecord> getCanDonateGuildItems() const;
    /// Cell to grid of the equipment for that slot.
    std::map<int, int> getAllEquipByDressLocation(int location) const;

    /// Everything in the bag's order: by kind, then the better and the more first.
    std::vector<BagEntry> sortItem() const { return sortEquip(mBagGrid); }
    std::vector<BagEntry> sortEquip(const std::map<int, ItemRecord>& grids) const;
    bool isBefore(const ItemRecord& item, const ItemRecord& other) const;
    /// Shows everything in that order, without gaps.
    void arrangeItem();

    struct FuseChoice {
        int qualityType = 0;
        /// Place in that class's list, from 1.
        int gridIndex = 0;
    };
    bool isForOwnProfession(int itemId) const;
    /// What the materials in the bag suffice for, unless it is for another profession.
    std::vector<FuseChoice> getCanFuseEquip() const;

    /// Whether the request went out; not while the one before is unanswered.
    bool sendWearItem(int grid, int slot);
    void sendUndressItem(int slot);
    void sendSaleItem(int grid, int count);
    void sendUseItem(int grid, int count);
    /// Place 1 to 6 of the selection to grid; it may have gaps.
    void sendBatchSale(const std::map<int, int>& selection);
    void sendArrangeItems();
    bool sendStrEquip(const ItemPlace& item, int stoneId);
    void sendFuseEquip(int itemId);
    /// Hands what `source` has gained on to `target`.
    void sendExtendEquip(const ItemPlace& target, const ItemPlace& source, int materialId);
    /// Whether any of these is unanswered.
    bool isWaiting() const { return mRequests.isWaiting(); }

private:
    int bagValue(int grid, int ItemRecord::*field) const;
    /// Takes what a message says about a grid; the cell that changed, if it has one.
    std::optional<int> updateDatBagGrid(int grid, const engine::Value& values);
    void init();
    void countDown();

    void recvGetItems(const engine::Value& message);
    void recvUpdateItem(const engine::Value& message);
    void recvGetSoul(const engine::Value& message);
    void recvObtainItem(const engine::Value& message);
    void recvNoticeAutoWearEquip(const engine::Value& message);
    void recvNoticeCompose(const engine::Value& message);

    engine::Timer mExpiry;
    Requests mRequests;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/widget/Picture.h"
#include "src/base/global.h"
#include "src/rules/items/Currency.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// The square cells that show an item, a piece of equipment, a soul or an amount of something,
/// everywhere in the client:
///
///     slot->addChild(getGrid(GRIDTYPE_GOLD, {.itemCount = 500}));
///     slot->addChild(getBagGrid(of(bag.mBagGrid[grid])));
///
/// What stands in a cell is found by the tags and names below. An id that no table knows gives an
/// empty cell, so that one bad row does not cost a whole screen.

constexpr const char* GridPicture = "res/ui/GenericUI/com_grid.png";

constexpr int GridIconTag = 1;
constexpr int GridStrengthenTag = 3;  // "labStr"
constexpr int GridCountTag = 4;       // "labCount" of items, without a name elsewhere
constexpr int GridStepTag = 5;        // "labStep"

struct GridContent {
    int itemID = 0;
    std::int64_t itemCount = 1;
    int itemStr = 0;
    int itemStep = 0;
};
/// A stack of the bag, or what is worn in a slot.
inline GridContent of(const ItemRecord& item) {
    return {item.itemID, item.itemCount, item.itemStr, item.itemStep};
}

/// A cell of that `GridType`. Of items and equipment the id tells which it is, not the kind.
std::shared_ptr<engine::Picture> getGrid(int kind, const GridContent& content);
/// A cell for an entry of a reward list, where numbers up to 20 are kinds and others are ids. A tap
/// on an item or a piece of equipment shows it in detail.
std::shared_ptr<engine::Picture> getRewardsGrid(int id, std::int64_t count = 1);

std::shared_ptr<engine::Picture> getBagGrid(const GridContent& content);
std::shared_ptr<engine::Picture> getResGrid(int kind, const GridContent& content);
std::shared_ptr<engine::Picture> getCurrencyGrid(Currency currency, std::int64_t amount);
std::shared_ptr<engine::Picture> getSoulGrid(const GridContent& content);
/// These fill a slot or button of the caller's, which has to be empty.
void getItemGrid(engine::Widget& holder, int itemId, std::int64_t count);
void getEquipGrid(engine::Widget& holder, int itemId, int strengthen = 0, int step = 0);

/// The picture for an amount of that kind; empty for what has none.
std::string getResTexByItemType(int kind);
/// The picture of a currency, as large as an item's.
std::string iconOf(Currency currency);

/// Lays the frame of what is chosen around a cell, or takes it off.
void setChosen(engine::Widget& cell, bool isChosen);

}  // namespace game

/*
 * Works on a role's bag and worn pieces in memory and writes them back to the role on request. The
 * constructor loads three kept tables, after which callers spend, add and put, changing only the
 * two shelves and the ids they note down. Each shelf records which places were touched; `settle`
 * first keeps everything, then sends those places, notes the deeds, forgets the touched places and
 * recommends new pieces. A failed `spend` or `add` may have done part of its work, so the caller
 * must then drop the object without calling `keep` or `settle`.
 */
#include "practice/bag/Belongings.h"

#include <algorithm>
#include <tuple>

#include "practice/quests/Quests.h"
#include "practice/role/Herald.h"
#include "practice/role/Sheets.h"
#include "practice/server/Server.h"

namespace practice {

// A null piece is refused, so callers may pass a failed lookup straight in. Profession 0 fits
// every role.
bool canWear(Role& role, const game::EquipmentRow* piece) {
    return piece != nullptr && piece->lv <= role.level() &&
           (piece->profession == 0 || piece->profession == role.profession());
}

Belongings::Belongings(Role& role)
    : catalogue(role.tables()),
      mRole(role),
      mBag{read(role.kept("bag")), {}},
      mWorn{read(role.kept("worn")), {}} {
    for (const auto& [number, kept] : role.kept("apart").entries()) {
        // Any value other than Body counts as the bag.
        const auto where = kept["where"].whole() == Place::Body ? Place::Body : Place::Bag;
        mApart.push_back({{where, whole(kept["index"])}, Item::of(kept["item"])});
    }
}

Belongings::Items Belongings::read(const Value& kept) {
    Items items;
    for (const auto& [index, values] : kept.entries()) items[whole(index)] = Item::of(values);
    return items;
}

// Pieces already apart are tried before those found gone now, and each goes back to its former
// place if that is still bare, else to the first free cell. What is still gone or finds no room
// stays apart under its former place, so the next call tries again.
void Belongings::sortOut() {
    auto apart = std::exchange(mApart, {});
    // The pairs hold copies of both maps, so `put` may erase from the shelves during the loop.
    for (const auto& [where, items] :
         {std::pair(Place::Bag, mBag.items), std::pair(Place::Body, mWorn.items)}) {
        for (const auto& [index, item] : items) {
            if (!isGone(item.itemID)) continue;
            apart.push_back({{where, index}, item});
            put({where, index}, {});
        }
    }
    for (const auto& [former, item] : apart) {
        // Index 0 means that the item never had a place, as with `setApart`; it can only go to a
        // free cell.
        const bool isFree = former.index != 0 && at(former).itemCount == 0;
        const Place place = isFree ? former : Place{Place::Bag, freeGrid()};
        if (isGone(item.itemID) || place.index == 0) {
            mApart.push_back({former, item});
        } else {
            put(place, item);
        }
    }
}

// Cells count from 1, which leaves 0 free to mean a full bag.
int Belongings::freeGrid() const {
    for (int grid = 1; grid <= Grids; ++grid) {
        if (!mBag.items.contains(grid)) return grid;
    }
    return 0;
}

Value Belongings::written(const Items& items) {
    Value written = Value::table();
    for (const auto& [index, item] : items) written.set(index, item.values());
    return written;
}

// The index is marked even when the cell is emptied, since the client has to hear of that too.
// Erasing at a count of 0 or less lets a missing entry stand for an empty place.
void Belongings::Shelf::put(int index, const Item& item) {
    changed.insert(index);
    if (item.itemCount > 0) {
        items[index] = item;
    } else {
        items.erase(index);
    }
}

// A touched place that is now empty is sent as an empty record instead of being left out.
Value Belongings::Shelf::changes() const {
    Value news = Value::table();
    for (const int index : changed) {
        const auto found = items.find(index);
        news.set(index, (found == items.end() ? Item() : found->second).values());
    }
    return news;
}

// Gives a copy: a change to it counts only once it is handed to `put`.
Belongings::Item Belongings::at(const Place& place) const {
    const Items& items = place.where == Place::Bag ? mBag.items : mWorn.items;
    const auto found = items.find(place.index);
    return found == items.end() ? Item() : found->second;
}

int Belongings::count(int itemId) const {
    int count = 0;
    for (const auto& [grid, item] : mBag.items) {
        if (item.itemID == itemId) count += item.itemCount;
    }
    return count;
}

void Belongings::put(const Place& place, const Item& item) {
    (place.where == Place::Bag ? mBag : mWorn).put(place.index, item);
}

// Goes through the ids in the given order, and for each through the cells from the lowest. With
// stacks of 3 and 5 and a count of 6, the first is used up, the second keeps 2, and the count ends
// at 0. When there are too few, those found are already taken from this object.
bool Belongings::spend(const std::vector<int>& itemIds, int count) {
    for (const int itemId : itemIds) {
        // Loops over a copy, because `put` erases a stack that is used up.
        for (const auto& [grid, held] : Items(mBag.items)) {
            if (held.itemID != itemId || count <= 0) continue;
            Item left = held;
            left.itemCount -= std::min(count, held.itemCount);
            count -= held.itemCount - left.itemCount;
            mBag.put(grid, left);
        }
    }
    return count <= 0;
}

// Stops at the first material that is lacking; those before it stay taken. An id that is listed
// twice has to be covered twice, since the second search sees what the first has left.
bool Belongings::spendAll(const std::vector<game::ItemCount>& materials) {
    return std::ranges::all_of(materials, [this](const game::ItemCount& material) {
        return spend({material.id}, material.count);
    });
}

// What has no props row, such as equipment, doesn't stack. The lower bound of 1 keeps `add` able
// to lay something into an empty cell.
int Belongings::mostInOneGrid(int itemId) const {
    const game::PropsItemRow* row = catalogue.isProps(itemId);
    return row == nullptr ? 1 : std::max(row->count, 1);
}

bool Belongings::isGone(int itemId) const {
    const game::Tables& tables = mRole.tables();
    return practice::isGone(tables.TB_equipment, itemId) &&
           practice::isGone(tables.TB_propsItem, itemId);
}

bool Belongings::add(int itemId, int count) {
    if (!catalogue.getItem(itemId)) return false;
    const int most = mostInOneGrid(itemId);
    // The first pass tops up stacks that are there, the second opens empty cells. With a limit of
    // 99, a stack of 95 and 10 to add, 4 go onto the stack and 6 into a new cell.
    for (const bool isNewGrid : {false, true}) {
        for (int grid = 1; grid <= Grids && count > 0; ++grid) {
            Item item = at({Place::Bag, grid});
            if (isNewGrid != (item.itemCount == 0)) continue;
            if (isNewGrid) item.itemID = itemId;
            const int added = std::min(count, most - item.itemCount);
            // Passes over cells with another item and stacks that are full.
            if (item.itemID != itemId || added <= 0) continue;
            item.itemCount += added;
            // A stack keeps as long as the freshest in it.
            item.itemTime = std::max(catalogue.getValidTime(itemId), 0);
            count -= added;
            mBag.put(grid, item);
            if (catalogue.isEquip(itemId) != nullptr) mNewPieces.insert(itemId);
        }
    }
    return count <= 0;
}

// Whatever `add` can't fit into the bag is left out without notice.
void Belongings::provide(const std::vector<game::ItemCount>& materials, int times) {
    for (const game::ItemCount& material : materials) {
        if (count(material.id) == 0) add(material.id, material.count * times);
    }
}

// Empties every cell, sorts the stacks and lays them out again from cell 1. All cells used before
// or after are thereby marked as changed.
void Belongings::collate() {
    std::vector<Item> items;
    for (const auto& [grid, item] : Items(mBag.items)) {
        items.push_back(item);
        mBag.put(grid, {});
    }
    std::ranges::stable_sort(items, [this](const Item& one, const Item& other) {
        return catalogue.isBefore(one.itemID, other.itemID);
    });
    // No item lies in cell 0, so the first stack has nothing to merge with and goes to cell 1.
    int grid = 0;
    for (Item& item : items) {
        // The stack before may have room for some of these.
        Item before = at({Place::Bag, grid});
        if (before.itemID == item.itemID) {
            // With a limit of 99, 90 in the stack before and 20 here, 9 move over and 11 open the
            // next cell. The lower bound of 0 covers a stack that is already above its limit.
            const int moved =
                std::clamp(mostInOneGrid(item.itemID) - before.itemCount, 0, item.itemCount);
            before.itemCount += moved;
            before.itemTime = std::max(before.itemTime, item.itemTime);
            item.itemCount -= moved;
            mBag.put(grid, before);
        }
        if (item.itemCount > 0) mBag.put(++grid, item);
    }
}

// Sorting out comes first, so that the tables written below agree on what lies apart. The marks of
// changed places remain for `settle`.
void Belongings::keep() {
    sortOut();
    mRole.keep("bag", written(mBag.items));
    mRole.keep("worn", written(mWorn.items));
    Value apart = Value::list({});
    for (const auto& [former, item] : mApart) {
        apart.append(Value::table(
            {{"where", former.where}, {"index", former.index}, {"item", item.values()}}));
    }
    mRole.keep("apart", apart);
}

void Belongings::settle() {
    keep();
    if (!mBag.changed.empty()) {
        mRole.push(protocolno::BAG_ITEM_CHANGE, mBag.changes(), msgno::BAG_CHANGE_ITEM_SUC);
    }
    if (!mWorn.changed.empty()) {
        mRole.push(protocolno::PLAYER_EQUIP_UPDATE, mWorn.changes(),
                   msgno::PLAYER_EQUIP_UPDATE_SUC);
    }
    // Reports the total in the bag, not what was gained, so naming an item once per changed cell
    // repeats the same figure.
    for (const int grid : mBag.changed) {
        const int itemId = at({Place::Bag, grid}).itemID;
        noteDeed(mRole, {.kind = game::QuestTarget::OrderTypeIs::obtain,
                         .subject = itemId,
                         .reached = count(itemId)});
    }
    // Without this a second `settle` on the same object would send these places again. The
    // recommendation follows the bag's changes because it points the client to cells by number.
    mBag.changed.clear();
    mWorn.changed.clear();
    recommend();
}

// Follows the advance table until the level of `better` is reached. In a line of levels 10, 20 and
// 30, the first becomes the last by way of the second; arriving at a different piece of level 30
// gives false.
bool Belongings::becomes(int itemId, int better) const {
    const game::Tables& tables = mRole.tables();
    const int level = catalogue.getLv(better);
    while (itemId != better && itemId != 0 && catalogue.getLv(itemId) < level) {
        const game::AdvanceRow* next = tables.TB_advance.find(itemId);
        itemId = next == nullptr ? 0 : next->advanced_id;
    }
    return itemId == better;
}

bool Belongings::putOnOrSell(int itemId, Value& earned) {
    const game::EquipmentRow* piece = catalogue.isEquip(itemId);
    // This also turns away items that aren't equipment, for which the piece is null.
    if (!canWear(mRole, piece)) return false;
    const Place place{Place::Body, piece->dress_location};
    Item worn = at(place);
    // Remembered here because the worn record may get its new id before the old piece is paid for.
    const int former = worn.itemID;
    const Sheets& sheets = mRole.server().shared<Sheets>();
    const bool isCommon = mRole.tables().TB_advance.has(itemId);
    const auto payFor = [&](int outgrown) {
        const std::int64_t price = catalogue.getSellMoney(outgrown);
        // Only adds to the caller's tally; the role's money isn't touched here.
        earned.set("money", earned["money"].whole() + price);
        mSold.push_back(outgrown);
    };
    if (worn.itemCount == 0) {
        // His weapon he takes up himself, which is how a newcomer learns to wear things.
        if (catalogue.isWeapon(itemId)) return false;
        put(place, {.itemID = itemId, .itemCount = 1});
        mPutOn.push_back(itemId);
    } else if (isCommon && sheets.powerOf({.itemID = itemId}) <= sheets.powerOf(worn)) {
        payFor(itemId);
    } else if (worn.itemStep == 0 && becomes(former, itemId)) {
        // Only the id changes, so the worn record keeps its strengthening.
        worn.itemID = itemId;
        put(place, worn);
        mPutOn.push_back(itemId);
        payFor(former);
    } else {
        return false;
    }
    return true;
}

void Belongings::tellPutOn() {
    if (mPutOn.empty() && mSold.empty()) return;
    const double left = mRole.where.readsUntil - mRole.server().seconds();
    if (!mRole.seesTown() || left > 0) {
        // The delayed call works on a copy, since this object may be gone by then. If the time
        // still isn't right, the copy puts itself off again in the same way. It holds a reference
        // to the role, hence the tie to the role's life.
        const auto tellThen = [told = *this]() mutable { told.tellPutOn(); };
        // Waits out the rounds still being shown, or else looks again every second until the role
        // sees the town.
        return mRole.server().later(left > 0 ? left : 1, engine::whileAlive(&mRole, tellThen));
    }
    for (const int piece : std::exchange(mPutOn, {})) {
        mRole.push(protocolno::PLAYER_AUTO_EQUIP, Value::list({piece}),
                   msgno::PLAYER_EQUIP_AUTO_SUCC);
    }
    std::string names;
    std::int64_t price = 0;
    for (const int piece : std::exchange(mSold, {})) {
        names += (names.empty() ? "" : "、") + catalogue.getName(piece);
        price += catalogue.getSellMoney(piece);
    }
    if (names.empty()) return;
    tellAsSystem(mRole, names + "用不上了，替你卖了" + std::to_string(price) + "金币。");
}

// Written to the role at once, not at `settle`, so call it only when the request can no longer
// fail. It replaces an earlier mark for the same piece.
void Belongings::onlyOffer(int itemId) {
    mRole.keep("finds", mRole.kept("finds").set(itemId, OnlyOffered));
}

void Belongings::offerFor(int location) {
    for (const auto& [grid, item] : mBag.items) {
        const game::EquipmentRow* piece = catalogue.isEquip(item.itemID);
        if (piece != nullptr && piece->dress_location == location && canWear(mRole, piece))
            onlyOffer(piece->id);
    }
}

void Belongings::recommend() {
    const Value before = mRole.kept("finds");
    Value finds = before;
    for (const int itemId : std::exchange(mNewPieces, {})) {
        // A mark that is already there wins, so a piece meant only to be offered isn't turned into
        // one to put on or sell.
        if (!finds.has(itemId)) finds.set(itemId, PutOnOrSold);
    }
    // Only pieces that are still too high come back; all other marks end here, whether their piece
    // was recommended or not.
    if (finds.size() > 0) finds = offer(finds);
    if (finds != before) mRole.keep("finds", finds);
}

Value Belongings::offer(const Value& finds) {
    Value tooHigh = Value::table();
    const Sheets& sheets = mRole.server().shared<Sheets>();
    // By its gain, its steps and its levels: not all of these add power. The last is its grid.
    std::map<int, std::tuple<std::int64_t, int, int, int>> bestOfSlot;
    for (const auto& [grid, item] : mBag.items) {
        const game::EquipmentRow* piece = catalogue.isEquip(item.itemID);
        if (piece == nullptr || !finds.has(piece->id)) continue;
        if (piece->lv > mRole.level()) tooHigh.set(piece->id, finds[piece->id]);
        if (!canWear(mRole, piece)) continue;
        const Item worn = at({Place::Body, piece->dress_location});
        const std::int64_t gain = sheets.powerOf(item) - sheets.powerOf(worn);
        // A new entry starts as all zeros, so a piece that would lose power can't replace it. On
        // equal gain the steps decide, then the levels, then the higher cell.
        auto& best = bestOfSlot[piece->dress_location];
        best = std::max(best, {gain, item.itemStep, item.itemStr, grid});
    }
    Value better = Value::table();
    for (const auto& [slot, best] : bestOfSlot) {
        const auto [gain, step, level, grid] = best;
        // Drops places where nothing beats the worn piece, including the untouched zero entry,
        // whose cell 0 doesn't exist.
        if (gain <= 0) continue;
        better.set(at({Place::Bag, grid}).itemID,
                   Value::table({{"bag_index", grid}, {"add_fighting", gain}}));
    }
    if (better.size() > 0) mRole.push(protocolno::PUSH_HIGHFIGHTING_EQUIP, better);
    return tooHigh;
}

}  // namespace practice

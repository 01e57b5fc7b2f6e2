#include <algorithm>
#include <ranges>

#include "practice/bag/Belongings.h"
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/items/Currency.h"

namespace practice {

namespace {

using Item = Belongings::Item;
using Place = Belongings::Place;

/// Something to try everything out with: stones, runes, gold, gift boxes and guild tokens.
constexpr std::pair<int, int> FirstItems[] = {{14010001, 60}, {14010002, 30}, {14010003, 20},
                                              {14010004, 10}, {14010101, 3},  {14010102, 2},
                                              {14020104, 5},  {14110005, 2},  {14010010, 10}};

/// The two simplest pieces for every slot: a weapon and clothes are worn, the rest is in the bag.
void equip(Belongings& items, const game::Tables& tables, int profession) {
    std::vector<const game::EquipmentRow*> pieces;
    for (const game::EquipmentRow& row : tables.TB_equipment) {
        if (row.profession == 0 || row.profession == profession) pieces.push_back(&row);
    }
    std::ranges::sort(pieces, {}, [](const auto* row) { return std::pair(row->lv, row->id); });
    std::map<int, int> given;
    for (const game::EquipmentRow* row : pieces) {
        const int slot = row->dress_location;
        if (slot < 1 || slot > Belongings::Slots || given[slot] == 2) continue;
        if (++given[slot] == 1 && slot <= game::EquipmentRow::Dress_locationIs::clothes) {
            items.put({Place::Body, slot}, {.itemID = row->id, .itemCount = 1});
        } else {
            items.add(row->id, 1);
        }
    }
}

/// Beside the first items, a ready-made hero has food, books, and what the smithies, the mount and
/// his skills ask for. What depends on how far he has come is provided where that is settled.
constexpr std::pair<int, int> Provisions[] = {
    {14000002, 12}, {14000003, 2},  {14000006, 3},  {14000008, 5},  {14000021, 5},
    {14020301, 8},  {14020342, 40}, {14020401, 99}, {14020421, 99}, {14020441, 99},
    {14020521, 80}, {14020561, 20}, {14020601, 60}, {14110101, 3}};

/// He wears the best of every slot, and carries the next best weapon for the forge.
void packSoFar(Role& role) {
    std::vector<const game::EquipmentRow*> pieces = role.tables().TB_equipment.byId();
    std::erase_if(pieces, [&](const auto* row) { return !canWear(role, row); });
    std::ranges::stable_sort(pieces, std::greater(),
                             [](const auto* row) { return std::pair(row->lv, row->quality); });
    Belongings items(role);
    std::map<int, int> given;
    for (const game::EquipmentRow* row : pieces) {
        const int rank = ++given[row->dress_location];
        if (rank == 1) {
            items.put({Place::Body, row->dress_location}, {.itemID = row->id, .itemCount = 1});
        } else if (rank == 2 &&
                   row->dress_location == game::EquipmentRow::Dress_locationIs::weapon) {
            items.add(row->id, 1);
        }
    }
    for (const auto& [itemId, count] : FirstItems) items.add(itemId, count);
    for (const auto& [itemId, count] : Provisions) items.add(itemId, count);
    items.keep();
}

void tellItems(Role& role) {
    Belongings items(role);
    // Whoever begins with his first fight comes with empty hands, and has all he carries from the
    // story.
    if (role.record()["bag"].isNothing() && !role.server().settings().firstFights) {
        equip(items, role.tables(), role.profession());
        for (const auto& [itemId, count] : FirstItems) items.add(itemId, count);
    }
    items.keep();
    role.push(protocolno::PLAYER_GET_EQUIP_DATA, role.kept("worn"),
              msgno::PLAYER_GET_EQUIP_DATA_SUC);
    role.push(protocolno::BAG_GET_ITEM_LIST, role.kept("bag"), msgno::BAG_GET_ITEM_LIST_SUC);
}

/// The offer of a newcomer's first weapon may have gone with his line.
void offerWeapon(Role& role) {
    constexpr int Hand = game::EquipmentRow::Dress_locationIs::weapon;
    Belongings items(role);
    if (items.at({Place::Body, Hand}).itemCount > 0) return;
    items.offerFor(Hand);
    items.settle();
}

void putOn(Role& role, const Request& request) {
    const Place grid{Place::Bag, whole(request.payload[1])};
    const Place slot{Place::Body, whole(request.payload[2])};
    Belongings items(role);
    const Item item = items.at(grid);
    const game::EquipmentRow* piece = items.catalogue.isEquip(item.itemID);
    if (!canWear(role, piece) || piece->dress_location != slot.index) {
        return request.reply(piece == nullptr ? msgno::BAG_NOT_ITEM : msgno::BAG_CANNOT_WEAR);
    }
    items.put(grid, items.at(slot));
    items.put(slot, item);
    items.settle();
    request.reply(msgno::BAG_EQUIP_ITEM_SUC);
}

void takeOff(Role& role, const Request& request) {
    const Place slot{Place::Body, whole(request.payload[1])};
    Belongings items(role);
    const Item item = items.at(slot);
    const int grid = items.freeGrid();
    if (item.itemCount == 0) {
        request.reply(msgno::BAG_NOT_ITEM);
    } else if (grid == 0) {
        request.reply(msgno::BAG_FULL);
    } else {
        items.put({Place::Bag, grid}, item);
        items.put(slot, {});
        items.settle();
        request.reply(msgno::BAG_UNEQUIP_ITEM_SUC);
    }
}

/// Takes the items away and adds their price to `price`. False for what nobody buys.
bool sell(Belongings& items, int grid, int count, Value& price) {
    Item item = items.at({Place::Bag, grid});
    const auto row = items.catalogue.getItem(item.itemID);
    if (!row || !row->can_sell || count < 1 || count > item.itemCount) return false;
    const char* currency =
        fieldOf(game::currencyOfPriceUnit(row->price_unit).value_or(game::Currency::Coins));
    price.set(currency, price[currency].whole() + std::int64_t{row->sell_money} * count);
    item.itemCount -= count;
    items.put({Place::Bag, grid}, item);
    return true;
}

void sellOne(Role& role, const Request& request) {
    Belongings items(role);
    Value price = Value::table();
    if (!sell(items, whole(request.payload[1]), whole(request.payload[2]), price)) {
        return request.reply(msgno::BAG_CANNOT_SELL);
    }
    items.settle();
    request.reply(msgno::BAG_SELL_ITEM_SUC);
    earn(role, price);
}

/// All of them or none.
void sellMany(Role& role, const Request& request) {
    Belongings items(role);
    Value price = Value::table();
    const auto grids = request.payload[1].entries();
    const bool areSold = std::ranges::all_of(grids, [&](const Value::Entry& entry) {
        const int grid = whole(entry.second);
        return sell(items, grid, items.at({Place::Bag, grid}).itemCount, price);
    });
    if (grids.empty() || !areSold) {
        return request.reply(msgno::BAG_CANNOT_SELL);
    }
    items.settle();
    request.reply(msgno::BAG_QUICKSELL_ITEM_SUCC);
    earn(role, price);
}

/// What a gift box holds this time for somebody like the role; nothing for what is no gift box.
const game::GiftRow* unwrap(Role& role, int itemId) {
    const int level = role.level(), profession = role.profession();
    std::int64_t luck = role.server().chance().whole(1, game::ChancePerMillion::certain);
    const game::GiftRow* gift = nullptr;
    for (const game::GiftRow& row : role.tables().TB_gift) {
        if (row.gifts_id != itemId || !game::isGiftFor(row, profession, level)) continue;
        if (luck <= 0) break;
        gift = &row;
        luck -= row.introduction.parts;
    }
    return gift;
}

/// All that comes out of one gift box, the bags in it opened too.
std::vector<game::ItemCount> unpack(Role& role, int boxId) {
    const game::GiftRow* gift = unwrap(role, boxId);
    if (gift == nullptr) return {};
    std::vector<game::ItemCount> things;
    for (int bag = 0; bag < gift->num; ++bag) {
        const game::GiftRow* content = unwrap(role, gift->item_id);
        if (content == nullptr) return {{gift->item_id, gift->num}};
        things.push_back({content->item_id, content->num});
    }
    return things;
}

/// The role grows with a pill, but only so often with the same one, and not too fast.
bool swallow(Role& role, const game::PharmaceuticalRow& pill, int count) {
    Value forge = role.kept("forge");
    Value drug = forge["drugs"][pill.id];
    const std::int64_t uses = drug["use_count"].whole() + count;
    const int level = role.level();
    if (uses > pill.use_limit || uses * pill.level_diff > level) return false;
    drug.set("activate", drug["activate"].whole()).set("use_count", uses);
    Value drugs = forge["drugs"];
    role.keep("forge", forge.set("drugs", drugs.set(pill.id, drug)));
    role.push(protocolno::FIREMON_UPDATE_LIST,
              Value::table({{"data", Value::table({{pill.id, drug}})}}));
    return true;
}

/// Uses up to so many of what lies there, as long as there is room for what comes out of it, and
/// gives how many.
int consume(Role& role, Belongings& items, const Place& grid, int count, Value& gained) {
    for (int used = 0; used < count; ++used) {
        Item left = items.at(grid);
        --left.itemCount;
        const std::vector<game::ItemCount> things = unpack(role, left.itemID);
        const auto open = [&](Belongings& bag) {
            bag.put(grid, left);
            return std::ranges::all_of(things, [&](const game::ItemCount& thing) {
                return bag.add(thing.id, thing.count);
            });
        };
        // An attempt that fails halfway has taken up room already.
        if (Belongings trial(items); !open(trial)) return used;
        open(items);
        for (const game::ItemCount& thing : things)
            gained.set(thing.id, gained[thing.id].whole() + thing.count);
    }
    return count;
}

/// Why the role cannot use so many of what lies there; SUCCESS when he can.
int refusalOf(Role& role, const Item& item, int count) {
    const game::PropsItemRow* row = role.tables().TB_propsItem.find(item.itemID);
    if (count > item.itemCount) return msgno::BAG_NOT_ITEM;
    if (row == nullptr || !row->isCanUse || count < 1 || (count > 1 && !row->isBatchUse)) {
        return msgno::BAG_CANNOT_USE;
    }
    if (isUsedInVain(role, *row)) return msgno::GROWTH_AT_TOP;
    const game::Tables& tables = role.tables();
    const bool isPill = game::ItemCatalogue(tables).isForgedrug(row->id);
    if (isPill && !tables.TB_pharmaceutical.has(row->id)) return msgno::BAG_CANNOT_USE;
    // Another server may know what it does.
    const bool isKnown = row->effect.empty() || effectOf(role, *row, count).size() > 0;
    return isKnown ? msgno::SUCCESS : msgno::BAG_CANNOT_USE;
}

/// How many of them do all that so many do: books that he has no level left for stay in the bag.
int usefulOf(Role& role, const game::PropsItemRow& row, int count) {
    const Value effect = effectOf(role, row, count);
    if (effect.size() == 0) return count;
    const auto suffices = [&](int fewer) { return effectOf(role, row, fewer) == effect; };
    return *std::ranges::lower_bound(std::views::iota(1, count + 1), true, {}, suffices);
}

void use(Role& role, const Request& request) {
    const Place grid{Place::Bag, whole(request.payload[1])};
    const int wanted = whole(request.payload[2]);
    Belongings items(role);
    const Item item = items.at(grid);
    const int refusal = refusalOf(role, item, wanted);
    if (refusal != msgno::SUCCESS) return request.reply(refusal);

    const game::PropsItemRow& row = *items.catalogue.isProps(item.itemID);
    Value gained = Value::table();
    // Gifts that the bag has no room for stay closed.
    const int count = consume(role, items, grid, usefulOf(role, row, wanted), gained);
    if (count == 0) return request.reply(msgno::BAG_FULL);
    const game::PharmaceuticalRow* pill = role.tables().TB_pharmaceutical.find(row.id);
    if (pill != nullptr && !swallow(role, *pill, count)) {
        return request.reply(msgno::FORGE_DRUG_COUNT_ERR, row.id);
    }
    items.settle();
    request.reply(msgno::BAG_USE_ITEM_SUC, gained);
    if (gained.size() > 0) role.push(protocolno::ITEM_GIFT_OPEN, gained);
    earn(role, effectOf(role, row, count));
    noteDeed(role,
             {.kind = game::QuestTarget::OrderTypeIs::use, .subject = row.id, .count = count});
}

/// What does not keep loses the time that has passed, and leaves the bag when it has none left. The
/// client counts down by itself and hears only of that.
void spoil(Role& role) {
    const game::Time now = role.now();
    const game::Time passed = now - role.record()["spoiltAt"].whole(now);
    role.keep("spoiltAt", now);
    if (passed <= 0) return;
    Value bag = role.kept("bag");
    std::vector<int> spoilt;
    for (const auto& [grid, values] : bag.entries()) {
        Item item = Item::of(values);
        if (item.itemTime > passed) {
            item.itemTime -= static_cast<int>(passed);
            bag.set(grid, item.values());
        } else if (item.itemTime > 0) {
            spoilt.push_back(whole(grid));
        }
    }
    role.keep("bag", bag);
    if (spoilt.empty()) return;
    Belongings items(role);
    for (const int grid : spoilt) items.put({Place::Bag, grid}, {});
    items.settle();
}

/// What was too high for him is put on like a new reward. A piece that the smith has already worked
/// on would lose that, so it stays in the bag.
void wearWhatWaited(Role& role) {
    const Value finds = role.kept("finds");
    Value earned = Value::table();
    Belongings items(role);
    for (const auto& [grid, item] : Belongings::Items(items.bag())) {
        const bool isNew = item == Item{.itemID = item.itemID, .itemCount = 1};
        if (isNew && finds[item.itemID].whole() == Belongings::PutOnOrSold &&
            items.putOnOrSell(item.itemID, earned)) {
            items.put({Place::Bag, grid}, {});
        }
    }
    items.settle();
    earn(role, earned);
    items.tellPutOn();
}

/// The client hears of every grid that was in use, because it only merges what it is told.
void collate(Role& role, const Request& request) {
    Belongings items(role);
    items.collate();
    items.keep();
    request.reply(msgno::BAG_COLLATING_ITEM_LIST_SUCC, items.bagChanges());
}

}  // namespace

void addBag(Features& features) {
    features.atLogin(tellItems);
    features.atLogin(offerWeapon);
    features.atOutfit(packSoFar);
    features.atRising(wearWhatWaited);
    features.everySecond(spoil);
    features.inGame(protocolno::BAG_EQUIP_ITEM, putOn);
    features.inGame(protocolno::BAG_UNEQUIP_ITEM, takeOff);
    features.inGame(protocolno::BAG_SELL_ITEM, sellOne);
    features.inGame(protocolno::BAG_QUICK_SELL_ITEM, sellMany);
    features.inGame(protocolno::BAG_USE_ITEM, use);
    features.inGame(protocolno::BAG_COLLATING_ITEM_LIST, collate);
}

}  // namespace practice

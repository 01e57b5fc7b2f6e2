#include <algorithm>

#include "practice/Features.h"

namespace practice {

namespace {

// Items lie in the grids of the bag and in the slots of the body, each as [item id, count, seconds
// left, strengthen level, step]. A count of 0 tells the client that a place has become empty.

constexpr int Grids = 45;
constexpr int Slots = 8;

Value nothing() {
    return Value::list({0, 0, 0, 0, 0});
}

Value orNothing(const Value& item) {
    return item.isTable() ? item : nothing();
}

void tellItems(Session& session) {
    session.push(protocolno::PLAYER_GET_EQUIP_DATA, session.kept("worn"),
                 msgno::PLAYER_GET_EQUIP_DATA_SUC);
    session.push(protocolno::BAG_GET_ITEM_LIST, session.kept("bag"), msgno::BAG_GET_ITEM_LIST_SUC);
}

/// What lies in the bag's grid and what is worn in the slot change places.
void swap(Session& session, std::int64_t grid, std::int64_t slot) {
    Value bag = session.kept("bag");
    Value worn = session.kept("worn");
    const Value fromBag = bag[grid];
    const Value fromBody = worn[slot];
    session.keep("bag", bag.set(grid, fromBody));
    session.keep("worn", worn.set(slot, fromBag));
    session.push(protocolno::BAG_ITEM_CHANGE, Value::table({{grid, orNothing(fromBody)}}),
                 msgno::BAG_CHANGE_ITEM_SUC);
    session.push(protocolno::PLAYER_EQUIP_UPDATE, Value::table({{slot, orNothing(fromBag)}}),
                 msgno::PLAYER_EQUIP_UPDATE_SUC);
}

void putOn(Session& session, const Request& request) {
    const std::int64_t grid = request.payload[1].whole();
    const std::int64_t slot = request.payload[2].whole();
    if (slot < 1 || slot > Slots || !session.kept("bag")[grid].isTable()) {
        session.reply(request, msgno::FAILED);
        return;
    }
    swap(session, grid, slot);
    session.reply(request, msgno::BAG_EQUIP_ITEM_SUC);
}

std::int64_t firstFreeGrid(const Value& bag) {
    std::int64_t grid = 1;
    while (bag[grid].isTable()) ++grid;
    return grid;
}

void takeOff(Session& session, const Request& request) {
    const std::int64_t slot = request.payload[1].whole();
    const std::int64_t grid = firstFreeGrid(session.kept("bag"));
    if (!session.kept("worn")[slot].isTable()) {
        session.reply(request, msgno::FAILED);
    } else if (grid > Grids) {
        session.reply(request, msgno::BAG_FULL);
    } else {
        swap(session, grid, slot);
        session.reply(request, msgno::BAG_UNEQUIP_ITEM_SUC);
    }
}

/// The items move together, the same ones side by side. The client hears of every grid that was in
/// use, because it only merges what it is told.
void collate(Session& session, const Request& request) {
    const Value bag = session.kept("bag");
    std::vector<Value> items;
    Value changes = Value::table();
    for (const auto& [grid, item] : bag.entries()) {
        items.push_back(item);
        changes.set(grid, nothing());
    }
    std::stable_sort(items.begin(), items.end(),
                     [](const Value& a, const Value& b) { return a[1].whole() < b[1].whole(); });
    const Value collated = Value::list(items);
    for (const auto& [grid, item] : collated.entries()) changes.set(grid, item);
    session.keep("bag", collated);
    session.reply(request, msgno::BAG_COLLATING_ITEM_LIST_SUCC, changes);
}

}  // namespace

void addBag(Features& features) {
    features.atLogin(tellItems);
    features.inGame(protocolno::BAG_EQUIP_ITEM, putOn);
    features.inGame(protocolno::BAG_UNEQUIP_ITEM, takeOff);
    features.inGame(protocolno::BAG_COLLATING_ITEM_LIST, collate);
}

}  // namespace practice

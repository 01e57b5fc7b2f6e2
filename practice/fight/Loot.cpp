/*
 * Draws what a monster or a barrier leaves to one role, and turns the result into the table that
 * the client is told. Both drawLoot() overloads start from drawFrom(), which rolls money, items
 * and potions and adds the VIP's share, and then put in what is peculiar to their kind. Since that
 * comes afterwards, souls, quest items and bound gold are not raised by the VIP level.
 */
#include "practice/fight/Loot.h"

#include <algorithm>

#include "practice/quests/Quests.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// A place that the text lacks reads as 0, so short columns need no check by the callers.
int numberAt(const game::PipeText& text, std::size_t place) {
    return place < text.numbers.size() ? static_cast<int>(text.numbers[place]) : 0;
}

/// Of "amount|chance".
int drawAmount(Role& role, const game::PipeText& text) {
    // The amount falls whole or not at all: "2|50" gives 2 when the chance of 50 comes up, else 0.
    return isLucky(role, numberAt(text, 1)) ? numberAt(text, 0) : 0;
}

/// Of "chance|least|most".
std::int64_t drawMoney(Role& role, const game::PipeText& text) {
    // Here the chance stands first, unlike in drawAmount().
    if (!isLucky(role, numberAt(text, 0))) return 0;
    return role.server().chance().whole(numberAt(text, 1), numberAt(text, 2));
}

/// A weapon for another hand would only fill his bag.
bool isForAnother(Role& role, int itemId) {
    const game::EquipmentRow* piece = role.tables().TB_equipment.find(itemId);
    // Profession 0 suits everyone, and an id that is not in TB_equipment is no weapon and passes.
    return piece != nullptr && piece->profession != 0 && piece->profession != role.profession();
}

std::vector<game::ItemCount> drawItems(Role& role, const std::vector<int>& lists) {
    const game::Tables& tables = role.tables();
    const int level = role.level();
    std::vector<game::ItemCount> items;
    // Every listed row is drawn by itself, so one foe can leave several items, even the same one
    // twice. Both level bounds are inclusive.
    for (const game::DropRow& row : tables.TB_drop) {
        const bool isListed = std::ranges::find(lists, row.dropRefId) != lists.end();
        if (!isListed || level < row.lowLevel || level > row.highLevel) continue;
        if (!isLucky(role, row.obtainRate.parts)) continue;
        const int itemId = numberAt(row.itemRefIds, 0);
        // The draw is over by now: a piece for another profession is left out and nothing takes
        // its place.
        if (isForAnother(role, itemId)) continue;
        // A missing or zero count means one piece.
        items.push_back({itemId, std::max(numberAt(row.itemRefIds, 1), 1)});
    }
    return items;
}

/// What monsters and barriers have in common.
template <class Row>
Loot drawFrom(Role& role, const Row& row, const std::vector<int>& lists) {
    Loot loot{.prize = {.exp = row.dropExp,
                        .money = drawMoney(role, row.dropMoney),
                        .items = drawItems(role, lists)},
              .healing = drawAmount(role, row.redMedicine),
              .energy = drawAmount(role, row.blueMedicine)};
    if (const game::VIPRow* favours = role.vip()) {
        // Rounded up, or the first foes would bring nothing more.
        const auto add = [](std::int64_t& sum, int percent) { sum += (sum * percent + 99) / 100; };
        // With 10 percent, 7 becomes 8, as (70 + 99) / 100 is 1; a sum of 0 stays 0.
        add(loot.prize.exp, favours->exp);
        add(loot.prize.money, favours->money);
    }
    return loot;
}

}  // namespace

Value Loot::drops(const game::Tables& tables) const {
    Value kinds = Value::table();
    const auto add = [&](const char* kind, const game::ItemCount& thing) {
        // Entries with the same id are summed, 2 and 3 to 5, where setting alone would keep just
        // the last.
        const std::int64_t before = kinds[kind][thing.id].whole();
        kinds.at(kind).set(thing.id, before + thing.count);
    };
    // Kinds with nothing in them are left out, which keeps the table empty when nothing fell.
    if (prize.exp > 0) kinds.set("exp", prize.exp);
    if (prize.money > 0) kinds.set("money", prize.money);
    if (prize.boundGold > 0) kinds.set("lock_gold", prize.boundGold);
    for (const game::ItemCount& item : prize.items) {
        add(tables.TB_equipment.has(item.id) ? "equip" : "item", item);
    }
    for (const game::ItemCount& soul : prize.souls) add("soul", soul);
    if (healing > 0) kinds.set("HP", Value::list({healing}));
    if (energy > 0) kinds.set("MP", Value::list({energy}));
    return kinds;
}

Loot drawLoot(Role& role, const game::MonsterRow& monster) {
    Loot loot = drawFrom(role, monster, monster.dropRefId);
    // Quest items skip the chance and the profession: one of each that the role is looking for.
    for (const int item : monster.questDropItem) {
        if (isLookingFor(role, item)) loot.prize.items.push_back({item, 1});
    }
    // A `soulId` of 0 means that the monster has no soul, and then no chance is drawn.
    const int souls = monster.soulId == 0 ? 0 : drawAmount(role, monster.soulProbability);
    if (souls > 0) loot.prize.souls.push_back({monster.soulId, souls});
    return loot;
}

Loot drawLoot(Role& role, const game::BarrierRow& barrier) {
    Loot loot = drawFrom(role, barrier, {barrier.dropRefId});
    loot.prize.boundGold = drawMoney(role, barrier.dropIngots);
    return loot;
}

}  // namespace practice

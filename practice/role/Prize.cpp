/*
 * Gathers what a role has won and hands it over. Prizes are added up first, with things of the
 * same id on one pile, and `award` then gives items, earnings and souls in one go. The last two
 * functions turn rows of the tables into items and items into lists for messages.
 */
#include "practice/role/Prize.h"

#include <algorithm>

#include "practice/growth/Souls.h"
#include "practice/role/Purse.h"
#include "practice/role/Reward.h"

namespace practice {

namespace {

// Piles keep the order in which their ids first came: 2 of id 5, and then 3 of id 5 and 1 of id 7,
// make 5 of id 5 and 1 of id 7.
void pileUp(std::vector<game::ItemCount>& pile, const std::vector<game::ItemCount>& more) {
    for (const game::ItemCount& thing : more) {
        const auto same = std::ranges::find(pile, thing.id, &game::ItemCount::id);
        if (same == pile.end()) {
            pile.push_back(thing);
        } else {
            same->count += thing.count;
        }
    }
}

}  // namespace

Prize& Prize::operator+=(const Prize& more) {
    exp += more.exp;
    SP += more.SP;
    money += more.money;
    boundGold += more.boundGold;
    pileUp(items, more.items);
    pileUp(souls, more.souls);
    return *this;
}

void award(Role& role, const Prize& prize, bool isResultShown) {
    give(role, prize.items, {});
    earn(role,
         Value::table({{"exp", prize.exp},
                       {"SP", prize.SP},
                       {"money", prize.money},
                       {"lock_gold", prize.boundGold}}),
         isResultShown);
    giveSouls(role, prize.souls);
}

void tellGained(Role& role, const std::vector<game::ItemCount>& items) {
    Value gained = Value::table();
    // Keyed by id, so of two entries with the same id the later count stands. Piles joined by
    // `pileUp` add such counts up beforehand.
    for (const game::ItemCount& item : items) gained.set(item.id, item.count);
    role.push(protocolno::ITEM_GIFT_OPEN, gained);
}

std::vector<game::ItemCount> itemsOf(const std::vector<game::PipeText>& entries) {
    std::vector<game::ItemCount> items;
    for (const game::PipeText& entry : entries) {
        // An entry needs an id and a count; a shorter one is passed over, and numbers after the
        // second are not read.
        if (entry.numbers.size() < 2) continue;
        items.push_back({static_cast<int>(entry.numbers[0]), static_cast<int>(entry.numbers[1])});
    }
    return items;
}

Value listOf(const std::vector<game::ItemCount>& things) {
    Value list = Value::list({});
    // Pairs of id and count in the given order; unlike in `tellGained`, an id that comes twice
    // stays twice.
    for (const game::ItemCount& thing : things) list.append(Value::list({thing.id, thing.count}));
    return list;
}

}  // namespace practice

#pragma once

#include "practice/role/Role.h"
#include "src/rules/items/Currency.h"
#include "src/tables/Tables.h"

namespace practice {

// A role's currencies. A change made here is kept and told to the client in one go.

/// Adds to what the role has, such as {money: 100, gold: -5}, and tells the client the new totals
/// and the changes. Gains in a fight are not announced, nor those that a result is about to show.
void earn(Role& role, const Value& amounts, bool isResultShown = false);

/// The same downwards for one currency. False, and nothing changes, when there is too little.
bool pay(Role& role, const std::string& currency, std::int64_t amount);

/// Whether the role has that much.
bool owns(Role& role, const std::string& currency, std::int64_t amount);

/// The code that refuses a role who has too little of it.
int lackOf(game::Currency currency);

/// What using so many of an item adds to the role; an empty table when it does something else.
Value effectOf(Role& role, const game::PropsItemRow& row, int count);
/// Whether the role has nothing to gain from it any more, as from a book after the last level.
bool isUsedInVain(Role& role, const game::PropsItemRow& row);

}  // namespace practice

#pragma once

#include <cstdint>
#include <string>

#include "src/rules/items/Currency.h"

namespace game {

// Numbers as the player reads them. Screens differ in how they shorten an amount.

/// From 100000 on in whole "万", rounded down: "15万" for 159999.
std::string shortAmount(std::int64_t amount);
/// Above 10000 in "万" with the decimals that it needs: "1.25万".
std::string exactAmount(std::int64_t amount);

/// "25:00:00"; what is below 0 reads as 0.
std::string clockText(std::int64_t seconds);
/// The same without hours: "100:00".
std::string minutesText(std::int64_t seconds);
/// "3/5".
std::string fractionText(std::int64_t part, std::int64_t whole);

/// For bars: 0 to 100, and 0 where there is no whole.
float percentOf(double part, double whole);

/// How much of it the logged-in role has.
std::int64_t heldOf(Currency currency);

}  // namespace game

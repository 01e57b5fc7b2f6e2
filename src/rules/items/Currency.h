#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game {

/// What a role has so much of, as opposed to things in its bag. Tables and messages name these in
/// four ways that disagree, so a number or a word from outside goes through the converter of its
/// own coding and is never cast. A converter gives nothing for what is no currency: an item,
/// mostly.
enum class Currency { Coins, BoundIngots, Ingots, Experience, Honour, TrueQi, Stamina, VipLevel };

/// `price_unit` of items and shops: 1 coins, 2 bound ingots, 3 ingots.
std::optional<Currency> currencyOfPriceUnit(int unit);
/// The kind of an activity's reward: 1 coins, 2 ingots, 3 bound ingots, 5 VIP level, 6 stamina.
std::optional<Currency> currencyOfRewardKind(int kind);
/// A `GridType`: 1 ingots, 2 bound ingots, 3 coins, 4 experience, 5 honour, 9 VIP level.
std::optional<Currency> currencyOfGridKind(int kind);
/// The word of a `RewardPair`, where "gold" means coins and "unbindedGold" ingots.
std::optional<Currency> currencyOfRewardKey(std::string_view key);

/// Its field in the role's record, where "gold" means ingots.
const char* fieldOf(Currency currency);
/// The small picture that stands before an amount.
std::string signOf(Currency currency);

}  // namespace game

/*
 * Turns amounts, times and shares into display text and bar values from their arguments alone,
 * except that `heldOf` reads the shared `DTRole`.
 */
#include "src/ui/common/lines/Amounts.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "src/base/TimeHelpers.h"
#include "src/state/role/DTRole.h"

namespace game {

namespace {

constexpr std::int64_t Wan = 10000;
constexpr std::int64_t FirstShortened = 10 * Wan;

}  // namespace

std::string shortAmount(std::int64_t amount) {
    // 99999 stays in full and 100000 becomes "10万"; amounts below 0 are never shortened.
    return amount < FirstShortened ? std::to_string(amount) : std::to_string(amount / Wan) + "万";
}

std::string exactAmount(std::int64_t amount) {
    if (amount <= Wan) return std::to_string(amount);
    // Divides as a double to keep the decimals, which whole division would drop: 12500 gives 1.25.
    return engine::numberText(static_cast<double>(amount) / Wan) + "万";
}

std::string clockText(std::int64_t seconds) {
    seconds = std::max<std::int64_t>(seconds, 0);
    // Hours are not wrapped at a day: 90061 seconds give 25, 1 and 1.
    return twoDigits(seconds / 3600) + ":" + twoDigits(seconds / 60 % 60) + ":" +
           twoDigits(seconds % 60);
}

std::string minutesText(std::int64_t seconds) {
    seconds = std::max<std::int64_t>(seconds, 0);
    return twoDigits(seconds / 60) + ":" + twoDigits(seconds % 60);
}

std::string fractionText(std::int64_t part, std::int64_t whole) {
    return std::to_string(part) + "/" + std::to_string(whole);
}

float percentOf(double part, double whole) {
    // A `whole` of 0 or less gives 0 without dividing, and a part of 7 in 5 is held at 100.
    return whole > 0 ? static_cast<float>(std::clamp(100 * part / whole, 0.0, 100.0)) : 0;
}

std::int64_t heldOf(Currency currency) {
    const DTRole& role = engine::the<DTRole>();
    switch (currency) {
        case Currency::Coins: return role.money;
        case Currency::BoundIngots: return role.lock_gold;
        case Currency::Ingots: return role.gold;
        case Currency::Experience: return role.exp;
        case Currency::Honour: return role.honor;
        case Currency::TrueQi: return role.SP;
        case Currency::Stamina: return role.energy;
        case Currency::VipLevel: return role.vip;
    }
    return 0;
}

}  // namespace game

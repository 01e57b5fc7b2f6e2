/*
 * Translates the separate codings of tables and messages into one `Currency`, and from there into
 * the role's field or the picture of it. Outside numbers and words come in through a converter,
 * and `fieldOf` and `signOf` work on its result: price unit 2 becomes bound ingots, whose field is
 * "lock_gold". No converter yields `TrueQi`; it has only a field and a picture.
 */
#include "src/rules/items/Currency.h"

#include <map>

#include "src/base/global.h"

namespace game {

// 2 and 3 stand the other way round than in `currencyOfRewardKind`, so mixing up the two would
// swap bound and unbound ingots.
std::optional<Currency> currencyOfPriceUnit(int unit) {
    switch (unit) {
        case 1: return Currency::Coins;
        case 2: return Currency::BoundIngots;
        case 3: return Currency::Ingots;
        default: return std::nullopt;
    }
}

// 4 is left out on purpose of the coding: it is `ItemRewardKind`, an item, and falls to the
// default.
std::optional<Currency> currencyOfRewardKind(int kind) {
    switch (kind) {
        case 1: return Currency::Coins;
        case 2: return Currency::Ingots;
        case 3: return Currency::BoundIngots;
        case 5: return Currency::VipLevel;
        case 6: return Currency::Stamina;
        default: return std::nullopt;
    }
}

std::optional<Currency> currencyOfGridKind(int kind) {
    switch (kind) {
        case GRIDTYPE_GOLD: return Currency::Ingots;
        case GRIDTYPE_LOCKGOLD: return Currency::BoundIngots;
        case GRIDTYPE_MONEY: return Currency::Coins;
        case GRIDTYPE_EXP: return Currency::Experience;
        case GRIDTYPE_HONOR: return Currency::Honour;
        case GRIDTYPE_VIPLEVEL: return Currency::VipLevel;
        default: return std::nullopt;
    }
}

std::optional<Currency> currencyOfRewardKey(std::string_view key) {
    // Coins and ingots have two words each. "gold" is coins here but the field of ingots in
    // `fieldOf`, so a key from a reward must not be used as a field name. The map is built once,
    // on the first call.
    static const std::map<std::string_view, Currency> keys = {{"gold", Currency::Coins},
                                                              {"money", Currency::Coins},
                                                              {"unbindedGold", Currency::Ingots},
                                                              {"gold1", Currency::Ingots},
                                                              {"bindedGold", Currency::BoundIngots},
                                                              {"exp", Currency::Experience},
                                                              {"honor", Currency::Honour},
                                                              {"viplevel", Currency::VipLevel}};
    const auto found = keys.find(key);
    // Wrapping the value gives both branches the optional type; a word that is not listed gives
    // nothing.
    return found == keys.end() ? std::nullopt : std::optional(found->second);
}

const char* fieldOf(Currency currency) {
    // Without a default, a compiler can warn when a new currency has no case here. The return
    // behind the switch serves values outside the enumeration.
    switch (currency) {
        case Currency::Coins: return "money";
        case Currency::BoundIngots: return "lock_gold";
        case Currency::Ingots: return "gold";
        case Currency::Experience: return "exp";
        case Currency::Honour: return "honor";
        case Currency::TrueQi: return "SP";
        case Currency::Stamina: return "energy";
        case Currency::VipLevel: return "vip";
    }
    return "";
}

std::string signOf(Currency currency) {
    const auto sign = [](const char* name) {
        return "res/ui/GenericUI/" + std::string(name) + ".png";
    };
    // Stamina's picture does not carry the "com_" prefix of the others, so the names are written
    // out rather than composed.
    switch (currency) {
        case Currency::Coins: return sign("com_money");
        case Currency::BoundIngots: return sign("com_bindgold");
        case Currency::Ingots: return sign("com_gold");
        case Currency::Experience: return sign("com_exp");
        case Currency::Honour: return sign("com_honor");
        case Currency::TrueQi: return sign("com_sp");
        case Currency::Stamina: return sign("energy_tag");
        case Currency::VipLevel: return sign("com_vip");
    }
    return "";
}

}  // namespace game

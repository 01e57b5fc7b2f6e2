/*
 * Sells goods for arena points out of a stock of up to six offers, which each role has to itself
 * for one hour of the clock. Stock, hour and points lie together in the role's "arena" value.
 * Showing the shop stocks it when the hour is new; buying and renewing compare the kept hour
 * first, so that nobody pays for goods of an hour he has not seen.
 */
#include "practice/arena/Ladder.h"
#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int Seats = 6;
constexpr int NewShopCosts = 2;
constexpr int ShopSeconds = 3600;

Value offers(Role& role) {
    std::vector<const game::ArenaShopRow*> rows;
    for (const game::ArenaShopRow& row : role.tables().TB_arena_shop) {
        rows.push_back(&row);
    }
    Value shop = Value::list({});
    for (int seat = 1; seat <= Seats && !rows.empty(); ++seat) {
        const auto chosen = rows.begin() + role.server().chance().whole(0, std::ssize(rows) - 1);
        shop.append(Value::table({{"item_id", (*chosen)->itemId},
                                  {"num", (*chosen)->num},
                                  {"price", (*chosen)->price},
                                  {"common", 0}}));
        // Drawn without putting back, so no row fills two seats, and a table of four rows gives a
        // shop of four.
        rows.erase(chosen);
    }
    return shop;
}

// Whole hours: at 7300 this is 2, and showShop tells that 3500 seconds are left.
game::Time shopHour(Role& role) {
    return role.now() / ShopSeconds;
}

/// Whether the role has seen this hour's goods, and so knows what it would pay for.
bool hasSeenShop(Role& role) {
    return role.kept("arena")["shopHour"].whole() == shopHour(role);
}

/// The role's standing in the arena, with its shop stocked for this hour.
Value standing(Role& role) {
    Value arena = standingOf(role);
    if (!hasSeenShop(role)) {
        role.keep("arena", arena.set("shopHour", shopHour(role)).set("shop", offers(role)));
    }
    return arena;
}

void showShop(Role& role, const Request& request) {
    const game::Time left = ShopSeconds - role.now() % ShopSeconds;
    request.reply(msgno::SUCCESS, Value::table({{"shop", standing(role)["shop"]}, {"time", left}}));
}

void buy(Role& role, const Request& request) {
    if (!hasSeenShop(role)) return request.reply(msgno::ARENA_SHOP_CHANGED);
    Value arena = standing(role);
    const std::int64_t seat = request.payload["seat_id"].whole();
    // A seat that does not exist gives no table, and is refused below like one already sold.
    Value offer = arena["shop"][seat];
    const std::int64_t left = arena["point"].whole() - offer["price"].whole();
    const auto* goods = role.tables().TB_propsItem.find(whole(offer["item_id"]));
    // Adding to the bag is tried last, since it changes these items; when it fails, points and
    // seat stay as they were.
    Belongings items(role);
    if (!offer.isTable() || offer["common"].whole() == 1 || left < 0) {
        request.reply(left < 0 ? msgno::ARENA_NOT_POINT : msgno::SHOP_NOT_NUMBER);
    } else if (goods != nullptr && isUsedInVain(role, *goods)) {
        request.reply(msgno::GROWTH_AT_TOP);
    } else if (!items.add(whole(offer["item_id"]), whole(offer["num"]))) {
        request.reply(msgno::BAG_FULL);
    } else {
        // Of 1000 points, a price of 300 leaves 700. The seat is marked as sold in the same value,
        // so both are kept together.
        arena.set("point", left);
        arena.at("shop").set(seat, offer.set("common", 1));
        role.keep("arena", arena);
        request.reply(msgno::ARENA_BUY_SHOP_SUC);
        items.settle();
    }
}

void renewShop(Role& role, const Request& request) {
    if (!hasSeenShop(role)) {
        // The new hour's goods are due anyway, so they cost nothing here.
        const Value shop = standing(role)["shop"];
        return request.reply(msgno::ARENA_RE_SHOP_SUC, Value::table({{"shop", shop}}));
    }
    if (!owns(role, "gold", NewShopCosts)) {
        return request.reply(msgno::SCENE_NOT_GOLD);
    }
    // A whole new draw, in which sold seats are open again. The hour stays, so these goods too
    // last only until it ends.
    const Value shop = offers(role);
    role.keep("arena", standing(role).set("shop", shop));
    request.reply(msgno::ARENA_RE_SHOP_SUC, Value::table({{"shop", shop}}));
    pay(role, "gold", NewShopCosts);
}

}  // namespace

void addArenaShop(Features& features) {
    features.inGame(protocolno::ARENA_SHOW_SHOP, showShop);
    features.inGame(protocolno::ARENA_BUY_SHOP, buy);
    features.inGame(protocolno::ARENA_RE_SHOP, renewShop);
}

}  // namespace practice

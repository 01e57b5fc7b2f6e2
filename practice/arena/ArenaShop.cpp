#include <algorithm>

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

Value offers(Session& session) {
    std::vector<const game::ArenaShopRow*> rows;
    for (const game::ArenaShopRow& row : session.tables().TB_arena_shop) {
        rows.push_back(&row);
    }
    Value shop = Value::list({});
    for (int seat = 1; seat <= Seats && !rows.empty(); ++seat) {
        const auto chosen = rows.begin() + session.server().chance().whole(0, std::ssize(rows) - 1);
        shop.append(Value::table({{"item_id", (*chosen)->itemId},
                                  {"num", (*chosen)->num},
                                  {"price", (*chosen)->price},
                                  {"common", 0}}));
        rows.erase(chosen);
    }
    return shop;
}

/// The role's standing in the arena, with its shop stocked for this hour.
Value standing(Session& session) {
    Value arena = standingOf(session);
    const game::Time hour = session.now() / ShopSeconds;
    if (arena["shopHour"].whole() != hour) {
        session.keep("arena", arena.set("shopHour", hour).set("shop", offers(session)));
    }
    return arena;
}

void showShop(Session& session, const Request& request) {
    const game::Time left = ShopSeconds - session.now() % ShopSeconds;
    session.reply(request, msgno::SUCCESS,
                  Value::table({{"shop", standing(session)["shop"]}, {"time", left}}));
}

void buy(Session& session, const Request& request) {
    // What the player sees is what he buys, also when the hour has turned meanwhile.
    Value arena = standingOf(session);
    const std::int64_t seat = request.payload["seat_id"].whole();
    Value offer = arena["shop"][seat];
    const std::int64_t left = arena["point"].whole() - offer["price"].whole();
    Belongings items(session);
    if (!offer.isTable() || offer["common"].whole() == 1 || left < 0) {
        session.reply(request, left < 0 ? msgno::ARENA_NOT_POINT : msgno::SHOP_NOT_NUMBER);
    } else if (!items.add(whole(offer["item_id"]), whole(offer["num"]))) {
        session.reply(request, msgno::BAG_FULL);
    } else {
        arena.set("point", left);
        arena.at("shop").set(seat, offer.set("common", 1));
        session.keep("arena", arena);
        session.reply(request, msgno::ARENA_BUY_SHOP_SUC);
        items.settle();
    }
}

void renewShop(Session& session, const Request& request) {
    if (!owns(session, "gold", NewShopCosts)) {
        return session.reply(request, msgno::SCENE_NOT_GOLD);
    }
    const Value shop = offers(session);
    session.keep("arena", standing(session).set("shop", shop));
    session.reply(request, msgno::ARENA_RE_SHOP_SUC, Value::table({{"shop", shop}}));
    pay(session, "gold", NewShopCosts);
}

}  // namespace

void addArenaShop(Features& features) {
    features.inGame(protocolno::ARENA_SHOW_SHOP, showShop);
    features.inGame(protocolno::ARENA_BUY_SHOP, buy);
    features.inGame(protocolno::ARENA_RE_SHOP, renewShop);
}

}  // namespace practice

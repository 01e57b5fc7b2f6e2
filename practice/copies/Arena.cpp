/*
 * Answers the arena's requests to see rivals, see the shop, buy from it and renew it. Each handler
 * goes through standing(), which reads the role's "arena" table and creates it on first use.
 * Rivals are made up anew for each answer and kept nowhere, while the shop stays as drawn until it
 * is renewed. Buying and renewing write the whole table back with keep().
 */
#include <algorithm>

#include "practice/bag/Belongings.h"
#include "practice/role/Growth.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int Seats = 6;
constexpr int FirstRanking = 300;
constexpr int FirstPoints = 1000;
constexpr int FightsADay = 10;
constexpr int NewShopCosts = 20;
constexpr int ShopSeconds = 3600;

// Draws without replacement: a chosen row leaves the pool, so no row is offered twice in one shop.
// With fewer than six rows in the table the shop is shorter, and with none it is an empty list.
Value offers(Session& session) {
    std::vector<const game::ArenaShopRow*> rows;
    for (const game::ArenaShopRow& row : session.server().tables().TB_arena_shop) {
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

/// The role's standing, begun at its first visit.
Value standing(Session& session) {
    Value arena = session.kept("arena");
    // An empty value means a first visit. The shop is drawn and kept at once, so that the seats a
    // client is shown are the ones that buy() looks up later.
    if (arena.size() == 0) {
        arena = Value::table({{"ranking", FirstRanking},
                              {"h_ranking", FirstRanking},
                              {"point", FirstPoints},
                              {"c_times", FightsADay},
                              {"shop", offers(session)}});
        session.keep("arena", arena);
    }
    return arena;
}

/// Five around the role's own ranking.
Value rivals(Session& session, int ranking) {
    Value people = Value::list({});
    const game::Tables& tables = session.server().tables();
    const int level = levelOf(tables, session.player());
    for (const game::ArenaRandomRow& row : tables.TB_arena_random) {
        if (ranking < row.minRank || ranking > row.maxRank) continue;
        for (const int distance : {row.onePosition, row.twoPosition, row.threePosition,
                                   row.fourPosition, row.fivePosition}) {
            // From ranking 300 a distance of -3 gives place 297 and so profession 1 + 297 % 2 = 2.
            // A ranking outside all bands never gets here and leaves the list empty.
            const int place = ranking + distance;
            people.append(Value::table({{"player_name", "守擂人" + std::to_string(place)},
                                        {"player_lv", level},
                                        {"profession", 1 + place % 2},
                                        {"fight", 100 * level},
                                        {"ranking", place}}));
        }
    }
    return people;
}

void showPeople(Session& session, const Request& request) {
    const Value arena = standing(session);
    const Value basic = session.kept("basic");
    const Value info =
        Value::table({{"player_name", basic["name"]},
                      {"player_lv", levelOf(session.server().tables(), session.player())},
                      {"profession", basic["profession"]},
                      {"point", arena["point"]},
                      {"ranking", arena["ranking"]},
                      {"h_ranking", arena["h_ranking"]},
                      {"c_times", arena["c_times"]}});
    const int ranking = whole(arena["ranking"]);
    session.reply(request, msgno::SUCCESS,
                  Value::table({{"player_info", info},
                                {"people", rivals(session, ranking)},
                                {"record", Value::list({})}}));
}

void showShop(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS,
                  Value::table({{"shop", standing(session)["shop"]}, {"time", ShopSeconds}}));
}

void buy(Session& session, const Request& request) {
    Value arena = standing(session);
    const std::int64_t seat = request.payload["seat_id"].whole();
    Value offer = arena["shop"][seat];
    const std::int64_t left = arena["point"].whole() - offer["price"].whole();
    Belongings items(session);
    // A seat that the shop doesn't have gives no table, and a sold one has "common" at 1; both are
    // refused, as is a price above the points. Spending everything is allowed: 1000 points less a
    // price of 1000 leave 0.
    if (!offer.isTable() || offer["common"].whole() == 1 || left < 0) {
        session.reply(request, msgno::FAILED);
    } else if (!items.add(whole(offer["item_id"]), whole(offer["num"]))) {
        session.reply(request, msgno::BAG_FULL);
    } else {
        // Points go down only after the things have found room in the bag, so a full bag costs
        // nothing and leaves the offer open.
        arena.set("point", left);
        arena.at("shop").set(seat, offer.set("common", 1));
        session.keep("arena", arena);
        session.reply(request, msgno::ARENA_BUY_SHOP_SUC);
        items.settle();
    }
}

void renewShop(Session& session, const Request& request) {
    // Asked before anything is drawn, so a role with too little gold keeps the shop it had.
    if (!owns(session, "gold", NewShopCosts)) {
        session.reply(request, msgno::FAILED);
        return;
    }
    const Value shop = offers(session);
    // Only the shop is replaced; ranking, points and fights stay as they were.
    session.keep("arena", standing(session).set("shop", shop));
    session.reply(request, msgno::ARENA_RE_SHOP_SUC, Value::table({{"shop", shop}}));
    pay(session, "gold", NewShopCosts);
}

}  // namespace

void addArena(Features& features) {
    features.inGame(protocolno::ARENA_RANDOM_PEOPLE, showPeople);
    features.inGame(protocolno::ARENA_SHOW_SHOP, showShop);
    features.inGame(protocolno::ARENA_BUY_SHOP, buy);
    features.inGame(protocolno::ARENA_RE_SHOP, renewShop);
}

}  // namespace practice

/*
 * Runs the arena's traffic with the server: rivals, fights and the point shop. A send method asks
 * and names the recv method that takes the answer; the recv methods store what came and then open
 * or refresh the screens, which therefore find the new state. Two things live across messages: the
 * shop by seat number, and mSeatToBuy, which ties the answer to a purchase to the seat it was for.
 */
#include "src/state/copies/DTPVP.h"

#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/followers/RoleFollowers.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

DTPVP::PlayerInfo infoOf(const Value& info) {
    return {.player_name = info["player_name"].text(),
            .player_lv = whole(info["player_lv"]),
            .profession = whole(info["profession"]),
            .point = info["point"].whole(),
            .ranking = whole(info["ranking"]),
            .h_ranking = whole(info["h_ranking"]),
            .c_times = whole(info["c_times"])};
}

DTPVP::Rival rivalOf(const Value& rival) {
    return {.player_name = rival["player_name"].text(),
            .player_lv = whole(rival["player_lv"]),
            .profession = whole(rival["profession"]),
            .fight = rival["fight"].whole(),
            .ranking = whole(rival["ranking"])};
}

// Wins and the challenger's side come as numbers; 1 means yes and any other value counts as no.
DTPVP::Fight fightOf(const Value& fight) {
    return {.player_id = fight["player_id"].whole(),
            .player_name = fight["player_name"].text(),
            .isWon = whole(fight["common"]) == 1,
            .c_rank = whole(fight["c_rank"]),
            .isChallenger = whole(fight["ch_from"]) == 1};
}

}  // namespace

void DTPVP::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI,
                       callback<&DTPVP::recvOpenUI>(this));
}

/// The server would like the player to see the arena, unless something else is under way.
void DTPVP::recvOpenUI(const Value&) {
    auto* icons = follower<MenuIcons>();
    // Without a MenuIcons follower nobody can object, so the arena is asked for at once.
    if (icons == nullptr || icons->isCanOpenOtherUI()) sendGetPlayers();
}

void DTPVP::sendGetPlayers() {
    the<GnetMgr>().send(protocolno::ARENA_RANDOM_PEOPLE, {},
                        callback<&DTPVP::recvGetPlayers>(this));
}

void DTPVP::recvGetPlayers(const Value& message) {
    const Value& arena = message["p"];
    // Checked before anything is stored: an answer without player_info keeps the old lists and
    // opens no screen.
    if (!arena["player_info"].isTable()) {
        printErrorCode(whole(message["r"]));
        return;
    }
    player_info = infoOf(arena["player_info"]);
    people.clear();
    for (const auto& [place, rival] : arena["people"].entries()) people.push_back(rivalOf(rival));
    record.clear();
    for (const auto& [place, fight] : arena["record"].entries()) record.push_back(fightOf(fight));
    // Closed before it is opened, so that an arena already on show starts again with the lists
    // just stored.
    the<Screens>().closeIfOpen("UIPVP");
    the<Screens>().openByType("UIPVP");
}

void DTPVP::sendFight(int ranking) {
    the<GnetMgr>().send(protocolno::ARENA_FIGHT_PEOPLE, Value::table({{"ranking", ranking}}),
                        callback<&DTPVP::recvFight>(this));
}

void DTPVP::recvFight(const Value& message) {
    printErrorCode(whole(message["r"]));
}

void DTPVP::sendGetShop() {
    the<GnetMgr>().send(protocolno::ARENA_SHOW_SHOP, {}, callback<&DTPVP::recvGetShop>(this));
}

void DTPVP::recvGetShop(const Value& message) {
    if (!message["p"]["shop"].isTable()) {
        printErrorCode(whole(message["r"]));
        return;
    }
    takeShop(message["p"]["shop"]);
    shop_time = message["p"]["time"].whole();
    the<Screens>().closeIfOpen("UIPVPShop");
    the<Screens>().openByType("UIPVPShop");
}

void DTPVP::takeShop(const Value& seats) {
    // Leaves the present offers alone when no table came; past this point they are replaced
    // completely.
    if (!seats.isTable()) return;
    shop.clear();
    // Seats count from 1, and the number becomes the key in shop. A seat without an offer gets no
    // entry, so look seats up with find rather than expecting all of them.
    for (int seat = 1; seat <= Seats; ++seat) {
        const Value& offer = seats[seat];
        if (!offer.isTable()) continue;
        shop[seat] = {.item_id = whole(offer["item_id"]),
                      .num = whole(offer["num"]),
                      .price = offer["price"].whole(),
                      .isBought = whole(offer["common"]) == 1};
    }
}

void DTPVP::sendBuy(int seat) {
    // recvBuy takes no seat from the answer, so it is remembered here. If the send reports false,
    // the seat of an earlier purchase stays in place for its own answer.
    if (the<GnetMgr>().send(protocolno::ARENA_BUY_SHOP, Value::table({{"seat_id", seat}}),
                            callback<&DTPVP::recvBuy>(this))) {
        mSeatToBuy = seat;
    }
}

void DTPVP::recvBuy(const Value& message) {
    printErrorCode(whole(message["r"]));
    const auto bought = shop.find(mSeatToBuy);
    // The second test covers a seat that has no offer in the shop as it now stands.
    if (message["r"].whole() != msgno::ARENA_BUY_SHOP_SUC || bought == shop.end()) return;
    // The new balance is worked out here and not read from the answer: 500 points less a price of
    // 120 leaves 380. It has to be done before the screens below update their labels.
    player_info.point -= bought->second.price;
    bought->second.isBought = true;
    if (auto* screen = openScreen<ArenaShopScreen>("UIPVPShop")) {
        screen->updateLabPoint();
        screen->updateImgOcc(mSeatToBuy);
    }
    // The arena screen shows the points too and may be open along with the shop.
    if (auto* screen = openScreen<ArenaScreen>("UIPVP")) screen->updateLabPoint();
}

void DTPVP::sendRefresh() {
    the<GnetMgr>().send(protocolno::ARENA_RE_SHOP, {}, callback<&DTPVP::recvRefresh>(this));
}

void DTPVP::recvRefresh(const Value& message) {
    if (message["r"].whole() != msgno::ARENA_RE_SHOP_SUC) {
        the<Tips>().showRoleTips({{"元宝不足", TipRed}});
        return;
    }
    // Goes through takeShop as the first loading does, so the isBought marks also come fresh from
    // the server.
    takeShop(message["p"]["shop"]);
    if (auto* screen = openScreen<ArenaShopScreen>("UIPVPShop")) screen->initListView();
}

}  // namespace game

/*
 * Sends the arena's requests, copies the answers into plain fields and then pushes an event, upon
 * which screens read those fields. Rivals and shop can each be asked for in two ways: a visit goes
 * through `mVisits` and ends in a TOLD event, while an open screen goes through `mRequests` and
 * ends in a RENEWED one. A purchase that succeeds is patched into the local copy; one that is
 * refused or stays unanswered leads to a new fetch, because the copy may no longer match the
 * server.
 */
#include "src/state/challenges/DTPVP.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/guide/OpenIconMgr.h"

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

// Flags arrive as numbers, and 1 alone means true. The key `common` tells of a victory here, but
// of a sold offer in `takeShop`.
DTPVP::Fight fightOf(const Value& fight) {
    return {.player_id = fight["player_id"].whole(),
            .player_name = fight["player_name"].text(),
            .isWon = whole(fight["common"]) == 1,
            .c_rank = whole(fight["c_rank"]),
            .isChallenger = whole(fight["ch_from"]) == 1};
}

}  // namespace

void DTPVP::registerMsg() {
    mVisits.clear();
    mRequests.clear();
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI,
                       callback<&DTPVP::recvOpenUI>(this));
}

/// The server would like the player to see the arena, unless something else is under way.
void DTPVP::recvOpenUI(const Value&) {
    // Takes the same way as a player who asks himself, so TOLD follows here too.
    if (the<OpenIconMgr>().isCanOpenOtherUI()) sendGetPlayers();
}

void DTPVP::sendGetPlayers() {
    askForRivals(mVisits, TOLD);
}

void DTPVP::renewPlayers() {
    askForRivals(mRequests, RENEWED);
}

// `news` is kept as a bare pointer until the answer comes, so it must be a string that lives on,
// as the class's constants do.
void DTPVP::askForRivals(Requests& requests, const char* news) {
    const auto take = [this, news](const Value& answer) {
        const Value& arena = answer["p"];
        // The presence of the table decides, not the result code. Without it the former standing
        // remains, the code is printed and no event follows.
        if (!arena["player_info"].isTable()) return printErrorCode(whole(answer["r"]));
        takeStanding(arena);
        the<NotifyMgr>().push(news);
    };
    requests.send(protocolno::ARENA_RANDOM_PEOPLE, {}, take);
}

// Replaces standing, rivals and fights together, so that the three stem from one answer. The lists
// are emptied first, or each renewal would append to the last.
void DTPVP::takeStanding(const Value& arena) {
    player_info = infoOf(arena["player_info"]);
    people.clear();
    for (const auto& [place, rival] : arena["people"].entries()) people.push_back(rivalOf(rival));
    record.clear();
    for (const auto& [place, fight] : arena["record"].entries()) record.push_back(fightOf(fight));
}

void DTPVP::sendFight(int ranking) {
    mRequests.send(protocolno::ARENA_FIGHT_PEOPLE, Value::table({{"ranking", ranking}}),
                   [this](const Value& answer) {
                       const int code = whole(answer["r"]);
                       // Printed for whatever outcome, success included; only a refusal that the
                       // server really sent goes on to fetch new rivals.
                       printErrorCode(code);
                       // The ladder moves: who was a rival when the screen opened may be none now.
                       if (!msgno::isSuccess(code) && !isUnanswered(answer)) renewPlayers();
                   });
}

void DTPVP::sendGetShop() {
    askForShop(mVisits, SHOP_TOLD);
}

void DTPVP::renewShop() {
    askForShop(mRequests, SHOP_RENEWED);
}

void DTPVP::askForShop(Requests& requests, const char* news) {
    const auto take = [this, news](const Value& answer) {
        const Value& offers = answer["p"];
        if (!offers["shop"].isTable()) return printErrorCode(whole(answer["r"]));
        takeShop(offers["shop"]);
        // Set here alone: the goods that `sendRefresh` brings leave the countdown as it was.
        shop_time = offers["time"].whole();
        the<NotifyMgr>().push(news);
    };
    requests.send(protocolno::ARENA_SHOW_SHOP, {}, take);
}

/// Nobody knows what has become of a request, and so what is left of points and goods.
void DTPVP::lookAgain() {
    // The points come with the standing and the goods with the shop, so it takes both requests to
    // learn how things are.
    renewPlayers();
    renewShop();
}

void DTPVP::takeShop(const Value& seats) {
    // An answer without goods leaves the old ones in place instead of emptying the shop.
    if (!seats.isTable()) return;
    shop.clear();
    for (int seat = 1; seat <= Seats; ++seat) {
        const Value& offer = seats[seat];
        // A seat without an offer gets no entry: with tables at 1, 2 and 5, `shop` has just these
        // three keys, so look seats up with `find`.
        if (!offer.isTable()) continue;
        shop[seat] = {.item_id = whole(offer["item_id"]),
                      .num = whole(offer["num"]),
                      .price = offer["price"].whole(),
                      .isBought = whole(offer["common"]) == 1};
    }
}

void DTPVP::sendBuy(int seat) {
    // Other goods may lie there by now than he has been asked about.
    if (mRequests.isWaiting(protocolno::ARENA_RE_SHOP) ||
        mRequests.isWaiting(protocolno::ARENA_SHOW_SHOP))
        return;
    // The seat is captured because the answer is read for its result code only.
    mRequests.send(protocolno::ARENA_BUY_SHOP, Value::table({{"seat_id", seat}}),
                   [this, seat](const Value& answer) {
                       if (isUnanswered(answer)) return lookAgain();
                       printErrorCode(whole(answer["r"]));
                       if (whole(answer["r"]) == msgno::ARENA_BUY_SHOP_SUC) {
                           noteBought(seat);
                       } else {
                           // On the hour there are other goods than he has been asked about.
                           renewShop();
                       }
                   });
}

void DTPVP::noteBought(int seat) {
    const auto bought = shop.find(seat);
    // A seat that is gone or already marked is passed over, so the price can't be taken off twice.
    // With 500 points and a price of 120, the first call leaves 380 and a second one changes
    // nothing.
    if (bought == shop.end() || bought->second.isBought) return;
    player_info.point -= bought->second.price;
    bought->second.isBought = true;
    the<NotifyMgr>().push(BOUGHT, seat);
}

void DTPVP::sendRefresh() {
    mRequests.send(protocolno::ARENA_RE_SHOP, {}, [this](const Value& answer) {
        if (isUnanswered(answer)) return lookAgain();
        if (whole(answer["r"]) != msgno::ARENA_RE_SHOP_SUC)
            return the<Tips>().showRoleTips({{"元宝不足", colors::Red}});
        takeShop(answer["p"]["shop"]);
        the<NotifyMgr>().push(SHOP_RENEWED);
    });
}

}  // namespace game

/*
 * Runs a board of six cards that a role uncovers for prizes, one turn for each card. All of it is
 * kept with the role under "lottery": the cards, the turns, the free boards of the day and when
 * the next free turn is due. Handlers take that value, change it and must keep it again, or the
 * change is lost. Turns come with time or for gold, new boards from the daily allowance or for
 * gold. The prizes are settled when a board is drawn, not when a card is turned, and a card can be
 * turned only once a board has been drawn.
 */
#include <algorithm>

#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int Cards = 6;
constexpr int FreeBoardsADay = 3;
constexpr int BoardPrice = 10;
constexpr int TurnPrice = 10;
constexpr int MostTurnsBought = 999;
/// A turn comes by itself so often, to a role that has fewer than that many.
constexpr game::Time FreeTurnSeconds = 300;
// This limits only what comes by itself; bought turns may go far beyond it.
constexpr int MostFreeTurns = 3;
/// What the prizes 1 to 4 are.
constexpr const char* PursePrizes[] = {"gold", "money", "lock_gold", "honor"};

Value drawCards(Server& server) {
    std::int64_t lots = 0;
    for (const game::TurnCardRow& row : server.tables().TB_turn_card)
        lots += row.introduction.parts;
    Value cards = Value::list({});
    for (int card = 0; card < Cards; ++card) {
        // A row is drawn as often as its parts say. With parts of 5, 3 and 2 the lot is 0 to 9; a
        // lot of 6 becomes 1 after the first row and -2 after the second, which is therefore
        // drawn. A row with 0 parts never is. Each card draws anew from all rows, so a prize may
        // lie on the board twice.
        std::int64_t lot = server.chance().whole(0, lots - 1);
        for (const game::TurnCardRow& row : server.tables().TB_turn_card) {
            if ((lot -= row.introduction.parts) >= 0) continue;
            const Value prize =
                Value::table({{"item_id", row.item_id}, {"item_count", row.item_count}});
            cards.append(Value::table({{"status", 0}, {"item", prize}}));
            break;
        }
    }
    return cards;
}

Value turnsOf(Role& role) {
    return Value::table({{"left_turn_times", role.kept("lottery")["turns"].whole()}});
}

Value boardOf(Role& role) {
    const Value lottery = role.kept("lottery");
    return Value::table(
        {{"cards", lottery["cards"]}, {"left_fresh_times", lottery["freeBoards"].whole()}});
}

void tellTurns(Role& role) {
    role.push(protocolno::TURN_CARD_CAN_TURN, turnsOf(role));
}

/// A role's first look at the clock finds all free turns waiting.
void grantFreeTurns(Role& role) {
    Value lottery = role.kept("lottery");
    const game::Time now = role.now();
    // The clock may have been ahead when it was noted.
    const game::Time due = std::min(lottery["freeTurnAt"].whole(), now + FreeTurnSeconds);
    const std::int64_t turns = lottery["turns"].whole();
    // With enough turns in hand the clock is left alone. turnCard() sets it again when the number
    // falls below the limit.
    if (turns >= MostFreeTurns) return;
    if (now < due) return role.keep("lottery", lottery.set("freeTurnAt", due));
    lottery.set("freeTurnAt", now + FreeTurnSeconds);
    // Whoever was away gets the turns that fell due meanwhile: with none in hand, due at 1000 and
    // now 1650, it is 0 + 1 + 650 / 300 = 3. The next is then due at 1950, counted from now, so
    // the 50 seconds left over do not count.
    lottery.set("turns",
                std::min<std::int64_t>(turns + 1 + (now - due) / FreeTurnSeconds, MostFreeTurns));
    role.keep("lottery", lottery);
    tellTurns(role);
}

void renewFreeBoards(Role& role) {
    // The number is set and not added to, so free boards left from yesterday are lost.
    role.keep("lottery", role.kept("lottery").set("freeBoards", FreeBoardsADay));
}

void showBoard(Role& role, const Request& request) {
    Value lottery = role.kept("lottery");
    // The board is drawn at the first look and kept, so that looking again shows the same cards.
    if (!lottery.has("cards")) lottery.set("cards", drawCards(role.server()));
    role.keep("lottery", lottery);
    const std::int64_t turns = lottery["turns"].whole();
    // 0 tells that no free turn is on its way, or that one is due and comes with the next second.
    const game::Time next = turns < MostFreeTurns ? lottery["freeTurnAt"].whole() - role.now() : 0;
    request.reply(msgno::SUCCESS, boardOf(role)
                                      .set("left_turn_times", turns)
                                      .set("next_free_time", std::max<game::Time>(next, 0)));
}

void renewBoard(Role& role, const Request& request) {
    Value lottery = role.kept("lottery");
    // Gold is asked for only when no free board is left. Without enough of it the handler returns
    // before anything is kept, and the old board stays.
    if (const std::int64_t free = lottery["freeBoards"].whole(); free > 0) {
        lottery.set("freeBoards", free - 1);
    } else if (!pay(role, "gold", BoardPrice)) {
        return request.reply(msgno::SCENE_NOT_GOLD);
    }
    role.keep("lottery", lottery.set("cards", drawCards(role.server())));
    request.reply(msgno::SUCCESS, boardOf(role));
}

void buyTurns(Role& role, const Request& request) {
    const auto times = game::wholeIn(request.payload["times"], 1, MostTurnsBought);
    if (!times) return request.reply(msgno::FAILED);
    if (!pay(role, "gold", *times * TurnPrice)) {
        return request.reply(msgno::SCENE_NOT_GOLD);
    }
    Value lottery = role.kept("lottery");
    // Turns are added only after the gold is paid. They may lift the number above three, and then
    // no free ones come until it has fallen below that again.
    role.keep("lottery", lottery.set("turns", lottery["turns"].whole() + *times));
    request.reply(msgno::SUCCESS, turnsOf(role));
}

void handOver(Role& role, const Value& prize) {
    // Ids 1 to 4 mean a currency and go into the purse; others are real items and go to the
    // belongings.
    if (const auto currency = game::indexIn(prize["item_id"], PursePrizes)) {
        earn(role, Value::table({{PursePrizes[*currency], prize["item_count"]}}));
    } else {
        give(role, {{whole(prize["item_id"]), whole(prize["item_count"])}}, {});
    }
}

void turnCard(Role& role, const Request& request) {
    Value lottery = role.kept("lottery");
    const int position = whole(request.payload["position"]);
    Value card = lottery["cards"][position];
    const std::int64_t turns = lottery["turns"].whole();
    // A position without a card gives no table, and a status other than 0 means that the card is
    // already turned. Neither costs a turn.
    if (!card.isTable() || card["status"].whole() != 0) return request.reply(msgno::FAILED);
    if (turns <= 0) return request.reply(msgno::SCENE_NOT_TIMES);
    lottery.at("cards").set(position, card.set("status", 1));
    // Exactly at the limit the clock has stood still, and its time may be long past. Unless it
    // starts anew here, grantFreeTurns() would give the turn back within a second.
    if (turns == MostFreeTurns) lottery.set("freeTurnAt", role.now() + FreeTurnSeconds);
    // The turned card and the spent turn are kept before the prize is handed over, so one card
    // can't pay twice.
    role.keep("lottery", lottery.set("turns", turns - 1));
    request.reply(msgno::SUCCESS, turnsOf(role));
    handOver(role, card["item"]);
}

}  // namespace

void addLottery(Features& features) {
    features.atLogin(tellTurns);
    features.atNewDay(renewFreeBoards);
    features.everySecond(grantFreeTurns);
    features.inGame(protocolno::TURN_CARD_GET_DATA, showBoard);
    features.inGame(protocolno::TURN_CARD_REFRESH_CARD, renewBoard);
    features.inGame(protocolno::TURN_CARD_BUY_TURN_TIMES, buyTurns);
    features.inGame(protocolno::TURN_CARD_TURN_A_CARD, turnCard);
}

}  // namespace practice

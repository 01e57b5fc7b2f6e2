#include "practice/role/Prize.h"

#include <algorithm>

#include "practice/role/Reward.h"

namespace practice {

namespace {

void pileUp(std::vector<game::ItemCount>& pile, const std::vector<game::ItemCount>& more) {
    for (const game::ItemCount& thing : more) {
        const auto same = std::ranges::find(pile, thing.id, &game::ItemCount::id);
        if (same == pile.end()) {
            pile.push_back(thing);
        } else {
            same->count += thing.count;
        }
    }
}

void giveSouls(Session& session, const std::vector<game::ItemCount>& souls) {
    if (souls.empty()) return;
    Value kept = session.kept("souls");
    Value totals = Value::table();
    for (const game::ItemCount& soul : souls) {
        totals.set(soul.id, kept["owned"][soul.id].whole() + soul.count);
        kept.at("owned").set(soul.id, totals[soul.id]);
    }
    session.keep("souls", kept);
    session.push(protocolno::SOUL_UPDATE_LIST, Value::table({{"data", totals}}));
}

}  // namespace

Prize& Prize::operator+=(const Prize& more) {
    exp += more.exp;
    SP += more.SP;
    money += more.money;
    boundGold += more.boundGold;
    pileUp(items, more.items);
    pileUp(souls, more.souls);
    return *this;
}

void award(Session& session, const Prize& prize) {
    give(session, prize.items,
         Value::table({{"exp", prize.exp},
                       {"SP", prize.SP},
                       {"money", prize.money},
                       {"lock_gold", prize.boundGold}}));
    giveSouls(session, prize.souls);
}

Value listOf(const std::vector<game::ItemCount>& things) {
    Value list = Value::list({});
    for (const game::ItemCount& thing : things) list.append(Value::list({thing.id, thing.count}));
    return list;
}

}  // namespace practice

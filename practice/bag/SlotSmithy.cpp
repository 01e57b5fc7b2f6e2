#include <algorithm>

#include "practice/bag/Belongings.h"
#include "practice/quests/Goals.h"
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/growth/GrowthRecords.h"

// The smithy that works on the places of the body, and synthesis.

namespace practice {

namespace {

struct Bill {
    std::int64_t money = 0;
    std::vector<game::ItemCount> materials;
    int roleLevel = 0;
};

/// Takes the materials out of `items`. When anything is lacking the request is refused instead.
bool canAfford(Session& session, const Request& request, Belongings& items, const Bill& bill) {
    if (session.level() < bill.roleLevel) {
        session.reply(request, msgno::SKILL_NOT_LEV);
    } else if (!items.spendAll(bill.materials)) {
        session.reply(request, msgno::SKILL_NOT_ITEM);
    } else if (!owns(session, "money", bill.money)) {
        session.reply(request, msgno::SCENE_NOT_MONEY);
    } else {
        return true;
    }
    return false;
}

/// The level that the slot of a request would come to, on the track "up_lev" or "up_quality".
struct NextLevel {
    NextLevel(Session& session, const Request& request, const char* trackName)
        : track(trackName),
          slot(whole(request.payload["idx"])),
          level(whole(session.kept("basic")["equip_up_data"][track][slot]) + 1) {
        if (Belongings(session).at({Belongings::Place::Body, slot}).itemCount == 0) return;
        key = game::slotLevelId(session.profession(), slot, level);
    }

    /// There is no row for it.
    void refuse(Session& session, const Request& request) const {
        session.reply(request, key == 0 ? msgno::BAG_NOT_ITEM : msgno::SKILL_MAX_LEV);
    }

    /// Keeps it, and tells the client.
    void grant(Session& session, const Request& request) const {
        Value levels = session.kept("basic")["equip_up_data"];
        levels.at(track).set(slot, level);
        session.setBasics(Value::table({{"equip_up_data", levels}}));
        session.reply(request, msgno::SUCCESS, Value::table({{"idx", slot}, {"next_lev", level}}));
    }

    const char* track;
    int slot;
    int level;
    /// Of its row; 0 when nothing is worn there.
    int key = 0;
};

/// The price is paid also for an attempt that fails, but no level is lost.
void strengthenSlot(Session& session, const Request& request) {
    const NextLevel next(session, request, "up_lev");
    const game::QianghuaRow* row = session.tables().TB_qianghua.find(next.key);
    if (row == nullptr) return next.refuse(session, request);
    Belongings items(session);
    if (!canAfford(session, request, items, {row->money, row->cost_material, row->rolelevel}))
        return;
    items.settle();
    pay(session, "money", row->money);
    const bool isTaken = isLucky(session, row->success.parts);
    if (isTaken) {
        next.grant(session, request);
    } else {
        session.reply(request, msgno::EQUIP_UP_LEV_FAILED);
    }
    noteDeed(session, {.kind = game::QuestTarget::OrderTypeIs::strengthen,
                       .reached = isTaken ? next.level : next.level - 1});
    noteGoal(session, Goal::Strengthened);
}

void refineSlot(Session& session, const Request& request) {
    const NextLevel next(session, request, "up_quality");
    const game::JinglianRow* row = session.tables().TB_jinglian.find(next.key);
    if (row == nullptr) return next.refuse(session, request);
    Belongings items(session);
    const Bill bill{row->cost_money, row->cost_prop, row->need_role_level};
    if (!canAfford(session, request, items, bill)) return;
    items.settle();
    pay(session, "money", bill.money);
    next.grant(session, request);
}

/// The next piece of the line keeps what the other smithy has made of this one.
void advanceWorn(Session& session, const Request& request) {
    const Belongings::Place slot{Belongings::Place::Body, whole(request.payload["idx"])};
    Belongings items(session);
    Belongings::Item piece = items.at(slot);
    const game::AdvanceRow* row = session.tables().TB_advance.find(piece.itemID);
    if (row == nullptr || row->advanced_id == 0)
        return session.reply(request, msgno::SKILL_MAX_LEV);
    const Bill bill{row->cost_money, row->cost_prop, row->need_role_level};
    if (!canAfford(session, request, items, bill)) return;
    piece.itemID = row->advanced_id;
    items.put(slot, piece);
    items.settle();
    pay(session, "money", bill.money);
    session.reply(request, msgno::SUCCESS);
    noteDeed(session, {.kind = game::QuestTarget::OrderTypeIs::advance});
}

/// All that was asked for, or nothing.
void synthesize(Session& session, const Request& request) {
    constexpr int MostAtOnce = 10;
    const game::HechengdaojuRow* recipe =
        session.tables().TB_hechengdaoju.find(whole(request.payload["item_id"]));
    const auto times = game::wholeIn(request.payload["count"], 1, MostAtOnce);
    if (recipe == nullptr || !times) return session.reply(request, msgno::FAILED);
    Bill bill{std::int64_t{recipe->money} * *times, recipe->value};
    for (game::ItemCount& material : bill.materials) material.count *= *times;
    Belongings items(session);
    if (!canAfford(session, request, items, bill)) return;
    if (!items.add(recipe->id, recipe->num * *times))
        return session.reply(request, msgno::BAG_FULL);
    items.settle();
    pay(session, "money", bill.money);
    session.reply(request, msgno::SUCCESS);
    session.push(protocolno::ITEM_AUTO_FUSEITEM, Value::list({recipe->id}));
}

/// What his slots and pieces want next.
void bringMaterials(Session& session, int slotLevel, int stars) {
    const game::Tables& tables = session.tables();
    Belongings items(session);
    for (int slot = 1; slot <= Belongings::Slots; ++slot) {
        const auto keyOf = [&](int level) {
            return game::slotLevelId(session.profession(), slot, level + 1);
        };
        if (const auto* row = tables.TB_qianghua.find(keyOf(slotLevel)))
            items.provide(row->cost_material);
        if (const auto* row = tables.TB_jinglian.find(keyOf(stars))) items.provide(row->cost_prop);
        const int piece = items.at({Belongings::Place::Body, slot}).itemID;
        if (const auto* row = tables.TB_advance.find(piece)) items.provide(row->cost_prop);
    }
    items.keep();
}

/// A ready-made hero has done some of the work, and can go on with the stones that he carries.
void strengthenSoFar(Session& session) {
    constexpr int LevelsPerBlow = 5;
    constexpr int LevelsPerStar = 30;
    const int level = session.level();
    const auto everySlot = [](int reached) {
        return Value::list(std::vector<Value>(Belongings::Slots, reached));
    };
    session.keep("basic", session.kept("basic").set(
                              "equip_up_data",
                              Value::table({{"up_lev", everySlot(level / LevelsPerBlow)},
                                            {"up_quality", everySlot(level / LevelsPerStar)}})));
    bringMaterials(session, level / LevelsPerBlow, level / LevelsPerStar);
}

}  // namespace

void addSlotSmithy(Features& features) {
    features.atOutfit(strengthenSoFar);
    features.inGame(protocolno::EQUIP_UP_LEV, strengthenSlot);
    features.inGame(protocolno::EQUIP_UP_QUALITY, refineSlot);
    features.inGame(protocolno::EQUIP_UP_STEP, advanceWorn);
    features.inGame(protocolno::MERGE_ITEM, synthesize);
}

}  // namespace practice

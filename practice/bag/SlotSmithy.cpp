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
bool canAfford(Role& role, const Request& request, Belongings& items, const Bill& bill) {
    if (role.level() < bill.roleLevel) {
        request.reply(msgno::SKILL_NOT_LEV);
    } else if (!items.spendAll(bill.materials)) {
        request.reply(msgno::SKILL_NOT_ITEM);
    } else if (!owns(role, "money", bill.money)) {
        request.reply(msgno::SCENE_NOT_MONEY);
    } else {
        return true;
    }
    return false;
}

/// The level that the slot of a request would come to, on the track "up_lev" or "up_quality".
struct NextLevel {
    NextLevel(Role& role, const Request& request, const char* trackName)
        : track(trackName),
          slot(whole(request.payload["idx"])),
          level(whole(role.kept("basic")["equip_up_data"][track][slot]) + 1) {
        if (Belongings(role).at({Belongings::Place::Body, slot}).itemCount == 0) return;
        key = game::slotLevelId(role.profession(), slot, level);
    }

    /// There is no row for it.
    void refuse(const Request& request) const {
        request.reply(key == 0 ? msgno::BAG_NOT_ITEM : msgno::SKILL_MAX_LEV);
    }

    /// Keeps it, and tells the client.
    void grant(Role& role, const Request& request) const {
        Value basic = role.kept("basic");
        basic.at("equip_up_data").at(track).set(slot, level);
        role.keep("basic", basic);
        request.reply(msgno::SUCCESS, Value::table({{"idx", slot}, {"next_lev", level}}));
    }

    const char* track;
    int slot;
    int level;
    /// Of its row; 0 when nothing is worn there.
    int key = 0;
};

/// The price is paid also for an attempt that fails, but no level is lost.
void strengthenSlot(Role& role, const Request& request) {
    const NextLevel next(role, request, "up_lev");
    const game::QianghuaRow* row = role.tables().TB_qianghua.find(next.key);
    if (row == nullptr) return next.refuse(request);
    Belongings items(role);
    if (!canAfford(role, request, items, {row->money, row->cost_material, row->rolelevel})) return;
    items.settle();
    pay(role, "money", row->money);
    const bool isTaken = isLucky(role, row->success.parts);
    if (isTaken) {
        next.grant(role, request);
    } else {
        request.reply(msgno::EQUIP_UP_LEV_FAILED);
    }
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::strengthen,
                    .reached = isTaken ? next.level : next.level - 1});
    noteGoal(role, Goal::Strengthened);
}

void refineSlot(Role& role, const Request& request) {
    const NextLevel next(role, request, "up_quality");
    const game::JinglianRow* row = role.tables().TB_jinglian.find(next.key);
    if (row == nullptr) return next.refuse(request);
    Belongings items(role);
    const Bill bill{row->cost_money, row->cost_prop, row->need_role_level};
    if (!canAfford(role, request, items, bill)) return;
    items.settle();
    pay(role, "money", bill.money);
    next.grant(role, request);
}

/// The next piece of the line keeps what the other smithy has made of this one.
void advanceWorn(Role& role, const Request& request) {
    const Belongings::Place slot{Belongings::Place::Body, whole(request.payload["idx"])};
    Belongings items(role);
    Belongings::Item piece = items.at(slot);
    const game::AdvanceRow* row = role.tables().TB_advance.find(piece.itemID);
    if (row == nullptr || row->advanced_id == 0) return request.reply(msgno::SKILL_MAX_LEV);
    const Bill bill{row->cost_money, row->cost_prop, row->need_role_level};
    if (!canAfford(role, request, items, bill)) return;
    piece.itemID = row->advanced_id;
    items.put(slot, piece);
    items.settle();
    pay(role, "money", bill.money);
    request.reply(msgno::SUCCESS);
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::advance});
}

/// All that was asked for, or nothing.
void synthesize(Role& role, const Request& request) {
    constexpr int MostAtOnce = 10;
    const game::HechengdaojuRow* recipe =
        role.tables().TB_hechengdaoju.find(whole(request.payload["item_id"]));
    const auto times = game::wholeIn(request.payload["count"], 1, MostAtOnce);
    if (recipe == nullptr || !times) return request.reply(msgno::FAILED);
    Bill bill{std::int64_t{recipe->money} * *times, recipe->value};
    for (game::ItemCount& material : bill.materials) material.count *= *times;
    Belongings items(role);
    if (!canAfford(role, request, items, bill)) return;
    if (!items.add(recipe->id, recipe->num * *times)) return request.reply(msgno::BAG_FULL);
    items.settle();
    pay(role, "money", bill.money);
    request.reply(msgno::SUCCESS);
}

/// What his slots and pieces want next.
void bringMaterials(Role& role, int slotLevel, int stars) {
    const game::Tables& tables = role.tables();
    Belongings items(role);
    for (int slot = 1; slot <= Belongings::Slots; ++slot) {
        const auto keyOf = [&](int level) {
            return game::slotLevelId(role.profession(), slot, level + 1);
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
void strengthenSoFar(Role& role) {
    constexpr int LevelsPerBlow = 5;
    constexpr int LevelsPerStar = 30;
    const int level = role.level();
    const auto everySlot = [](int reached) {
        return Value::list(std::vector<Value>(Belongings::Slots, reached));
    };
    role.keep("basic", role.kept("basic").set(
                           "equip_up_data",
                           Value::table({{"up_lev", everySlot(level / LevelsPerBlow)},
                                         {"up_quality", everySlot(level / LevelsPerStar)}})));
    bringMaterials(role, level / LevelsPerBlow, level / LevelsPerStar);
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

#include <algorithm>
#include <array>

#include "practice/bag/Belongings.h"
#include "practice/quests/Goals.h"
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

using Item = Belongings::Item;
using Place = Belongings::Place;

Place placeOf(const Value& where, const Value& index) {
    return {where.whole() == Place::Bag ? Place::Bag : Place::Body, whole(index)};
}

/// Stones come in four kinds, each free and bound.
constexpr int FirstStone = 14010001;
constexpr std::array StoneBonus = {0, 15, 30, 50};

int chanceOf(const game::Tables& tables, int step, int stoneId) {
    int percent = 0;
    for (const game::EquipStrgSucRow& row : tables.TB_equipStrgSuc) {
        if (row.step == step) percent = row.success;
    }
    return percent + StoneBonus[(stoneId - FirstStone) % StoneBonus.size()];
}

bool isStone(int itemId) {
    return itemId >= FirstStone && itemId < FirstStone + 2 * std::ssize(StoneBonus);
}

/// One level up, or back to none.
void strengthen(Session& session, const Request& request) {
    const Place place = placeOf(request.payload[1], request.payload[2]);
    const int stoneId = whole(request.payload[3]);
    Belongings items(session);
    Item item = items.at(place);
    if (item.itemCount == 0) return session.reply(request, msgno::BAG_NOT_ITEM);
    if (item.itemStr >= items.catalogue.getMaxStrengthen(item.itemID)) {
        return session.reply(request, msgno::EQUIP_AT_TOP);
    }
    if (!isStone(stoneId) || !items.spend({stoneId}, 1)) {
        return session.reply(request, msgno::SKILL_NOT_ITEM);
    }
    const int chance = chanceOf(session.server().tables(), item.itemStep, stoneId);
    const bool isTaken = session.server().chance().whole(1, 100) <= chance;
    item.itemStr = isTaken ? item.itemStr + 1 : 0;
    items.put(place, item);
    session.reply(request, msgno::EQUIP_STRENGTHEN_SUC, Value::list({isTaken ? 1 : 0}));
    items.settle();
    noteDeed(session,
             {.kind = game::QuestTarget::OrderTypeIs::strengthen, .reached = item.itemStr});
    noteGoal(session, Goal::Strengthened);
}

/// A new piece out of materials.
void fuse(Session& session, const Request& request) {
    Belongings items(session);
    const game::EquipmentRow* row = items.catalogue.isEquip(whole(request.payload[1]));
    if (row == nullptr || row->fuse_material.empty()) return session.reply(request, msgno::FAILED);
    if (!owns(session, "money", row->fuse_cost)) {
        return session.reply(request, msgno::SCENE_NOT_MONEY);
    }
    const bool isPaid =
        std::ranges::all_of(row->fuse_material, [&](const game::FuseMaterial& material) {
            return items.spend(material.ids, material.count);
        });
    if (!isPaid) {
        session.reply(request, msgno::SKILL_NOT_ITEM);
    } else if (!items.add(row->id, 1)) {
        session.reply(request, msgno::BAG_FULL);
    } else {
        session.reply(request, msgno::EQUIP_FUSE_SUC);
        items.settle();
        pay(session, "money", row->fuse_cost);
    }
}

/// Runes hand on the strengthening, the step or both; again each free and bound.
constexpr int FirstRune = 14010101;
constexpr int RuneKinds = 3;

/// One piece takes over what another has gained, which is used up. The heir loses nothing.
void handOn(Session& session, const Request& request) {
    const Place target = placeOf(request.payload[1], request.payload[2]);
    const Place source = placeOf(request.payload[3], request.payload[4]);
    const int rune = whole(request.payload[5]);
    Belongings items(session);
    Item heir = items.at(target);
    const Item giver = items.at(source);
    const game::EquipmentRow* row = items.catalogue.isEquip(heir.itemID);
    if (target == source || row == nullptr || items.catalogue.isEquip(giver.itemID) == nullptr ||
        rune < FirstRune || rune >= FirstRune + 2 * RuneKinds || !items.spend({rune}, 1)) {
        session.reply(request, msgno::FAILED);
        return;
    }
    const int kind = (rune - FirstRune) % RuneKinds;
    if (kind != 1)
        heir.itemStr = std::max(heir.itemStr, std::min(giver.itemStr, row->max_strengthen));
    if (kind != 0) heir.itemStep = std::max(heir.itemStep, std::min(giver.itemStep, row->max_step));
    items.put(target, heir);
    items.put(source, {});
    session.reply(request, msgno::EQUIP_MIGRATE_SUC);
    items.settle();
}

/// A piece that is strengthened to its limit rises a step and begins anew.
void raiseStep(Session& session, const Request& request) {
    const Place place = placeOf(request.payload["pos"], request.payload["idx"]);
    const game::Tables& tables = session.server().tables();
    Belongings items(session);
    Item item = items.at(place);
    const game::EquipmentRow* row = items.catalogue.isEquip(item.itemID);
    const game::EquipadvanceRow* cost = tables.TB_equipadvance.find(item.itemStep + 1);
    if (row == nullptr || cost == nullptr || row->id != request.payload["id"].whole() ||
        !row->can_step || item.itemStep >= row->max_step || item.itemStr < row->max_strengthen ||
        !std::ranges::all_of(cost->cost_material, [&](const game::TwinMaterial& material) {
            return items.spend({material.first, material.second}, material.count);
        })) {
        session.reply(request, msgno::FAILED);
        return;
    }
    item.itemStr = 0;
    ++item.itemStep;
    items.put(place, item);
    session.reply(request, msgno::FIREMON_COMPOSE_SUC);
    items.settle();
    noteDeed(session, {.kind = game::QuestTarget::OrderTypeIs::advance, .reached = item.itemStep});
}

/// A scroll is used up by learning it. Pills need none.
void learn(Session& session, const Request& request) {
    const int id = whole(request.payload["id"]);
    Value forge = session.kept("forge");
    Belongings items(session);
    if (session.server().tables().TB_pharmaceutical.find(id) != nullptr) {
        Value drugs = forge["drugs"];
        Value drug = drugs[id];
        drug.set("activate", 1).set("use_count", drug["use_count"].whole());
        session.keep("forge", forge.set("drugs", drugs.set(id, drug)));
        session.reply(request, msgno::FIREMON_LEARN_SUC, Value::table({{"data", Value::list({})}}));
        session.push(protocolno::FIREMON_UPDATE_LIST,
                     Value::table({{"data", Value::table({{id, drug}})}}));
    } else if (items.catalogue.isFormulabook(id) && items.spend({id}, 1)) {
        Value recipes = forge["recipes"];
        session.keep("forge", forge.set("recipes", recipes.append(id)));
        session.reply(request, msgno::FIREMON_LEARN_SUC,
                      Value::table({{"data", Value::list({id})}}));
        items.settle();
    } else {
        session.reply(request, msgno::FAILED);
    }
}

/// Pills are made of souls.
bool spendSouls(Value& owned, const std::vector<game::ItemCount>& souls, int times) {
    return std::ranges::all_of(souls, [&](const game::ItemCount& soul) {
        const std::int64_t left = owned[soul.id].whole() - std::int64_t{soul.count} * times;
        owned.set(soul.id, left);
        return left >= 0;
    });
}

/// The souls are gone whether the pills turn out well or not.
void brew(Session& session, const Request& request) {
    const int id = whole(request.payload["id"]);
    const int count = whole(request.payload["count"]);
    const game::PharmaceuticalRow* pill = session.server().tables().TB_pharmaceutical.find(id);
    Value souls = session.kept("souls");
    Value owned = souls["owned"];
    Belongings items(session);
    if (pill == nullptr || count < 1 || count > Belongings::Grids ||
        session.kept("forge")["drugs"][id]["activate"].whole() != 1 ||
        !spendSouls(owned, pill->material_num, count)) {
        session.reply(request, msgno::FAILED);
        return;
    }
    const bool isMade = session.server().chance().whole(1, 100) <= pill->suc_ratio;
    if (isMade && !items.add(id, count)) {
        session.reply(request, msgno::BAG_FULL);
        return;
    }
    session.keep("souls", souls.set("owned", owned));
    session.reply(request, isMade ? msgno::FIREMON_COMPOSE_SUC : msgno::FAILED);
    items.settle();
    session.push(protocolno::SOUL_UPDATE_LIST, Value::table({{"data", owned}}));
}

}  // namespace

void addSmithy(Features& features) {
    features.inGame(protocolno::EQUIPMENT_STRENGTHEN, strengthen);
    features.inGame(protocolno::EQUIPMENT_FUSE, fuse);
    features.inGame(protocolno::EQUIPMENT_MIGRATE, handOn);
    features.inGame(protocolno::FIREMON_COMPOSE_EQ, raiseStep);
    features.inGame(protocolno::FIREMON_LEARN, learn);
    features.inGame(protocolno::FIREMON_COMPOSE, brew);
}

}  // namespace practice

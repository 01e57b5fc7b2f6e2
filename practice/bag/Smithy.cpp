#include <algorithm>

#include "practice/bag/Belongings.h"
#include "practice/growth/Recipes.h"
#include "practice/growth/Souls.h"
#include "practice/quests/Goals.h"
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/items/Currency.h"
#include "src/rules/items/SmithyRules.h"

namespace practice {

namespace {

namespace smithy = game::smithy;
using Item = Belongings::Item;
using Place = Belongings::Place;

Place placeOf(const Value& where, const Value& index) {
    return {where.whole() == Place::Bag ? Place::Bag : Place::Body, whole(index)};
}

/// Every attempt heats the anvil by so many seconds: all that a hero wears can be strengthened in one
/// go. Once it is too hot it has to cool by half.
constexpr int HeatOfAttempt = 4;

int heatOf(Role& role) {
    const game::Time left = role.record()["anvilCoolAt"].whole() - role.now();
    // No attempt makes it so hot: the clock was ahead.
    if (left > 2 * smithy::MostCoolDown) return 0;
    return static_cast<int>(std::max<game::Time>(left, 0));
}

bool mayStrengthen(Role& role) {
    return role.kept("basic")["strgcd_status"].whole() == 1;
}

void setHeat(Role& role, int heat) {
    const int status = heat < smithy::MostCoolDown ? 1 : 0;
    role.keep("anvilCoolAt", role.now() + heat);
    role.setBasics(Value::table({{"strgcd_time", heat}, {"strgcd_status", status}}));
}

void coolDown(Role& role) {
    const int heat = heatOf(role);
    if (!mayStrengthen(role) && heat <= smithy::MostCoolDown / 2) setHeat(role, heat);
}

/// One level up, or back to none.
void strengthen(Role& role, const Request& request) {
    const Place place = placeOf(request.payload[1], request.payload[2]);
    const int stoneId = whole(request.payload[3]);
    Belongings items(role);
    Item item = items.at(place);
    if (item.itemCount == 0) return request.reply(msgno::BAG_NOT_ITEM);
    if (item.itemStr >= items.catalogue.getMaxStrengthen(item.itemID)) {
        return request.reply(msgno::EQUIP_AT_TOP);
    }
    if (!mayStrengthen(role)) return request.reply(msgno::EQUIP_COOLING);
    const auto kind = smithy::kindOfStone(stoneId);
    if (!kind || !items.spend({stoneId}, 1)) {
        return request.reply(msgno::SKILL_NOT_ITEM);
    }
    const int chance =
        smithy::baseChance(role.tables(), item.itemStep) + smithy::StoneBonus[*kind - 1];
    const bool isTaken = role.server().chance().whole(1, 100) <= chance;
    item.itemStr = isTaken ? item.itemStr + 1 : 0;
    items.put(place, item);
    items.settle();
    setHeat(role, heatOf(role) + HeatOfAttempt);
    request.reply(msgno::EQUIP_STRENGTHEN_SUC, Value::list({isTaken ? 1 : 0}));
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::strengthen, .reached = item.itemStr});
    noteGoal(role, Goal::Strengthened);
}

/// A new piece out of materials.
void fuse(Role& role, const Request& request) {
    Belongings items(role);
    const game::EquipmentRow* row = items.catalogue.isEquip(whole(request.payload[1]));
    if (row == nullptr || row->fuse_material.empty()) return request.reply(msgno::FAILED);
    if (!owns(role, "money", row->fuse_cost)) {
        return request.reply(msgno::SCENE_NOT_MONEY);
    }
    const bool isPaid =
        std::ranges::all_of(row->fuse_material, [&](const game::FuseMaterial& material) {
            return items.spend(material.ids, material.count);
        });
    if (!isPaid) {
        request.reply(msgno::SKILL_NOT_ITEM);
    } else if (!items.add(row->id, 1)) {
        request.reply(msgno::BAG_FULL);
    } else {
        items.settle();
        if (role.kept("finds").has(row->id)) items.onlyOffer(row->id);
        request.reply(msgno::EQUIP_FUSE_SUC);
        pay(role, "money", row->fuse_cost);
    }
}

/// One piece takes over what another has gained, which is used up.
void handOn(Role& role, const Request& request) {
    const Place target = placeOf(request.payload[1], request.payload[2]);
    const Place source = placeOf(request.payload[3], request.payload[4]);
    const int runeId = whole(request.payload[5]);
    const auto rune = smithy::runeOf(runeId);
    Belongings items(role);
    const Item heir = items.at(target);
    const Item giver = items.at(source);
    if (target == source || items.catalogue.isEquip(heir.itemID) == nullptr ||
        items.catalogue.isEquip(giver.itemID) == nullptr) {
        return request.reply(msgno::BAG_NOT_ITEM);
    }
    if (!rune) return request.reply(msgno::SKILL_NOT_ITEM);
    const Item after = smithy::inherited(items.catalogue, heir, giver, *rune);
    if (after == heir) return request.reply(msgno::EQUIP_AT_TOP);
    if (!items.spend({runeId}, 1)) return request.reply(msgno::SKILL_NOT_ITEM);
    items.put(target, after);
    items.put(source, {});
    // Else he would stand there unarmed, also with an heir for a later level.
    if (source.where == Place::Body) {
        items.onlyOffer(heir.itemID);
        items.offerFor(source.index);
    }
    items.settle();
    request.reply(msgno::EQUIP_MIGRATE_SUC);
}

/// Turns `piece` into its successor, for souls and a fee. Gives the answer's code.
int forgeSuccessor(Role& role, const game::EquipmentRow& row, const game::EquipmentRow& goal,
                   Item& piece) {
    const auto currency =
        game::currencyOfPriceUnit(goal.forge_cost_type).value_or(game::Currency::Coins);
    if (!ownsSouls(role, row.forge_soul_material)) return msgno::SKILL_NOT_ITEM;
    if (!pay(role, game::fieldOf(currency), goal.forge_cost_num)) {
        return lackOf(currency);
    }
    spendSouls(role, row.forge_soul_material);
    piece = {.itemID = goal.id, .itemCount = 1};
    return msgno::FIREMON_COMPOSE_SUC;
}

/// The same for a step, which costs stones.
int raiseStep(Role& role, Belongings& items, Item& piece) {
    const game::EquipadvanceRow* cost = role.tables().TB_equipadvance.find(piece.itemStep + 1);
    if (cost == nullptr) return msgno::EQUIP_AT_TOP;
    for (const game::TwinMaterial& stones : cost->cost_material) {
        if (!items.spend({stones.first, stones.second}, stones.count)) return msgno::SKILL_NOT_ITEM;
    }
    ++piece.itemStep;
    return msgno::FIREMON_COMPOSE_SUC;
}

int improve(Role& role, Belongings& items, const game::EquipmentRow& row, Item& piece) {
    if (row.can_step && piece.itemStep < row.max_step) return raiseStep(role, items, piece);
    const game::EquipmentRow* goal = items.catalogue.isEquip(row.forge_goal_id);
    if (goal == nullptr || !hasLearned(role, row.scroll_id)) return msgno::EQUIP_AT_TOP;
    return forgeSuccessor(role, row, *goal, piece);
}

/// A piece that is strengthened to its limit rises a step. On the last one it becomes its successor
/// if that recipe is learned. Either way it begins anew.
void forgePiece(Role& role, const Request& request) {
    const Place place = placeOf(request.payload["pos"], request.payload["idx"]);
    // The sky book sends its formulas by the same message.
    if (const auto* formula = role.tables().TB_fireMon.find(whole(request.payload["id"]))) {
        return refinePiece(role, request, *formula, place);
    }
    Belongings items(role);
    Item piece = items.at(place);
    const game::EquipmentRow* row = items.catalogue.isEquip(piece.itemID);
    if (row == nullptr || row->id != request.payload["id"].whole()) {
        return request.reply(msgno::BAG_NOT_ITEM);
    }
    if (piece.itemStr < row->max_strengthen) return request.reply(msgno::FAILED);
    const int code = improve(role, items, *row, piece);
    if (code != msgno::FIREMON_COMPOSE_SUC) return request.reply(code);
    piece.itemStr = 0;
    items.put(place, piece);
    items.settle();
    request.reply(code);
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::advance, .reached = piece.itemStep});
}

}  // namespace

void addSmithy(Features& features) {
    features.everySecond(coolDown);
    features.inGame(protocolno::EQUIPMENT_STRENGTHEN, strengthen);
    features.inGame(protocolno::EQUIPMENT_FUSE, fuse);
    features.inGame(protocolno::EQUIPMENT_MIGRATE, handOn);
    features.inGame(protocolno::FIREMON_COMPOSE_EQ, forgePiece);
}

}  // namespace practice

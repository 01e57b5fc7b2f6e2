// What a role can make of souls, kept as "forge": {recipes: the scrolls and formulas that it has
// learned, drugs: pill to {activate, use_count}}.

#include "practice/growth/Recipes.h"

#include <algorithm>

#include "practice/growth/Souls.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/items/SmithyRules.h"

namespace practice {

namespace {

/// Of one request.
constexpr int MostMade = 999;

void tellRecipes(Role& role) {
    const Value forge = role.kept("forge");
    const Value data = Value::table({{"equip", forge["recipes"]}, {"drug", forge["drugs"]}});
    role.push(protocolno::FIREMON_QUERY_LIST, Value::table({{"data", data}}),
              msgno::FIREMON_LIST_SUC);
}

// Learning

void keepRecipe(Role& role, int id) {
    Value forge = role.kept("forge");
    Value recipes = forge["recipes"];
    role.keep("forge", forge.set("recipes", recipes.append(id)));
}

void keepPill(Role& role, int id) {
    Value forge = role.kept("forge");
    Value drugs = forge["drugs"];
    Value drug = drugs[id];
    drug.set("activate", 1).set("use_count", drug["use_count"].whole());
    role.keep("forge", forge.set("drugs", drugs.set(id, drug)));
    role.push(protocolno::FIREMON_UPDATE_LIST,
              Value::table({{"data", Value::table({{id, drug}})}}));
}

/// A formula asks for a level. A scroll is used up, or bought on the spot. Gives the answer's code.
int qualifyFor(Role& role, int id) {
    const game::Tables& tables = role.tables();
    if (hasLearned(role, id)) return msgno::FIREMON_KNOWN;
    if (const game::FireMonRow* formula = tables.TB_fireMon.find(id)) {
        const bool isReady = role.level() >= formula->requireLevel;
        return isReady ? msgno::FIREMON_LEARN_SUC : msgno::SKILL_NOT_LEV;
    }
    Belongings items(role);
    if (!items.catalogue.isFormulabook(id)) return msgno::FAILED;
    if (items.spend({id}, 1)) {
        items.settle();
    } else if (!pay(role, "lock_gold", game::smithy::RecipePrice)) {
        return msgno::SCENE_NOT_BOUND_GOLD;
    }
    return msgno::FIREMON_LEARN_SUC;
}

/// Pills are learned for the asking.
void learnRecipe(Role& role, const Request& request) {
    const int id = whole(request.payload["id"]);
    Value learned = Value::list({});
    if (role.tables().TB_pharmaceutical.has(id)) {
        keepPill(role, id);
    } else if (const int code = qualifyFor(role, id); code != msgno::FIREMON_LEARN_SUC) {
        return request.reply(code);
    } else {
        keepRecipe(role, id);
        learned.append(id);
    }
    request.reply(msgno::FIREMON_LEARN_SUC, Value::table({{"data", learned}}));
}

// Making. These give the answer's code.

/// The souls are gone whether the pills turn out well or not.
int brew(Role& role, const game::PharmaceuticalRow& pill, int count) {
    if (role.kept("forge")["drugs"][pill.id]["activate"].whole() != 1) {
        return msgno::FIREMON_UNKNOWN;
    }
    if (!ownsSouls(role, pill.material_num, count)) return msgno::SKILL_NOT_ITEM;
    Belongings items(role);
    if (!items.add(pill.id, count)) return msgno::BAG_FULL;
    spendSouls(role, pill.material_num, count);
    if (role.server().chance().whole(1, 100) > pill.suc_ratio) return msgno::FAILED;
    items.settle();
    return msgno::FIREMON_COMPOSE_SUC;
}

/// Takes the souls and the fee and settles `items`, in which the exchange is made; or does nothing.
int payFormula(Role& role, Belongings& items, const game::FireMonRow& formula, int count) {
    std::vector<game::ItemCount> souls = {{formula.materialSoul1, formula.materialSoul1Num},
                                          {formula.materialSoul2, formula.materialSoul2Num}};
    std::erase_if(souls, [](const game::ItemCount& soul) { return soul.id == 0; });
    if (!hasLearned(role, formula.formulaId)) return msgno::FIREMON_UNKNOWN;
    if (!ownsSouls(role, souls, count)) return msgno::SKILL_NOT_ITEM;
    if (!pay(role, "money", std::int64_t{formula.cost} * count)) return msgno::SCENE_NOT_MONEY;
    spendSouls(role, souls, count);
    items.settle();
    return msgno::FIREMON_COMPOSE_SUC;
}

int refineFromBag(Role& role, const game::FireMonRow& formula, int count) {
    Belongings items(role);
    if (formula.materialItem != 0 &&
        !items.spend({formula.materialItem}, formula.materialItemNum * count)) {
        return msgno::SKILL_NOT_ITEM;
    }
    if (!items.add(formula.formulaTarget, count)) return msgno::BAG_FULL;
    return payFormula(role, items, formula, count);
}

void makeOfSouls(Role& role, const Request& request) {
    const game::Tables& tables = role.tables();
    const int id = whole(request.payload["id"]);
    const int count = whole(request.payload["count"]);
    if (count < 1 || count > MostMade) return request.reply(msgno::FAILED);
    if (const game::PharmaceuticalRow* pill = tables.TB_pharmaceutical.find(id)) {
        return request.reply(brew(role, *pill, count));
    }
    const game::FireMonRow* formula = tables.TB_fireMon.find(id);
    request.reply(formula ? refineFromBag(role, *formula, count) : msgno::FAILED);
}

/// He knows the formulas and pills that lie well behind him, and the spare pieces in his bag that
/// have a successor are ready for the forge.
void studySoFar(Role& role) {
    constexpr int LevelsBehind = 20;
    const game::Tables& tables = role.tables();
    const int level = role.level() - LevelsBehind;
    Belongings items(role);
    for (const game::FireMonRow& formula : tables.TB_fireMon) {
        if (formula.requireLevel <= level) keepRecipe(role, formula.formulaId);
    }
    for (const game::PharmaceuticalRow& pill : tables.TB_pharmaceutical) {
        if (items.catalogue.getLv(pill.id) <= level) keepPill(role, pill.id);
    }
    for (auto [grid, item] : Belongings::Items(items.bag())) {
        const game::EquipmentRow* piece = items.catalogue.isEquip(item.itemID);
        if (piece == nullptr || piece->forge_goal_id == 0) continue;
        item.itemStr = piece->max_strengthen;
        item.itemStep = piece->max_step;
        items.put({Belongings::Place::Bag, grid}, item);
    }
    items.keep();
}

}  // namespace

bool hasLearned(Role& role, int id) {
    const Value recipes = role.kept("forge")["recipes"];
    for (const auto& [place, learned] : recipes.entries()) {
        if (learned.whole() == id) return true;
    }
    return false;
}

/// The new piece takes the place of the old one; on the body only if the role can wear it.
void refinePiece(Role& role, const Request& request, const game::FireMonRow& formula,
                 const Belongings::Place& place) {
    Belongings items(role);
    const game::EquipmentRow* made = items.catalogue.isEquip(formula.formulaTarget);
    const Belongings::Item given = items.at(place);
    if (made == nullptr || given.itemCount == 0 || given.itemID != formula.materialItem) {
        return request.reply(msgno::BAG_NOT_ITEM);
    }
    if (place.where == Belongings::Place::Body && !canWear(role, made)) {
        return request.reply(msgno::BAG_CANNOT_WEAR);
    }
    items.put(place, {.itemID = made->id, .itemCount = 1});
    request.reply(payFormula(role, items, formula, 1));
}

void addRecipes(Features& features) {
    features.atLogin(tellRecipes);
    features.atOutfit(studySoFar);
    features.inGame(protocolno::FIREMON_LEARN, learnRecipe);
    features.inGame(protocolno::FIREMON_COMPOSE, makeOfSouls);
}

}  // namespace practice

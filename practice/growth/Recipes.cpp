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

void tellRecipes(Session& session) {
    const Value forge = session.kept("forge");
    const Value data = Value::table({{"equip", forge["recipes"]}, {"drug", forge["drugs"]}});
    session.push(protocolno::FIREMON_QUERY_LIST, Value::table({{"data", data}}),
                 msgno::FIREMON_LIST_SUC);
}

// Learning

void keepRecipe(Session& session, int id) {
    Value forge = session.kept("forge");
    Value recipes = forge["recipes"];
    session.keep("forge", forge.set("recipes", recipes.append(id)));
}

void keepPill(Session& session, int id) {
    Value forge = session.kept("forge");
    Value drugs = forge["drugs"];
    Value drug = drugs[id];
    drug.set("activate", 1).set("use_count", drug["use_count"].whole());
    session.keep("forge", forge.set("drugs", drugs.set(id, drug)));
    session.push(protocolno::FIREMON_UPDATE_LIST,
                 Value::table({{"data", Value::table({{id, drug}})}}));
}

/// A formula asks for a level. A scroll is used up, or bought on the spot. Gives the answer's code.
int qualifyFor(Session& session, int id) {
    const game::Tables& tables = session.tables();
    if (hasLearned(session, id)) return msgno::FIREMON_KNOWN;
    if (const game::FireMonRow* formula = tables.TB_fireMon.find(id)) {
        const bool isReady = session.level() >= formula->requireLevel;
        return isReady ? msgno::FIREMON_LEARN_SUC : msgno::SKILL_NOT_LEV;
    }
    Belongings items(session);
    if (!items.catalogue.isFormulabook(id)) return msgno::FAILED;
    if (items.spend({id}, 1)) {
        items.settle();
    } else if (!pay(session, "lock_gold", game::smithy::RecipePrice)) {
        return msgno::SCENE_NOT_GOLD;
    }
    return msgno::FIREMON_LEARN_SUC;
}

/// Pills are learned for the asking.
void learnRecipe(Session& session, const Request& request) {
    const int id = whole(request.payload["id"]);
    Value learned = Value::list({});
    if (session.tables().TB_pharmaceutical.has(id)) {
        keepPill(session, id);
    } else if (const int code = qualifyFor(session, id); code != msgno::FIREMON_LEARN_SUC) {
        return session.reply(request, code);
    } else {
        keepRecipe(session, id);
        learned.append(id);
    }
    session.reply(request, msgno::FIREMON_LEARN_SUC, Value::table({{"data", learned}}));
}

// Making. These give the answer's code.

/// The souls are gone whether the pills turn out well or not.
int brew(Session& session, const game::PharmaceuticalRow& pill, int count) {
    if (session.kept("forge")["drugs"][pill.id]["activate"].whole() != 1) {
        return msgno::FIREMON_UNKNOWN;
    }
    if (!ownsSouls(session, pill.material_num, count)) return msgno::SKILL_NOT_ITEM;
    Belongings items(session);
    if (!items.add(pill.id, count)) return msgno::BAG_FULL;
    spendSouls(session, pill.material_num, count);
    if (session.server().chance().whole(1, 100) > pill.suc_ratio) return msgno::FAILED;
    items.settle();
    return msgno::FIREMON_COMPOSE_SUC;
}

/// Takes the souls and the fee and settles `items`, in which the exchange is made; or does nothing.
int payFormula(Session& session, Belongings& items, const game::FireMonRow& formula, int count) {
    std::vector<game::ItemCount> souls = {{formula.materialSoul1, formula.materialSoul1Num},
                                          {formula.materialSoul2, formula.materialSoul2Num}};
    std::erase_if(souls, [](const game::ItemCount& soul) { return soul.id == 0; });
    if (!hasLearned(session, formula.formulaId)) return msgno::FIREMON_UNKNOWN;
    if (!ownsSouls(session, souls, count)) return msgno::SKILL_NOT_ITEM;
    if (!pay(session, "money", std::int64_t{formula.cost} * count)) return msgno::SCENE_NOT_MONEY;
    spendSouls(session, souls, count);
    items.settle();
    return msgno::FIREMON_COMPOSE_SUC;
}

int refineFromBag(Session& session, const game::FireMonRow& formula, int count) {
    Belongings items(session);
    if (formula.materialItem != 0 &&
        !items.spend({formula.materialItem}, formula.materialItemNum * count)) {
        return msgno::SKILL_NOT_ITEM;
    }
    if (!items.add(formula.formulaTarget, count)) return msgno::BAG_FULL;
    return payFormula(session, items, formula, count);
}

void makeOfSouls(Session& session, const Request& request) {
    const game::Tables& tables = session.tables();
    const int id = whole(request.payload["id"]);
    const int count = whole(request.payload["count"]);
    if (count < 1 || count > MostMade) return session.reply(request, msgno::FAILED);
    if (const game::PharmaceuticalRow* pill = tables.TB_pharmaceutical.find(id)) {
        return session.reply(request, brew(session, *pill, count));
    }
    const game::FireMonRow* formula = tables.TB_fireMon.find(id);
    session.reply(request, formula ? refineFromBag(session, *formula, count) : msgno::FAILED);
}

/// He knows the formulas and pills that lie well behind him, and the spare pieces in his bag that
/// have a successor are ready for the forge.
void studySoFar(Session& session) {
    constexpr int LevelsBehind = 20;
    const game::Tables& tables = session.tables();
    const int level = session.level() - LevelsBehind;
    Belongings items(session);
    for (const game::FireMonRow& formula : tables.TB_fireMon) {
        if (formula.requireLevel <= level) keepRecipe(session, formula.formulaId);
    }
    for (const game::PharmaceuticalRow& pill : tables.TB_pharmaceutical) {
        if (items.catalogue.getLv(pill.id) <= level) keepPill(session, pill.id);
    }
    for (auto [grid, item] : Belongings::Items(items.bag())) {
        const game::EquipmentRow* piece = items.catalogue.isEquip(item.itemID);
        if (piece == nullptr || piece->forge_goal_id == 0) continue;
        item.itemStr = piece->max_strengthen;
        items.put({Belongings::Place::Bag, grid}, item);
    }
    items.keep();
}

}  // namespace

bool hasLearned(Session& session, int id) {
    const Value recipes = session.kept("forge")["recipes"];
    for (const auto& [place, learned] : recipes.entries()) {
        if (learned.whole() == id) return true;
    }
    return false;
}

/// The new piece takes the place of the old one; on the body only if the role can wear it.
void refinePiece(Session& session, const Request& request, const game::FireMonRow& formula,
                 const Belongings::Place& place) {
    Belongings items(session);
    const game::EquipmentRow* made = items.catalogue.isEquip(formula.formulaTarget);
    const Belongings::Item given = items.at(place);
    if (made == nullptr || given.itemCount == 0 || given.itemID != formula.materialItem) {
        return session.reply(request, msgno::BAG_NOT_ITEM);
    }
    if (place.where == Belongings::Place::Body && !canWear(session, made)) {
        return session.reply(request, msgno::BAG_CANNOT_WEAR);
    }
    items.put(place, {.itemID = made->id, .itemCount = 1});
    session.reply(request, payFormula(session, items, formula, 1));
}

void addRecipes(Features& features) {
    features.atLogin(tellRecipes);
    features.atOutfit(studySoFar);
    features.inGame(protocolno::FIREMON_LEARN, learnRecipe);
    features.inGame(protocolno::FIREMON_COMPOSE, makeOfSouls);
}

}  // namespace practice

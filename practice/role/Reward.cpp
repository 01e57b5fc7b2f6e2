#include "practice/role/Reward.h"

#include <algorithm>
#include <optional>

#include "practice/bag/Belongings.h"
#include "practice/growth/Souls.h"
#include "practice/role/Purse.h"
#include "practice/social/Mail.h"

namespace practice {

namespace {

/// Money and knowledge that come in a purse or a book are not carried around. Nothing for all else.
Value contentOf(Role& role, const game::ItemCount& item) {
    const game::PropsItemRow* row = role.tables().TB_propsItem.find(item.id);
    if (row == nullptr || !row->isCanUse) return {};
    const Value amounts = effectOf(role, *row, item.count);
    return amounts.size() == 0 || amounts.has("energy") ? Value() : amounts;
}

/// Of a material that better ones are made of, what is more than one cell holds is fused as at
/// synthesis, but for nothing. Gives what has come of it.
std::optional<int> fuseSurplus(Role& role, Belongings& belongings, int itemId) {
    for (const game::HechengdaojuRow& recipe : role.tables().TB_hechengdaoju) {
        if (recipe.value.size() != 1 || recipe.value.front().id != itemId) continue;
        const int each = std::max(recipe.value.front().count, 1);
        const int surplus = belongings.count(itemId) - belongings.mostInOneGrid(itemId);
        const int times = (surplus + each - 1) / each;
        const int made = times * recipe.num;
        Belongings trial(belongings);
        if (times <= 0 || !trial.spend({itemId}, times * each) || !trial.add(recipe.id, made))
            break;
        belongings.spend({itemId}, times * each);
        belongings.add(recipe.id, made);
        return recipe.id;
    }
    return std::nullopt;
}

}  // namespace

void give(Role& role, const std::vector<game::ItemCount>& items, const Value& amounts) {
    Belongings belongings(role);
    std::vector<game::ItemCount> left;
    Value earned = amounts.isTable() ? amounts : Value::table();
    Value fused;
    for (game::ItemCount item : items) {
        if (role.tables().TB_soul.has(item.id)) giveSouls(role, {item});
        if (!belongings.catalogue.getItem(item.id) || item.count <= 0) continue;
        if (const Value content = contentOf(role, item); content.isTable()) {
            for (const auto& [currency, amount] : content.entries()) {
                earned.set(currency, earned[currency].whole() + amount.whole());
            }
            continue;
        }
        if (belongings.putOnOrSell(item.id, earned)) --item.count;
        // An attempt that fails halfway has taken up room already.
        if (Belongings(belongings).add(item.id, item.count)) {
            belongings.add(item.id, item.count);
            if (const auto made = fuseSurplus(role, belongings, item.id)) fused.append(*made);
        } else {
            // In the letter, too, each has a cell of its own.
            const int most = belongings.mostInOneGrid(item.id);
            for (; item.count > 0; item.count -= most)
                left.push_back({item.id, std::min(item.count, most)});
        }
    }
    belongings.settle();
    if (fused.isTable()) {
        role.push(protocolno::ITEM_AUTO_FUSEITEM, fused, msgno::ITEM_AUTO_FUSEITEM_SUCC);
    }
    earn(role, earned);
    belongings.tellPutOn();
    if (!left.empty()) keepInMail(role, left);
}

}  // namespace practice

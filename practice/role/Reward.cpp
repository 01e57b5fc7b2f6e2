#include "practice/role/Reward.h"

#include <algorithm>
#include <optional>

#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "practice/social/Letters.h"

namespace practice {

namespace {

/// The letter that says the bag was full.
constexpr int NoRoom = 3;

/// Puts a piece on if the role can wear it and has nothing in its place. His weapon he takes up
/// himself, which is how a newcomer learns to wear things.
bool wearIfBare(Session& session, Belongings& belongings, int itemId) {
    const game::EquipmentRow* piece = belongings.catalogue.isEquip(itemId);
    if (!canWear(session, piece) || belongings.catalogue.isWeapon(itemId)) return false;
    const game::ItemPlace place{game::ItemPlace::Body, piece->dress_location};
    if (belongings.at(place).itemCount > 0) return false;
    belongings.put(place, {.itemID = itemId, .itemCount = 1});
    return true;
}

/// Of a material that better ones are made of, what is more than one cell holds is fused for
/// nothing. Gives what has come of it.
std::optional<int> fuseSurplus(Session& session, Belongings& belongings, int itemId) {
    for (const game::HechengdaojuRow& recipe : session.tables().TB_hechengdaoju) {
        if (recipe.value.size() != 1 || recipe.value.front().id != itemId) continue;
        const int each = std::max(recipe.value.front().count, 1);
        const int surplus = belongings.count(itemId) - belongings.mostInOneGrid(itemId);
        const int made = (surplus + each - 1) / each;
        Belongings trial(belongings);
        if (made <= 0 || !trial.spend({itemId}, made * each) || !trial.add(recipe.id, made)) break;
        belongings.spend({itemId}, made * each);
        belongings.add(recipe.id, made);
        return recipe.id;
    }
    return std::nullopt;
}

}  // namespace

void give(Session& session, const std::vector<game::ItemCount>& items, const Value& amounts) {
    Belongings belongings(session);
    std::vector<game::ItemCount> left;
    std::vector<int> worn;
    Value fused;
    for (game::ItemCount item : items) {
        if (!belongings.catalogue.getItem(item.id)) continue;
        if (item.count > 0 && wearIfBare(session, belongings, item.id)) {
            worn.push_back(item.id);
            --item.count;
        }
        // An attempt that fails halfway has taken up room already.
        if (Belongings(belongings).add(item.id, item.count)) {
            belongings.add(item.id, item.count);
            if (const auto made = fuseSurplus(session, belongings, item.id)) fused.append(*made);
        } else {
            left.push_back(item);
        }
    }
    belongings.settle();
    for (const int piece : worn) {
        session.push(protocolno::PLAYER_AUTO_EQUIP, Value::list({piece}),
                     msgno::PLAYER_EQUIP_AUTO_SUCC);
    }
    if (fused.isTable()) {
        session.push(protocolno::ITEM_AUTO_FUSEITEM, fused, msgno::ITEM_AUTO_FUSEITEM_SUCC);
    }
    earn(session, amounts);
    if (!left.empty()) sendMail(session, NoRoom, left);
}

}  // namespace practice

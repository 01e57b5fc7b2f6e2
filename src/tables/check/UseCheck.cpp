/*
 * Finds things that a player can get but not use. Yield gives all ids that can be had, and Takers
 * gathers the ids that smithies, growth, shops, quests, gifts and recipes ask for. checkUses()
 * then wants an item to be taken by something or sold to a merchant, and a piece of equipment to
 * fit a hero.
 */
#include <algorithm>

#include "src/tables/check/Subjects.h"
#include "src/tables/check/Yield.h"

namespace game {
namespace {

/// Those who take or open something, besides a merchant for money.
class Takers {
public:
    // addSyntheses() has to come last: it starts from what the others have put into mTaken, and
    // whatever was added after it would not pass its use on to its materials.
    explicit Takers(const Tables& tables) : mTables(tables) {
        addSmithies();
        addGrowth();
        // price_unit is the id of the item that is paid with, so paying counts as a use.
        for (const ShopRow& goods : tables.TB_shop) mTaken.insert(goods.price_unit);
        for (const PlotQuestRow& quest : tables.TB_plotQuest) {
            for (const QuestTarget& target : quest.target) mTaken.insert(target.itemRefId);
        }
        for (const GiftRow& gift : tables.TB_gift) mTaken.insert(gift.gifts_id);
        addSyntheses();
    }

    bool take(const PropsItemRow& item) const {
        // Being usable is not enough: the item also needs an effect or has to open the Chat
        // screen.
        const bool isUsed = item.isCanUse && (!item.effect.empty() || item.open_interface == Chat);
        const bool isDonated = item.item_type == "GUILD" && !item.effect.empty();
        return mTaken.contains(item.id) || isUsed || isDonated;
    }

private:
    /// Speaking to the world uses up a horn; any other screen opens without the item as well.
    static constexpr const char* Chat = "12";

    void add(const std::vector<ItemCount>& cost) {
        for (const ItemCount& item : cost) mTaken.insert(item.id);
    }
    void addColumn(const auto& table, auto column) {
        for (const auto& row : table) add(row.*column);
    }

    void addSmithies() {
        constexpr int FirstRune = 14010101;
        constexpr int LastRune = 14010106;
        for (int rune = FirstRune; rune <= LastRune; ++rune) mTaken.insert(rune);
        addColumn(mTables.TB_qianghua, &QianghuaRow::cost_material);
        addColumn(mTables.TB_jinglian, &JinglianRow::cost_prop);
        addColumn(mTables.TB_advance, &AdvanceRow::cost_prop);
        for (const EquipadvanceRow& step : mTables.TB_equipadvance) {
            for (const TwinMaterial& stone : step.cost_material) {
                mTaken.insert({stone.first, stone.second});
            }
        }
        for (const EquipmentRow& piece : mTables.TB_equipment) {
            // Each of the ids counts as taken, not just the first.
            for (const FuseMaterial& material : piece.fuse_material) {
                mTaken.insert(material.ids.begin(), material.ids.end());
            }
        }
    }

    void addGrowth() {
        addColumn(mTables.TB_halo, &HaloRow::up_items);
        addColumn(mTables.TB_mount_lev, &MountLevRow::up_cost);
        for (const MountStarRow& star : mTables.TB_mount_star) add(star.up_cost.items);
        for (const TpromoteRow& level : mTables.TB_tpromote) mTaken.insert(level.needSoul.id);
        addColumn(mTables.TB_skill_lev, &SkillLevRow::needItem);
    }

    /// A material is of use when what is made of it is.
    void addSyntheses() {
        // Goes over the recipes until a round adds nothing, as a use may travel against the order
        // of the rows. Say 1 is taken, 2 is made of 3 and, in a later row, 1 is made of 2: the
        // first round adds 2, the second 3, and the third ends it. Recipes in a circle end too,
        // since an id is new only once.
        for (bool isNew = true; isNew;) {
            isNew = false;
            for (const HechengdaojuRow& recipe : mTables.TB_hechengdaoju) {
                if (!mTaken.contains(recipe.id)) continue;
                for (const ItemCount& material : recipe.value) {
                    isNew |= mTaken.insert(material.id).second;
                }
            }
        }
    }

    const Tables& mTables;
    std::set<int> mTaken;
};

}  // namespace

void checkUses(Content& content) {
    const Tables& tables = content.tables;
    const Yield all = Yield::ofEverything(tables);
    const Takers takers(tables);
    for (const int id : all.items()) {
        // An id is looked up as an item first and as equipment only if there is no such item; one
        // that is neither is passed over.
        if (const PropsItemRow* item = tables.TB_propsItem.find(id)) {
            // Selling counts as a use only with all three: can_sell, a price above 0 and a
            // description that says 卖.
            const bool isSold = item->can_sell && item->sell_money > 0 &&
                                item->describe_main.find("卖") != std::string::npos;
            content.expect(isSold || takers.take(*item), *item, "",
                           "something that takes or opens it, or a price and a text with 卖",
                           "it can be had and is good for nothing");
        } else if (const EquipmentRow* piece = tables.TB_equipment.find(id)) {
            // Profession 0 needs no hero of its own; any other has to have a row in TB_createRole.
            const bool isWorn =
                piece->profession == 0 || tables.TB_createRole.has(piece->profession);
            content.expect(isWorn, *piece, "profession", "a hero that there is",
                           "it can be had, but nobody can wear it");
        }
    }
}

}  // namespace game

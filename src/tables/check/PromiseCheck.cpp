/*
 * Compares what screens promise with what the tables really give. Rewards shown for a fight are
 * looked up in a Yield made for that fight, names in lists are held against TB_propsItem, and
 * cards on show need a chance to be drawn. checkPromises() runs these checks by passing pointers
 * to the fields, so one function serves tables of different row types.
 */
#include "src/tables/check/Subjects.h"
#include "src/tables/check/Yield.h"

namespace game {
namespace {

/// Every icon that a screen shows for a fight is something that the fight can bring again and
/// again.
void checkShownRewards(Content& content, const auto& table, auto shown, const char* field) {
    for (const auto& row : table) {
        // A new Yield for each row, so that what one fight brings cannot excuse another.
        Yield yield(content.tables);
        yield.addVictory(row);
        for (const int itemId : row.*shown) {
            content.expect(yield.has(itemId), row, field, "what falls or is paid there each time",
                           std::to_string(itemId) + " never is");
        }
    }
}

/// The name that a list shows is that of the item itself.
void checkGoodsNames(Content& content, const auto& table, auto id, auto name, const char* field) {
    for (const auto& row : table) {
        const PropsItemRow* item = content.tables.TB_propsItem.find(row.*id);
        // An id without an item passes here, as there is no name to compare. The arguments are
        // worked out even when the expectation holds, so the null test is needed again for the
        // name.
        content.expect(item == nullptr || item->name == row.*name, row, field,
                       item == nullptr ? "" : item->name, "it says " + row.*name);
    }
}

}  // namespace

void checkPromises(Content& content) {
    const Tables& tables = content.tables;
    checkShownRewards(content, tables.TB_gamelevel, &GamelevelRow::FubenRewards, "FubenRewards");
    checkShownRewards(content, tables.TB_worldEvent, &WorldEventRow::dropItem, "dropItem");
    checkGoodsNames(content, tables.TB_gift, &GiftRow::gifts_id, &GiftRow::name, "name");
    checkGoodsNames(content, tables.TB_turn_card, &TurnCardRow::item_id, &TurnCardRow::itemName,
                    "itemName");
    checkGoodsNames(content, tables.TB_guild_shop, &GuildShopRow::goods_id,
                    &GuildShopRow::goods_name, "goods_name");
    for (const TurnCardRow& card : tables.TB_turn_card) {
        // A card that is not shown may have no parts; one that is shown needs more than 0.
        content.expect(!card.is_show || card.introduction.parts > 0, card, "introduction",
                       "a chance, since the list of prizes shows it", "it is never drawn");
    }
}

}  // namespace game

/*
 * Adds up the chances that belong together and demands exactly ChancePerMillion::certain, neither
 * less nor more. Daily quests are summed by row, the arena shop over its whole table, and gift
 * boxes once for each profession and level, since a gift may be meant for some heroes only. Beside
 * the sums it looks at whether boxes can be filled and used, whether ranges of levels are in order
 * and whether cards name something that exists.
 */
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Whoever opens a gift box at any level, and whatever he is, finds something in it.
void checkBoxes(Content& content) {
    // Only pairs that a player can have: levels above 0 of professions that can be created. Others
    // would be blamed for sums that nobody ever draws from.
    std::set<std::pair<int, int>> heroes;
    for (const PlayerLevRow& row : content.tables.TB_player_lev) {
        if (row.lv > 0 && content.tables.TB_createRole.has(row.profession))
            heroes.emplace(row.profession, row.lv);
    }
    std::map<int, std::vector<const GiftRow*>> boxes;
    // The rows of a box may lie apart in the table, so they are gathered by gifts_id first; the
    // pointers lead into the table.
    for (const GiftRow& row : content.tables.TB_gift) boxes[row.gifts_id].push_back(&row);
    for (const PropsItemRow& item : content.tables.TB_propsItem) {
        // Only a PACKAGE must hold something, but an effect of its own will do instead of gifts.
        content.expect(
            item.item_type != "PACKAGE" || !item.effect.empty() || boxes.contains(item.id), item,
            "id", "rows of TB_gift with this gifts_id, or an effect", "the box would be empty");
        // What is for a guild is donated, not used.
        const bool isUseful =
            boxes.contains(item.id) || (!item.effect.empty() && item.item_type != "GUILD");
        // This goes one way: an item that does nothing may still be marked as usable.
        content.expect(!isUseful || item.isCanUse, item, "isCanUse",
                       "1, since using it does something", "nobody can use it");
    }
    for (const auto& [box, gifts] : boxes) {
        for (const GiftRow* gift : gifts) {
            content.expect(gift->item_id != box, *gift, "item_id", "something else than the box",
                           "it holds itself");
        }
        // With 600000 for everybody and 400000 for one profession, that profession gets its
        // million, while any other gets 600000 and is complained of.
        for (const auto& [profession, level] : heroes) {
            int sum = 0;
            for (const GiftRow* gift : gifts) {
                if (isGiftFor(*gift, profession, level)) sum += gift->introduction.parts;
            }
            if (sum == ChancePerMillion::certain) continue;
            // The sum belongs to no single gift, so the last row of the box stands for it.
            content.expect(false, *gifts.back(), "introduction",
                           "chances in box " + std::to_string(box) + " that make a million",
                           "they make " + std::to_string(sum) + " for profession " +
                               std::to_string(profession) + " at level " + std::to_string(level));
            // One hero is enough for each box, as the same gap tends to show at many levels. The
            // set is sorted, so it is the lowest profession and level that fails.
            break;
        }
    }
}

}  // namespace

void checkChances(Content& content) {
    constexpr int certain = ChancePerMillion::certain;
    for (const DailyQuestRow& row : content.tables.TB_dailyQuest) {
        const int sum = row.star1_p.parts + row.star2_p.parts + row.star3_p.parts +
                        row.star4_p.parts + row.star5_p.parts;
        content.expect(sum == certain, row, "star1_p",
                       "chances of the five stars that make a million",
                       "they make " + std::to_string(sum));
    }
    checkBoxes(content);
    int goods = 0;
    for (const ArenaShopRow& row : content.tables.TB_arena_shop) goods += row.random.parts;
    // No row alone is to blame, so the complaint names the table. An empty shop makes 0 and is
    // noted too.
    content.expectOf(content.tables.TB_arena_shop.path(), goods == certain,
                     "chances that make a million", "they make " + std::to_string(goods));
    for (const DropRow& drop : content.tables.TB_drop) {
        content.expect(drop.lowLevel <= drop.highLevel, drop, "lowLevel",
                       "at most highLevel, " + std::to_string(drop.highLevel),
                       "it is " + std::to_string(drop.lowLevel));
    }
    for (const TurnCardRow& row : content.tables.TB_turn_card) {
        const bool isCurrency = row.item_id >= 1 && row.item_id <= 4;
        content.expect(isCurrency || content.tables.TB_propsItem.has(row.item_id) ||
                           content.tables.TB_equipment.has(row.item_id),
                       row, "item_id", "a currency from 1 to 4 or an item",
                       "there is no " + std::to_string(row.item_id));
    }
}

}  // namespace game

/*
 * Holds chances that belong together to a sum of ChancePerMillion::certain, counted in whole parts
 * so that the comparison is exact. Daily quests are summed within one row, gifts over the rows of
 * a box, and the arena shop and the turn cards over their whole table.
 */
#include "src/tables/check/Subjects.h"

namespace game {

void checkChances(Content& content) {
    constexpr int certain = ChancePerMillion::certain;
    for (const DailyQuestRow& row : content.tables.TB_dailyQuest) {
        const int sum = row.star1_p.parts + row.star2_p.parts + row.star3_p.parts +
                        row.star4_p.parts + row.star5_p.parts;
        content.expect(sum == certain, "TB_dailyQuest", row.lev,
                       "the chances of the five stars do not add up to a million");
    }
    std::map<int, int> boxes;
    // An unseen gifts_id starts at 0, so the rows of a box may stand anywhere in the table: 400000
    // and 600000 under one id make a million.
    for (const GiftRow& row : content.tables.TB_gift) boxes[row.gifts_id] += row.introduction.parts;
    for (const auto& [box, sum] : boxes) {
        content.expect(sum == certain, "TB_gift", box,
                       "the chances of this box do not add up to a million");
    }
    int goods = 0;
    for (const ArenaShopRow& row : content.tables.TB_arena_shop) goods += row.random.parts;
    // The sum belongs to no single row, so the mistake is put on row 1. An empty table sums to 0
    // and is reported as well.
    content.expect(goods == certain, "TB_arena_shop", 1,
                   "the chances of all goods do not add up to a million");
    int cards = 0;
    for (const TurnCardRow& row : content.tables.TB_turn_card) {
        cards += row.introduction.parts;
        const bool isCurrency = row.item_id >= 1 && row.item_id <= 4;
        content.expect(isCurrency || content.tables.TB_propsItem.has(row.item_id) ||
                           content.tables.TB_equipment.has(row.item_id),
                       "TB_turn_card", row.id, "its prize is neither a currency nor an item");
    }
    content.expect(cards == certain, "TB_turn_card", 1,
                   "the chances of all cards do not add up to a million");
}

}  // namespace game

/*
 * Checks the tables by which halos, mounts and hero books grow: that stars fit the screen, that
 * steps can be climbed and that running sums of experience agree. The three checks share nothing
 * but the limit of stars, so their order is free. Those for mounts and books first gather numbers
 * for each id from one table and then hold another table against them.
 */
#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "tools/check/Subjects.h"

namespace game {

namespace {

constexpr int StarsOnScreen = 10;

void checkHalo(Content& content) {
    const Tables& tables = content.tables;
    std::set<int> stones;
    for (const HaloItemRow& stone : tables.TB_halo_item) stones.insert(stone.item_id);
    for (const HaloRow& row : tables.TB_halo) {
        content.expect(row.lev <= StarsOnScreen, row, "lev", "at most ten stars, as the screen has",
                       "it is " + std::to_string(row.lev));
        // Works both ways: a picture without has_halo is as wrong as has_halo without a picture.
        content.expect(row.has_halo == !row.halo_pic.empty(), row, "halo_pic",
                       row.has_halo ? "a picture, since has_halo says so" : "has_halo beside it",
                       row.has_halo ? "there is none" : "it is left out");
        // Only the first of up_items has to be a stone of TB_halo_item.
        const bool canTrain =
            row.up_exp > 0 && !row.up_items.empty() && stones.contains(row.up_items.front().id);
        // The top is the row that no row with the next id follows; it need not be raised further.
        content.expect(canTrain || !tables.TB_halo.find(row.id + 1), row, "up_items",
                       "a stone of TB_halo_item and up_exp, below the top", "it cannot be raised");
    }
}

void checkMounts(Content& content) {
    const Tables& tables = content.tables;
    std::map<int, int> mostStars;
    for (const MountStarRow& row : tables.TB_mount_star) {
        mostStars[row.mount_id] = std::max(mostStars[row.mount_id], row.star);
        content.expect(row.star <= StarsOnScreen, row, "star", "at most ten, as the screen has",
                       "it is " + std::to_string(row.star));
    }
    for (const MountRow& row : tables.TB_mount) {
        // A mount without rows in TB_mount_star has 0 here and fails even if its use_star is 0,
        // since at least one star is asked for.
        content.expect(mostStars[row.mount_id] >= std::max(row.use_star, 1), row, "use_star",
                       "stars that it can have",
                       "it has " + std::to_string(mostStars[row.mount_id]) + " at most");
    }
}

void checkHeroBooks(Content& content) {
    std::map<int, int> endOfLevelBefore, levels;
    for (const TpromoteRow* row : content.tables.TB_tpromote.byId()) {
        ++levels[row->hero_id];
        // levelExp is a running sum, so the rows of a hero have to come in rising order. After
        // 100, a row with 250 takes 150 itself, and its Exp may lie from 150 to 250. For the first
        // row the sum before is 0.
        const int begin = std::exchange(endOfLevelBefore[row->hero_id], row->levelExp);
        content.expect(row->levelExp - begin <= row->Exp && row->Exp <= row->levelExp, *row, "Exp",
                       "a number from " + std::to_string(row->levelExp - begin) +
                           ", which this level takes, to " + std::to_string(row->levelExp) +
                           ", which all take",
                       "it is " + std::to_string(row->Exp));
    }
    for (const HerobookRow& book : content.tables.TB_herobook) {
        content.expect(levels[book.id] > 0, book, "id", "levels in TB_tpromote", "there are none");
        // If no book comes before, this is 0, and pre_level may not be above 0.
        const int before = levels[book.id - 1];
        content.expect(book.pre_level <= before, book, "pre_level",
                       "at most " + std::to_string(before) + ", to which the book before it goes",
                       "it is " + std::to_string(book.pre_level));
    }
}

}  // namespace

void checkGrowth(Content& content) {
    checkHalo(content);
    checkMounts(content);
    checkHeroBooks(content);
}

}  // namespace game

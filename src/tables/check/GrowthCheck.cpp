/*
 * Checks that halos, mounts and hero books can be trained onwards and that the first two fit on
 * their screens. The three subjects are independent of each other and share nothing but the limits
 * below and the content that takes their mistakes.
 */
#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "src/tables/check/Subjects.h"

namespace game {

namespace {

constexpr std::size_t AttributeRowsOnScreen = 7;
constexpr std::size_t ItemSlotsOnScreen = 3;
constexpr int StarsOnScreen = 10;

void checkHalo(Content& content) {
    const Tables& tables = content.tables;
    std::set<int> stones;
    for (const HaloItemRow& stone : tables.TB_halo_item) stones.insert(stone.item_id);
    for (const HaloRow& row : tables.TB_halo) {
        content.expect(row.add_property.size() <= AttributeRowsOnScreen && row.lev <= StarsOnScreen,
                       "TB_halo", row.id, "the screen has seven attribute rows and ten stars");
        content.expect(row.has_halo == !row.halo_pic.empty(), "TB_halo", row.id,
                       "has_halo and halo_pic go together");
        // The test for empty has to stand before front(), which needs an element.
        const bool canTrain =
            row.up_exp > 0 && !row.up_items.empty() && stones.contains(row.up_items.front().id);
        // The top is the row with no id + 1 after it. Ids must therefore follow each other without
        // gaps, or the row before a gap would pass as a top: of rows 1 to 5, only 5 may go without
        // up_exp and a stone.
        content.expect(canTrain || !tables.TB_halo.find(row.id + 1), "TB_halo", row.id,
                       "below the top it needs up_exp and a stone of TB_halo_item");
    }
}

void checkMounts(Content& content) {
    const Tables& tables = content.tables;
    std::map<int, int> mostStars;
    for (const MountStarRow& row : tables.TB_mount_star) {
        mostStars[row.mount_id] = std::max(mostStars[row.mount_id], row.star);
        content.expect(row.star <= StarsOnScreen && row.up_cost.items.size() <= ItemSlotsOnScreen,
                       "TB_mount_star", row.id, "the screen has ten stars and three item slots");
    }
    for (const MountRow& row : tables.TB_mount) {
        // A mount without rows in TB_mount_star gets 0 here, and since at least 1 is asked for, it
        // is reported even when use_star is 0.
        content.expect(mostStars[row.mount_id] >= std::max(row.use_star, 1), "TB_mount",
                       row.mount_id, "it can never have the stars to be ridden");
    }
    for (const MountLevRow& row : tables.TB_mount_lev) {
        content.expect(
            row.up_exp > 0 && !row.up_cost.empty() && row.up_cost.size() <= ItemSlotsOnScreen,
            "TB_mount_lev", row.id, "it needs up_exp and one to three kinds of food");
    }
}

void checkHeroBooks(Content& content) {
    std::map<int, int> endOfLevelBefore;
    for (const TpromoteRow* row : content.tables.TB_tpromote.byId()) {
        // Stores this row's levelExp and returns the one before it for the same hero, or 0 at his
        // first row. With levelExp 100, 250 and 450, Exp has to be 100, 150 and 200. This needs
        // the rows of a hero to come in the order of his levels.
        const int begin = std::exchange(endOfLevelBefore[row->hero_id], row->levelExp);
        content.expect(row->Exp > 0 && row->Exp == row->levelExp - begin, "TB_tpromote", row->id,
                       "Exp is not the way from the last level's levelExp to this one's");
        content.expect(row->addExp > 0, "TB_tpromote", row->id, "training brings no addExp");
    }
}

}  // namespace

void checkGrowth(Content& content) {
    checkHalo(content);
    checkMounts(content);
    checkHeroBooks(content);
}

}  // namespace game

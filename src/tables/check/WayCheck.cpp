/*
 * Checks that an item can really be had in the places its row names. For each place in a row's
 * `fubenIdAdd`, checkWays builds a Yield, whose constructor gathers into one set the item ids that
 * this place gives, and then asks whether the row's own id is among them. Levels lead to scenes,
 * scenes to placed monsters, and monsters to their drops, so a wrong link anywhere on that path
 * shows up as a missing item. Sets are not shared between places: the tables are walked anew for
 * each one.
 */
#include <algorithm>

#include "src/tables/ItemWay.h"
#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// The items that can be had in one place.
class Yield {
public:
    Yield(const Tables& tables, const ItemSource& place) : mTables(tables) { addPlace(place); }

    /// Itself, or in a gift box.
    bool has(int itemId) const {
        // A gift counts for what it holds, but only one box deep. With gift 900 in the set and a
        // row of gifts_id 900 and item_id 5, has(5) is true; if only gift 901 is in the set and
        // 900 lies in that, has(5) is false.
        for (const GiftRow& gift : mTables.TB_gift) {
            if (gift.item_id == itemId && mItems.contains(gift.gifts_id)) return true;
        }
        return mItems.contains(itemId);
    }

private:
    void addPlace(const ItemSource& place) {
        // A way without a case here leaves the set empty, so that has() is false and the place
        // gets reported.
        switch (ItemWay{place.way}) {
            // An unknown target is found as null, which addLevel takes as a level that gives
            // nothing.
            case ItemWay::StoryLevel: return addLevel(mTables.TB_gamelevel.find(place.target));
            case ItemWay::EliteLevel: return addLevel(mTables.TB_creamlevel.find(place.target));
            case ItemWay::WorldEvents: return addWorldEvents();
            case ItemWay::Synthesis:
                return addColumn(mTables.TB_hechengdaoju, &HechengdaojuRow::id);
            case ItemWay::Labyrinth: return addLabyrinth();
            case ItemWay::DailyQuests: return addDailyQuests();
            case ItemWay::Lottery: return addColumn(mTables.TB_turn_card, &TurnCardRow::item_id);
            case ItemWay::Mall: return addMall();
            case ItemWay::Arena: return addColumn(mTables.TB_arena_shop, &ArenaShopRow::itemId);
            case ItemWay::WorldBosses: return addWorldBosses();
            case ItemWay::SignIn: return addColumn(mTables.TB_sign, &SignRow::sign_award);
            // The target is not looked at: what any of the team copies gives counts.
            case ItemWay::TeamCopies:
                for (const TeamdataRow& copy : mTables.TB_teamdata) addLevel(&copy);
                return;
            case ItemWay::DailyGoals:
                return addColumn(mTables.TB_todaytargetar, &TodaytargetarRow::reward);
        }
    }

    void add(int itemId) { mItems.insert(itemId); }
    // Only the first number is the item's id; the rest are passed over, and a text without numbers
    // adds nothing.
    void add(const PipeText& item) {
        if (!item.numbers.empty()) add(static_cast<int>(item.numbers.front()));
    }
    template <class Counted>
    void add(const std::vector<Counted>& items) {
        for (const Counted& item : items) add(item.id);
    }
    // The type of the column picks the `add` that fits, so plain ids, PipeText and lists of
    // counted items can share this loop.
    void addColumn(const auto& table, auto column) {
        for (const auto& row : table) add(row.*column);
    }

    void addDropsOf(int monsterId) {
        const MonsterRow* monster = mTables.TB_monster.find(monsterId);
        if (monster == nullptr) return;
        for (const DropRow& drop : mTables.TB_drop) {
            // A monster may name several drop groups: with dropRefId 3 and 7, the rows of both
            // groups are added.
            if (std::ranges::count(monster->dropRefId, drop.dropRefId) > 0) add(drop.itemRefIds);
        }
    }

    void addDropsIn(int sceneId) {
        const auto* scene = mTables.ScenesGridAndDistributeData.find(sceneId);
        if (scene == nullptr) return;
        for (const auto& wave : scene->monsterDistribuiteData) {
            for (const auto& [cell, placed] : wave) addDropsOf(placed.id);
        }
    }

    template <class Level>
    void addLevel(const Level* level) {
        if (level == nullptr) return;
        add(level->first_through);
        add(level->first_reward);
        // Asked at compile time, so that a row type without a `dropitem` column can be passed to
        // addLevel too.
        if constexpr (requires { level->dropitem; }) add(level->dropitem);
        for (const int sceneId : level->levelID) addDropsIn(sceneId);
    }

    void addWorldEvents() {
        for (const WorldEventRow& event : mTables.TB_worldEvent) {
            addLevel(&event);
            add(event.giftId);
            // addLevel looks for `dropitem` in lower case, so this column has to be added here, as
            // do the gifts above.
            for (const int itemId : event.dropItem) add(itemId);
        }
    }

    void addLabyrinth() {
        for (const MazeRow& floor : mTables.TB_maze) {
            addLevel(&floor);
            add(floor.maze_reward.no_hurt);
            add(floor.maze_reward.day_first_through);
            add(floor.maze_reward.limit_time_through);
        }
        // These rewards hang on no single floor, so they are added once, after the floors.
        for (const MazeRewardRow& band : mTables.TB_maze_reward) add(band.reward.items);
    }

    void addDailyQuests() {
        using Day = DailyQuestRow;
        addColumn(mTables.TB_dailyQuest, &Day::gift_id);
        // The five pointers must have one type, or the list can't be deduced; a column of another
        // type needs its own addColumn call.
        for (const auto stars : {&Day::star1_items, &Day::star2_items, &Day::star3_items,
                                 &Day::star4_items, &Day::star5_items}) {
            addColumn(mTables.TB_dailyQuest, stars);
        }
    }

    /// The shops of people in town are not part of it.
    void addMall() {
        for (const ShopRow& goods : mTables.TB_shop) {
            // This rests on the order of the shop ids: a shop numbered below `gold` is left out.
            if (goods.shop_id >= ShopRow::Shop_idIs::gold) add(goods.goods_id);
        }
    }

    void addWorldBosses() {
        for (const WorldbossServerRow& boss : mTables.TB_worldbossServer) {
            for (const PipeText& item : boss.award) add(item);
            for (const int monsterId : boss.monster) addDropsOf(monsterId);
        }
    }

    // Held by reference, so a Yield must not outlive the tables it was made from.
    const Tables& mTables;
    std::set<int> mItems;
};

}  // namespace

void checkWays(Content& content) {
    const auto check = [&](const auto& table) {
        for (const auto& row : table) {
            for (const ItemSource& place : row.fubenIdAdd) {
                // A target of 0 is left out of the message: way 4 with target 0 reads "(4) is
                // none", way 1 with target 205 reads "(1, 205) is none".
                const std::string way = std::to_string(place.way) +
                                        (place.target ? ", " + std::to_string(place.target) : "");
                content.expect(Yield(content.tables, place).has(row.id), row, "fubenIdAdd",
                               "ways on which it is to be had", "(" + way + ") is none");
            }
        }
    };
    check(content.tables.TB_equipment);
    check(content.tables.TB_propsItem);
}

}  // namespace game

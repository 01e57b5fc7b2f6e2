/*
 * Works out which items a place, or the whole game, gives. The constructor takes one place, and
 * addEverything goes through all of them. addPlace picks the tables by the way; levels, scenes,
 * monsters and drop lists lead on to add, which collects the ids in mItems and opens gifts.
 * Nothing is taken out again, so calls add up and their order does not matter.
 */
#include "tools/check/Yield.h"

#include <algorithm>

namespace game {
namespace {

/// Whether heroes never outgrow it.
template <class Row>
bool isLasting(const Row& row) {
    // The highLevel of a default row is the bound: a row with a lower one ends at some level and
    // does not count.
    return row.highLevel >= Row().highLevel;
}

}  // namespace

Yield::Yield(const Tables& tables, const ItemSource& place) : mTables(tables) {
    addPlace(place);
}

void Yield::add(int itemId) {
    // Zero is no item. An id that is already in the set ends the call, which also stops the
    // recursion where gifts contain each other.
    if (itemId == 0 || !mItems.insert(itemId).second) return;
    for (const GiftRow& gift : mTables.TB_gift) {
        // Gifts are opened to any depth: if 10 holds 11 and 11 holds 12, adding 10 brings all
        // three.
        if (gift.gifts_id == itemId && isLasting(gift)) add(gift.item_id);
    }
}

void Yield::add(const PipeText& item) {
    // Only the first number is taken as the item id; a text without numbers adds nothing.
    if (!item.numbers.empty()) add(static_cast<int>(item.numbers.front()));
}

void Yield::addPlace(const ItemSource& place) {
    // Only ways that use addNamed look at the target, and a target without a row adds nothing. The
    // other ways take their whole tables.
    const auto addNamed = [&](const auto& table) {
        if (const auto* level = table.find(place.target)) addLevel(*level);
    };
    const auto addAll = [&](const auto& table) {
        for (const auto& level : table) addLevel(level);
    };
    using Way = ItemSource::WayIs;
    switch (place.way) {
        case Way::level: return addNamed(mTables.TB_gamelevel);
        case Way::eliteLevel: return addNamed(mTables.TB_creamlevel);
        case Way::worldEvents: return addAll(mTables.TB_worldEvent);
        case Way::synthesis: return addColumn(mTables.TB_hechengdaoju, &HechengdaojuRow::id);
        case Way::labyrinth: return addLabyrinth();
        case Way::dailyQuests: return addDailyQuests();
        case Way::lottery: return addColumn(mTables.TB_turn_card, &TurnCardRow::item_id);
        case Way::mall: return addMall();
        case Way::arena: return addColumn(mTables.TB_arena_shop, &ArenaShopRow::itemId);
        case Way::worldBosses: return addWorldBosses();
        case Way::signIn: return addColumn(mTables.TB_sign, &SignRow::sign_award);
        case Way::teamCopies: return addAll(mTables.TB_teamdata);
        case Way::dailyGoals: return addColumn(mTables.TB_todaytargetar, &TodaytargetarRow::reward);
    }
}

void Yield::addEverything() {
    // Target 0 is enough for ways that ignore it. Story and elite levels are found by their
    // target, so all of them are walked one by one below.
    for (int way = ItemSource::WayIs::worldEvents; way <= ItemSource::WayIs::dailyGoals; ++way)
        addPlace({.way = way, .target = 0});
    for (const GamelevelRow& level : mTables.TB_gamelevel) addLevel(level);
    for (const CreamlevelRow& level : mTables.TB_creamlevel) addLevel(level);
    for (const VIPRow& level : mTables.TB_VIP) {
        for (const auto& [itemId, _] : level.gift_bag) add(itemId);
    }
    for (const ActivityrewardRow& reward : mTables.TB_activityreward) {
        for (const auto& choice : reward.rewardItem) {
            for (const RewardEntry& part : choice) add(part.item);
        }
    }
    // Here the rows of TB_drop and TB_gift count whatever their highLevel is, unlike in add and
    // addDrops, which ask isLasting. An item that heroes outgrow is therefore had somewhere,
    // though its own place may not yield it.
    addColumn(mTables.TB_drop, &DropRow::itemRefIds);
    addColumn(mTables.TB_gift, &GiftRow::item_id);
    addColumn(mTables.TB_shop, &ShopRow::goods_id);
    addColumn(mTables.TB_guild_shop, &GuildShopRow::goods_id);
    addColumn(mTables.TB_plotQuest, &PlotQuestRow::itemReward);
    addColumn(mTables.TB_guildQuest, &GuildQuestRow::lastItemReward);
    addColumn(mTables.TB_monster, &MonsterRow::questDropItem);
    addColumn(mTables.TB_boneDrop, &BoneDropRow::boneItemID);
    addColumn(mTables.TB_advance, &AdvanceRow::advanced_id);
    addColumn(mTables.TB_equipment, &EquipmentRow::forge_goal_id);
    addColumn(mTables.TB_fireMon, &FireMonRow::formulaTarget);
    addColumn(mTables.TB_pharmaceutical, &PharmaceuticalRow::id);
    addColumn(mTables.TB_arenashop, &ArenashopRow::itemId);
    // A piece with materials to fuse can be made, so it counts as had.
    for (const EquipmentRow& piece : mTables.TB_equipment) {
        if (!piece.fuse_material.empty()) add(piece.id);
    }
    for (const ArenalevelRow& level : mTables.TB_arenalevel) addLevel(level);
    for (const WorldbosslevelRow& level : mTables.TB_worldbosslevel) addLevel(level);
    for (const GuildbloodRow& contest : mTables.TB_guildblood) {
        add(contest.tax_award);
        for (const GuildRound& round : contest.rounds) {
            for (const GuildReward& reward : round.win) add(reward.item);
            for (const GuildReward& reward : round.lose) add(reward.item);
        }
    }
}

/// What its monsters and things leave, those included that come with time.
void Yield::addScene(int sceneId) {
    // The two tables are asked separately: a scene may have a row in one and not in the other, and
    // one without either adds nothing.
    if (const auto* scene = mTables.ScenesGridAndDistributeData.find(sceneId)) {
        for (const auto& wave : scene->monsterDistribuiteData) {
            for (const auto& [cell, placed] : wave) addMonster(placed.id);
        }
        for (const auto& [cell, placed] : scene->barrierDistributeData) {
            const BarrierRow* barrier = mTables.TB_barrier.find(placed.id);
            if (barrier != nullptr) addDrops({barrier->dropRefId});
        }
    }
    if (const auto* later = mTables.TB_timing_monster.find(sceneId)) {
        addMonster(later->boss.id);
        for (const PlacedMonster& placed : later->monster) addMonster(placed.id);
    }
}

void Yield::addMonster(int monsterId) {
    if (const MonsterRow* monster = mTables.TB_monster.find(monsterId))
        addDrops(monster->dropRefId);
}

void Yield::addDrops(const std::vector<int>& lists) {
    // Several rows can share a dropRefId, so the whole table is walked: for the lists 3 and 8,
    // each lasting row of either adds its items.
    for (const DropRow& drop : mTables.TB_drop) {
        if (std::ranges::count(lists, drop.dropRefId) > 0 && isLasting(drop)) add(drop.itemRefIds);
    }
}

void Yield::addLabyrinth() {
    for (const MazeRow& floor : mTables.TB_maze) {
        addLevel(floor);
        add(floor.maze_reward.no_hurt);
        add(floor.maze_reward.day_first_through);
        add(floor.maze_reward.limit_time_through);
    }
    // The reward bands are not tied to a floor, so they are added once, after the floors.
    for (const MazeRewardRow& band : mTables.TB_maze_reward) add(band.reward.items);
}

void Yield::addDailyQuests() {
    using Day = DailyQuestRow;
    addColumn(mTables.TB_dailyQuest, &Day::gift_id);
    // The columns are pointers to members of one type, so a sixth list of stars would only need
    // its name here.
    for (const auto stars : {&Day::star1_items, &Day::star2_items, &Day::star3_items,
                             &Day::star4_items, &Day::star5_items}) {
        addColumn(mTables.TB_dailyQuest, stars);
    }
}

/// The shops of people in town are not part of it.
void Yield::addMall() {
    for (const ShopRow& goods : mTables.TB_shop) {
        // Relies on the order of the shop ids: those from gold upwards are the mall, and lower
        // ones are left out.
        if (goods.shop_id >= ShopRow::Shop_idIs::gold) add(goods.goods_id);
    }
}

void Yield::addWorldBosses() {
    for (const WorldbossServerRow& boss : mTables.TB_worldbossServer) {
        add(boss.award);
        // Besides the award itself, whatever the boss's monsters drop counts too.
        for (const int monsterId : boss.monster) addMonster(monsterId);
    }
}

}  // namespace game

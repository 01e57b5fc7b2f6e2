#pragma once

#include <set>
#include <vector>

#include "src/tables/Tables.h"

namespace game {

/// The things that can be had in some places, by what the tables drop, pay and sell there. Whoever
/// gets a gift box gets what may be in it. What only lower heroes are given does not count.
class Yield {
public:
    explicit Yield(const Tables& tables) : mTables(tables) {}
    /// Of one of an item's ways to obtain.
    Yield(const Tables& tables, const ItemSource& place);

    /// Whatever the tables give anybody anywhere, be it only once or only to lower heroes.
    void addEverything();

    bool has(int itemId) const { return mItems.contains(itemId); }

    /// What a victory in a dungeon or an event can bring each time.
    template <class Level>
    void addVictory(const Level& level) {
        if constexpr (requires { level.dropitem; }) add(level.dropitem);
        if constexpr (requires { level.giftId; }) add(level.giftId);
        for (const int sceneId : level.levelID) addScene(sceneId);
    }

private:
    void add(int itemId);
    void add(const PipeText& item);
    template <class Counted>
    void add(const std::vector<Counted>& items) {
        for (const Counted& item : items) add(item.id);
    }
    void add(const std::vector<int>& itemIds) {
        for (const int id : itemIds) add(id);
    }
    void add(const std::vector<PipeText>& items) {
        for (const PipeText& item : items) add(item);
    }
    void addColumn(const auto& table, auto column) {
        for (const auto& row : table) add(row.*column);
    }

    /// With what is paid only once.
    template <class Level>
    void addLevel(const Level& level) {
        addVictory(level);
        add(level.first_through);
        add(level.first_reward);
    }
    void addPlace(const ItemSource& place);
    void addScene(int sceneId);
    void addMonster(int monsterId);
    void addDrops(const std::vector<int>& lists);
    void addLabyrinth();
    void addDailyQuests();
    void addMall();
    void addWorldBosses();

    const Tables& mTables;
    std::set<int> mItems;
};

}  // namespace game

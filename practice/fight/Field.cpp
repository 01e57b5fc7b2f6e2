/*
 * Keeps the list of monsters and breakable barriers on one map and answers who is alive, who is a
 * foe and whether the scene's goal is met. The constructor puts down the barriers, and `add` puts
 * down each wave when the fight sends it. The static methods only read the layout from the tables
 * and leave the sending to the caller. Hit points are changed from outside through the pointers
 * given out here.
 */
#include "practice/fight/Field.h"

#include <algorithm>

#include "practice/role/Sheets.h"
#include "practice/server/Server.h"

namespace practice {

bool Target::isFoe() const {
    return monster != nullptr && monster->camp == game::MonsterRow::CampIs::enemy;
}

bool Target::isBoss() const {
    return monster != nullptr && monster->mosterType == game::MonsterRow::MosterTypeIs::boss;
}

Value Target::record() const {
    const int row = monster != nullptr ? monster->mosterId : barrier->id;
    return Value::list({id, row, hp, tile.column, tile.row, direction});
}

Field::Field(Server& server, int map, std::int64_t lastId)
    : mServer(&server), mMap(map), mLastId(lastId) {
    const auto* ground = server.tables().ScenesGridAndDistributeData.find(map);
    if (ground == nullptr) return;
    for (const auto& [tile, place] : ground->barrierDistributeData) {
        const game::BarrierRow* row = server.tables().TB_barrier.find(place.id);
        // The client puts up the others by itself.
        if (row == nullptr || !row->isCanBeDestroy) continue;
        const double hp = server.shared<Sheets>().maxHpOf(*row);
        mTargets.push_back({nextId(), nullptr, row, tile, place.direc, hp, hp});
    }
}

std::vector<Field::Wave> Field::wavesOf(const game::Tables& tables, int map) {
    std::vector<Wave> waves;
    const auto* ground = tables.ScenesGridAndDistributeData.find(map);
    if (ground == nullptr) return waves;
    for (const auto& places : ground->monsterDistribuiteData) {
        Wave& wave = waves.emplace_back();
        for (const auto& [tile, place] : places) {
            wave.push_back({.id = place.id, .direc = place.direc, .grid = tile});
        }
    }
    return waves;
}

std::vector<Field::Wave> Field::timedWavesOf(const game::Tables& tables, int map) {
    const game::TimingMonsterRow* row = tables.TB_timing_monster.find(map);
    if (row == nullptr) return {};
    // A negative count becomes 0, as it would otherwise turn into a huge size. A count of 3 gives
    // the same wave three times, and a boss, if the row has one, makes a fourth.
    std::vector<Wave> waves(std::max(row->timing_monster_count, 0), row->monster);
    if (row->boss.id != 0) waves.push_back({row->boss});
    return waves;
}

Value Field::add(const Wave& wave) {
    Value records = Value::list({});
    for (const game::PlacedMonster& place : wave) {
        const game::MonsterRow* row = mServer->tables().TB_monster.find(place.id);
        // A monster without a row is skipped and uses up no id, so the result can be an empty
        // list.
        if (row == nullptr) continue;
        const double hp = mServer->shared<Sheets>().maxHpOf(*row);
        mTargets.push_back({nextId(), row, nullptr, place.grid, place.direc, hp, hp});
        records.append(mTargets.back().record());
    }
    return records;
}

std::int64_t Field::nextId() {
    if (!mServer->settings().manner.numbersAnew) return ++mLastId;
    // Takes the lowest id that nobody alive bears: with 1 and 3 alive and 2 dead, it gives 2.
    // `mLastId` stays as it is.
    std::int64_t id = 1;
    while (findAlive(id) != nullptr) ++id;
    return id;
}

Target* Field::findAlive(std::int64_t id) {
    // A dead target may share its id with a living one where ids are given anew, so the id alone
    // is not enough.
    const auto found = std::ranges::find_if(
        mTargets, [id](const Target& one) { return one.id == id && one.isAlive(); });
    return found != mTargets.end() ? &*found : nullptr;
}

// The pointers stay good when further waves are added, since a deque does not move its elements
// when it grows at the end. They do not outlive the replacement of the whole field.
std::vector<Target*> Field::alive() {
    std::vector<Target*> found;
    for (Target& target : mTargets) {
        if (target.isAlive()) found.push_back(&target);
    }
    return found;
}

bool Field::hasFoes() const {
    return std::ranges::any_of(
        mTargets, [](const Target& target) { return target.isFoe() && target.isAlive(); });
}

bool Field::isGoalMet() const {
    const game::SceneRow* scene = mServer->tables().TB_scene.find(mMap);
    if (scene == nullptr) return false;
    // A copy, from which each kill strikes out one entry. A monster named twice has to fall twice:
    // {5, 5} is {5} after the first.
    std::vector<int> wanted = scene->ectype_over.destroy_id;
    int kills = 0;
    for (const Target& target : mTargets) {
        if (!target.isFoe() || target.isAlive()) continue;
        ++kills;
        const auto named = std::ranges::find(wanted, target.monster->mosterId);
        if (named != wanted.end()) wanted.erase(named);
    }
    if (!scene->ectype_over.destroy_id.empty()) return wanted.empty();
    // Reached only if the row names no monsters, so named kills go before a mere count. A count of
    // 0 is no goal, and the map then ends when its foes and waves run out.
    return scene->ectype_over.kill_count > 0 && kills >= scene->ectype_over.kill_count;
}

}  // namespace practice

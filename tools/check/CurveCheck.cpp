#include <algorithm>
#include <cmath>
#include <map>

#include "tools/check/Subjects.h"

namespace game {
namespace {

// Wide enough for every fight that is meant, and too narrow for a row that has kept the numbers of
// one far below it.

/// Of the life that a hero of the monster's level has before his equipment.
constexpr double LeastBlow = 0.01;
constexpr double MostBlow = 1;
/// How many of them make a level.
constexpr int MostKills = 2000;
/// How many levels older than himself the newest piece may be that a monster leaves.
constexpr int LevelsOfGear = 30;

struct Level {
    double life = 0;
    std::int64_t end = 0;
};

void expectBetween(Content& content, const MonsterRow& monster, const char* field, double own,
                   double least, double most) {
    content.expect(own == 0 || (least <= own && own <= most), monster, field,
                   "a number from " + engine::numberText(std::ceil(least)) + " to " +
                       engine::numberText(std::floor(most)) + " for level " +
                       std::to_string(monster.mosterLevel),
                   "it is " + engine::numberText(own));
}

/// The level of the newest piece in each list of drops that has any.
std::map<int, int> newestDrops(const Tables& tables) {
    std::map<int, int> newest;
    for (const DropRow& drop : tables.TB_drop) {
        if (drop.itemRefIds.numbers.empty()) continue;
        const EquipmentRow* piece = tables.TB_equipment.find(drop.itemRefIds.numbers[0]);
        if (piece == nullptr) continue;
        newest[drop.dropRefId] = std::max(newest[drop.dropRefId], piece->lv);
    }
    return newest;
}

}  // namespace

void checkCurve(Content& content) {
    std::map<int, Level> levels;
    for (const PlayerLevRow& row : content.tables.TB_player_lev)
        levels[row.lv] = {row.attributes["maxHp"], row.up_exp};
    const std::map<int, int> newest = newestDrops(content.tables);
    for (const MonsterRow& monster : content.tables.TB_monster) {
        const auto level = levels.find(monster.mosterLevel);
        if (level == levels.end() || monster.camp == MonsterRow::CampIs::friend_) continue;
        const auto [life, end] = level->second;
        for (const char* key : {"physicalAttack", "magicAttack"}) {
            expectBetween(content, monster, key, monster.attributes[key], life * LeastBlow,
                          life * MostBlow);
        }
        const std::int64_t begin = level == levels.begin() ? 0 : std::prev(level)->second.end;
        const auto wholeLevel = static_cast<double>(end - begin);
        expectBetween(content, monster, "dropExp", monster.dropExp, wholeLevel / MostKills,
                      wholeLevel);
        for (const int list : monster.dropRefId) {
            const auto found = newest.find(list);
            if (found == newest.end()) continue;
            content.expect(found->second >= monster.mosterLevel - LevelsOfGear, monster,
                           "dropRefId", "gear that heroes of its level still wear",
                           "the newest is for level " + std::to_string(found->second));
        }
    }
}

}  // namespace game

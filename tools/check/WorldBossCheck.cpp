/*
 * Holds the rows of TB_worldboss against TB_worldbosslevel and TB_worldbossServer, which repeat
 * some of their values. The bosses are checked by themselves first; then each server row is
 * compared with the boss that its wid names, and its awards are checked for gaps.
 */
#include <algorithm>
#include <map>

#include "tools/check/Subjects.h"

namespace game {
namespace {

// Gives the form that start_time and end_time are compared with as text: 9:05 becomes "9,05", with
// a zero before the minute but not before the hour.
std::string written(const ClockTime& time) {
    const std::string minute = std::to_string(time.minute);
    return std::to_string(time.hour) + "," + (minute.size() < 2 ? "0" : "") + minute;
}

// Both times count from the same midnight: 23:30 to 0:30 gives 1410 and 30, which does not last.
bool lastsAWhile(const WorldbossRow& boss) {
    const auto minuteOf = [](const ClockTime& time) { return time.hour * 60 + time.minute; };
    return minuteOf(boss.edtime) > minuteOf(boss.optime);
}

/// Places that are paid the same thing follow each other from the first on.
void checkAwards(Content& content, const WorldbossServerRow& boss) {
    std::map<std::string, int> ends;
    for (const BossAward& award : boss.boss_awards) {
        // A new kind starts at 0, so its first award must begin with place 1. After 1 to 1 and 2
        // to 3, one from 5 to 10 is reported, since 4 was due.
        int& end = ends[award.kind];
        content.expect(award.first == end + 1 && award.second >= award.first, boss, "boss_awards",
                       award.kind + " for places from " + std::to_string(end + 1) + " on",
                       "it begins with " + std::to_string(award.first) + " and ends with " +
                           std::to_string(award.second));
        // Goes on from the award as written, so one gap is not reported again at the next award.
        end = award.second;
    }
}

}  // namespace

void checkWorldBosses(Content& content) {
    const Tables& tables = content.tables;
    for (const WorldbossRow& boss : tables.TB_worldboss) {
        content.expect(lastsAWhile(boss), boss, "edtime", "a time after optime",
                       "it is " + written(boss.edtime));
        const WorldbosslevelRow* level = tables.TB_worldbosslevel.find(boss.mapID);
        content.expect(level != nullptr, boss, "mapID", "a row of TB_worldbosslevel",
                       "there is no " + std::to_string(boss.mapID));
        if (level != nullptr)
            content.expect(level->worldBossName == boss.bossName, *level, "worldBossName",
                           boss.bossName + ", as in TB_worldboss", "it is " + level->worldBossName);
    }
    for (const WorldbossServerRow& row : tables.TB_worldbossServer) {
        checkAwards(content, row);
        const WorldbossRow* boss = tables.TB_worldboss.find(row.wid);
        // Times that do not fit were reported in the first loop, and the server row is not
        // measured against them.
        if (boss == nullptr || !lastsAWhile(*boss)) continue;
        const auto agree = [&](const char* field, const std::string& here,
                               const std::string& there) {
            content.expect(here == there, row, field,
                           there + ", as row " + std::to_string(row.wid) + " of TB_worldboss has",
                           "it is " + here);
        };
        agree("id", std::to_string(row.id), std::to_string(boss->mapID));
        agree("lv", std::to_string(row.lv), std::to_string(boss->lv));
        agree("start_time", row.start_time, written(boss->optime));
        agree("end_time", row.end_time, written(boss->edtime));
        // A bossID of 0 names no monster to look for.
        content.expect(boss->bossID == 0 || std::ranges::count(row.monster, boss->bossID) > 0, row,
                       "monster", std::to_string(boss->bossID) + ", whom TB_worldboss shows",
                       "it does not come");
    }
}

}  // namespace game

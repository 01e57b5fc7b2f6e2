/*
 * Turns a table row's written spans into the eight moments at which the contest's statuses begin,
 * and finds the status for a time.
 */
#include "src/tables/ContestTimes.h"

#include <algorithm>
#include <cstdio>

#include "src/tables/Tables.h"

namespace game {

std::optional<ContestTimes> ContestTimes::of(const GuildbloodRow& row) {
    if (row.rounds.size() != ContestStages) return std::nullopt;
    // One span for signing up and two for each of three rounds make seven, in the order of
    // statuses 1 to 7.
    std::vector<std::string> spans = {row.in_time};
    for (const GuildRound& round : row.rounds) {
        spans.insert(spans.end(), {round.ready_time, round.battle_time});
    }
    ContestTimes times;
    for (std::size_t i = 0; i < spans.size(); ++i) {
        int hour = 0, minute = 0, endHour = 0, endMinute = 0;
        if (std::sscanf(spans[i].c_str(), "%2d:%2d-%2d:%2d", &hour, &minute, &endHour,
                        &endMinute) != 4) {
            return std::nullopt;
        }
        times.begins[i] = 60 * (60 * hour + minute);
        // The next span's start overwrites this; only the last end remains, as the begin of status
        // 8.
        times.begins[i + 1] = 60 * (60 * endHour + endMinute);
    }
    if (!std::ranges::is_sorted(times.begins)) return std::nullopt;
    return times;
}

int ContestTimes::statusAt(Time time) const {
    // Counts the begins up to and including `time`, so a status holds from its very first second.
    const auto begun = std::ranges::upper_bound(begins, time) - begins.begin();
    return begun == 0 ? SOCIATY_IN_TIME_START : static_cast<int>(begun);
}

ContestTimes ContestTimes::later(Time seconds) const {
    ContestTimes moved = *this;
    for (Time& begin : moved.begins) begin += seconds;
    return moved;
}

}  // namespace game

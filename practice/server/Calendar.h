#pragma once

#include <chrono>
#include <cstdint>

#include "src/base/TimeHelpers.h"

namespace practice {

/// The server's one clock. Its steps move it, so a test that steps by hand decides what time it is;
/// no feature asks the machine. Days turn at midnight UTC+8, where the client turns them.
class Calendar {
public:
    explicit Calendar(game::Time start) : mStart(start) {}

    /// When it was last set.
    game::Time start() const { return mStart; }
    game::Time now() const { return mStart + static_cast<game::Time>(mSeconds); }
    /// The number of the day, as `game::GetRelaDayNo` counts.
    std::int64_t today() const { return game::GetRelaDayNo(now()); }
    game::Time secondsLeftToday() const { return game::RelayDayNo2Sec(today()) - now(); }
    game::Time secondOfDay() const { return game::SecondsOfDay - secondsLeftToday(); }
    /// What a calendar and a clock at UTC+8 show.
    game::DateTime date() const {
        using namespace std::chrono;
        const year_month_day day{sys_days{2004y / January / 1} + days{today() - 1}};
        const hh_mm_ss clock{seconds{secondOfDay()}};
        return {static_cast<int>(day.year()),
                static_cast<int>(unsigned{day.month()}),
                static_cast<int>(unsigned{day.day()}),
                static_cast<int>(clock.hours().count()),
                static_cast<int>(clock.minutes().count()),
                static_cast<int>(clock.seconds().count())};
    }

    void advance(double seconds) { mSeconds += seconds; }
    void set(game::Time time) { *this = Calendar(time); }

    /// The instant that the server calls "2024-05-01 23:59:50"; none for any other layout.
    static std::optional<game::Time> timeOf(std::string_view text) {
        const auto date = game::sDate2Table(text);
        if (!date || !game::ValidDate(date->year, date->month, date->day)) return std::nullopt;
        return game::MkTime(date->year, date->month, date->day, date->hour, date->min, date->sec);
    }

private:
    game::Time mStart;
    double mSeconds = 0;
};

}  // namespace practice

#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace game {

/// Times are seconds since 1970 UTC. Day, week and month numbers are the server's: they are counted
/// from 2004-01-01 at UTC+8, whatever the device's zone. Everything called local uses that zone.
using Time = std::int64_t;

constexpr Time SecondsOfDay = 86400;

/// A local date. Weekdays run from 1, Sunday, to 7.
struct DateTime {
    int year = 0;
    int month = 0;
    int day = 0;
    int hour = 12;
    int min = 0;
    int sec = 0;
    int wday = 0;

    bool operator==(const DateTime&) const = default;
};

/// The device's clock.
Time getSystemTime();
DateTime localDate(Time time = getSystemTime());
/// Fields beyond their range carry over: the 32nd is the 1st of the next month.
Time localTime(const DateTime& date);

/// 1 for the first day. Times before it count as far as those behind it.
std::int64_t GetRelaDayNo(Time time = getSystemTime());
/// 1 for the week that began on Monday 2004-01-05.
std::int64_t GetRelaWeekNo(Time time = getSystemTime());
/// 1 for January 2004, by the local calendar.
int GetRelaMonthNo(Time time = getSystemTime());
std::int64_t YDayDiff(Time a, Time b);
/// Between day numbers and the date values of spreadsheets.
std::int64_t ExcelDateValue2RelayDayNo(std::int64_t value);
std::int64_t RelayDayNo2ExcelDateValue(std::int64_t day);
/// The instant at which that day ends.
Time RelayDayNo2Sec(std::int64_t day);
/// What a clock at UTC+8 calls by these numbers.
Time MkTime(int year, int month, int day, int hour, int minute, int second);

int GetDayNumOfMonth(int year, int month);
int GetDayNumOfMonth();
/// How many days the local month of that time has.
int GetDayNumOfMonthBySec(Time time);
/// Local midnight before that time.
Time GetDayBeginTime(Time time = getSystemTime());

struct WeekTime {
    int wday;
    int minutes;
    int seconds;
};
/// Weekday, and minutes and seconds since local midnight.
WeekTime GetWDayRelaMin();
/// From 1 = Sunday ... 7 = Saturday to 1 = Monday ... 7 = Sunday.
int AdjustWDay(int wday);
/// That weekday (1 = Monday) and clock time in the week of `date`.
Time GetTimeSecsByWeek(const DateTime& date, int weekday, int hour, int minute, int second);

/// Whether the calendar has this date.
bool ValidDate(int year, int month, int day);
/// Whether the local clock ever shows this.
bool ValidDateTime(const DateTime& date);
/// Whether both spans share an instant, their ends included.
bool IsTimeOverlap(Time startA, Time endA, Time startB, Time endB);

/// Reads "2020-1-1 0:0:0"; nothing for any other layout.
std::optional<DateTime> sDate2Table(std::string_view text);
/// The local time of such a text; 0 for any other.
Time sDate2Sec(std::string_view text);
/// "07", as clocks and dates write it; "125" stays as it is.
std::string twoDigits(std::int64_t number);
/// "2016-03-05 09:07:03"
std::string sSec2DateTime(Time time);
std::string GetuNow();
/// "2016/3/5"
std::string slashedDate(const DateTime& date);
/// "2016-03-05"
std::string GetuDate();
/// "2016年03月05日 09时07分03秒", or the date alone.
std::string sSec2DateTimeCn(Time time, bool dateOnly = false);
std::string GetTimePointDesc(Time time);
/// "日" for 1 to "六" for 7; empty for others.
std::string Wday2CnDesc(int wday);

struct Duration {
    std::int64_t days;
    int hours;
    int minutes;
    int seconds;
};
Duration formatTime(std::int64_t seconds);
/// "1天1小时", without what is 0.
std::string SecToDes(std::int64_t seconds);
/// The same without the seconds.
std::string SecToDesMin(std::int64_t seconds);
std::string TimeDiffDes(Time a, Time b);

/// Calls `callback` once, `delay` seconds from now. Wrap it in `whileAlive` when it belongs to
/// somebody: it cannot be taken back.
void setTimeout(std::function<void()> callback, double delay);

}  // namespace game

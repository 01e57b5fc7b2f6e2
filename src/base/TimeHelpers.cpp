/*
 * Turns seconds since 1970 into calendar dates, texts and running numbers, and back. What goes
 * through brokenDown and localTime follows the time zone of the device; MkTime and the day and
 * week numbers rest on fixed offsets and come out the same everywhere. A wday runs from 1 for
 * Sunday to 7 for Saturday, and AdjustWDay turns it into a count from Monday.
 */
#include "src/base/TimeHelpers.h"

#include <array>
#include <charconv>
#include <cstdlib>
#include <ctime>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "engine/scene/Scheduler.h"
#include "src/base/StringHelpers.h"

namespace game {

namespace {

constexpr Time FirstDay = 1072886400;
// FirstDay is the start of 1 January 2004 in Beijing time, a Thursday; four days on is a Monday.
constexpr Time FirstMonday = FirstDay + 4 * SecondsOfDay;
constexpr Time BeijingOffset = 28800;
constexpr std::int64_t SpreadsheetOffset = 37986;

std::tm brokenDown(Time time) {
    const std::time_t seconds = time;
    std::tm parts{};
    localtime_r(&seconds, &parts);
    return parts;
}

std::string formatted(Time time, const char* layout) {
    const std::tm parts = brokenDown(time);
    // The longest layout here fills 33 bytes; a longer one must still fit with its final zero.
    std::array<char, 64> text{};
    std::strftime(text.data(), text.size(), layout, &parts);
    return text.data();
}

std::string counted(std::int64_t number, const char* unit) {
    return number > 0 ? std::to_string(number) + unit : "";
}

}  // namespace

Time getSystemTime() {
    return engine::the<engine::Clock>().wallClock();
}

DateTime localDate(Time time) {
    const std::tm parts = brokenDown(time);
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday,    parts.tm_hour,
            parts.tm_min,         parts.tm_sec,     parts.tm_wday + 1};
}

Time localTime(const DateTime& date) {
    std::tm parts{};
    parts.tm_year = date.year - 1900;
    parts.tm_mon = date.month - 1;
    parts.tm_mday = date.day;
    parts.tm_hour = date.hour;
    parts.tm_min = date.min;
    parts.tm_sec = date.sec;
    // Lets the library find out whether summer time applies; 0 would shift summer dates by an hour
    // where it is kept.
    parts.tm_isdst = -1;
    // mktime also folds fields out of range into a proper date, which GetDayNumOfMonth and
    // ValidDateTime depend on; date.wday plays no part.
    return std::mktime(&parts);
}

std::int64_t GetRelaDayNo(Time time) {
    return std::abs(time - FirstDay) / SecondsOfDay + 1;
}

std::int64_t GetRelaWeekNo(Time time) {
    return std::abs(time - FirstMonday) / (7 * SecondsOfDay) + 1;
}

int GetRelaMonthNo(Time time) {
    const DateTime date = localDate(time);
    // Months are counted on from the year of FirstDay: with the device on Beijing time, February
    // 2005 gives 1 * 12 + 2 = 14.
    return (date.year - localDate(FirstDay).year) * 12 + date.month;
}

std::int64_t YDayDiff(Time a, Time b) {
    return GetRelaDayNo(a) - GetRelaDayNo(b);
}

std::int64_t ExcelDateValue2RelayDayNo(std::int64_t value) {
    return std::max<std::int64_t>(value - SpreadsheetOffset, 0);
}

std::int64_t RelayDayNo2ExcelDateValue(std::int64_t day) {
    return day + SpreadsheetOffset;
}

Time RelayDayNo2Sec(std::int64_t day) {
    return FirstDay + day * SecondsOfDay;
}

Time MkTime(int year, int month, int day, int hour, int minute, int second) {
    // March comes first, so that the leap day ends the year.
    month -= 2;
    if (month <= 0) {
        month += 12;
        --year;
    }
    // Whole days since 1970, with divisions that drop the fraction. For 1 January 2004, month is
    // 11 and year 2003 by now: 500 - 20 + 5 + 336 + 1 + 731095 - 719499 = 12418, which at midnight
    // gives FirstDay.
    const Time days =
        year / 4 - year / 100 + year / 400 + 367 * month / 12 + day + 365 * year - 719499;
    return ((days * 24 + hour) * 60 + minute) * 60 + second - BeijingOffset;
}

// Day 0 of the next month is the last day of this one: 0 March 2024 becomes 29 February. For
// December, month 13 folds into January.
int GetDayNumOfMonth(int year, int month) {
    // By day numbers, not by seconds: a month with a change of the clock is a few hours off.
    const DateTime last = localDate(localTime({.year = year, .month = month + 1, .day = 0}));
    return last.day;
}

int GetDayNumOfMonth() {
    return GetDayNumOfMonthBySec(getSystemTime());
}

int GetDayNumOfMonthBySec(Time time) {
    const DateTime date = localDate(time);
    return GetDayNumOfMonth(date.year, date.month);
}

Time GetDayBeginTime(Time time) {
    const DateTime date = localDate(time);
    // Built from the calendar, as cutting time down to a multiple of SecondsOfDay would give
    // midnight of UTC.
    return localTime({.year = date.year, .month = date.month, .day = date.day, .hour = 0});
}

WeekTime GetWDayRelaMin() {
    const DateTime now = localDate();
    const int minutes = now.hour * 60 + now.min;
    return {now.wday, minutes, minutes * 60 + now.sec};
}

int AdjustWDay(int wday) {
    return wday == 1 ? 7 : wday - 1;
}

// Moves within the week from Monday to Sunday that holds date: for a Wednesday, wday 4 becomes 3,
// so weekday 1 lies two days back. date.wday must be right, since it is taken as given.
Time GetTimeSecsByWeek(const DateTime& date, int weekday, int hour, int minute, int second) {
    return localTime(date) + (weekday - AdjustWDay(date.wday)) * SecondsOfDay +
           (hour * 3600 + minute * 60 + second) - (date.hour * 3600 + date.min * 60 + date.sec);
}

bool ValidDate(int year, int month, int day) {
    constexpr std::array days = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    if (month < 1 || month > 12 || day < 1) return false;
    const bool isLeap = (year % 4 == 0 && year % 100 != 0) || year % 400 == 0;
    return day <= days[month - 1] + (month == 2 && isLeap ? 1 : 0);
}

bool ValidDateTime(const DateTime& date) {
    if (date.year == 0 || date.month == 0 || date.day == 0) return false;
    DateTime back = localDate(localTime(date));
    // An impossible date comes back changed: 30 February returns as 1 or 2 March. The weekday is
    // taken over, so a wrong or unset one does not count.
    back.wday = date.wday;
    return back == date;
}

// Both ends belong to a span: 1 to 5 and 5 to 9 overlap.
bool IsTimeOverlap(Time startA, Time endA, Time startB, Time endB) {
    return !(endB < startA || endA < startB);
}

std::optional<DateTime> sDate2Table(std::string_view text) {
    DateTime date;
    const std::array<std::pair<int*, char>, 6> fields = {{{&date.year, '-'},
                                                          {&date.month, '-'},
                                                          {&date.day, ' '},
                                                          {&date.hour, ':'},
                                                          {&date.min, ':'},
                                                          {&date.sec, '\0'}}};
    const char* at = text.data();
    const char* const end = at + text.size();
    for (const auto& [field, separator] : fields) {
        // from_chars would read a minus as part of the number, so "2024--1-05" is stopped here.
        if (at == end || *at == '-') return {};
        const auto read = std::from_chars(at, end, *field);
        if (read.ec != std::errc()) return {};
        at = read.ptr;
        if (separator == '\0') break;
        if (at == end || *at++ != separator) return {};
    }
    // Text behind the seconds is refused, but ranges are not tested: month 13 passes, and
    // ValidDateTime can tell.
    return at == end ? std::optional(date) : std::nullopt;
}

Time sDate2Sec(std::string_view text) {
    const auto date = sDate2Table(text);
    // 0 stands for an unreadable text, and equally for the first second of 1970.
    return date ? localTime(*date) : 0;
}

std::string twoDigits(std::int64_t number) {
    return (number < 10 ? "0" : "") + std::to_string(number);
}

std::string sSec2DateTime(Time time) {
    return formatted(time, "%Y-%m-%d %H:%M:%S");
}

std::string GetuNow() {
    return sSec2DateTime(getSystemTime());
}

std::string slashedDate(const DateTime& date) {
    return std::to_string(date.year) + "/" + std::to_string(date.month) + "/" +
           std::to_string(date.day);
}

std::string GetuDate() {
    return formatted(getSystemTime(), "%Y-%m-%d");
}

std::string sSec2DateTimeCn(Time time, bool dateOnly) {
    return formatted(time, dateOnly ? "%Y年%m月%d日" : "%Y年%m月%d日 %H时%M分%S秒");
}

std::string GetTimePointDesc(Time time) {
    return sSec2DateTimeCn(time);
}

std::string Wday2CnDesc(int wday) {
    constexpr std::array names = {"日", "一", "二", "三", "四", "五", "六"};
    return wday >= 1 && wday <= 7 ? names[wday - 1] : "";
}

Duration formatTime(std::int64_t seconds) {
    // 93784 seconds give 1 day, 2 hours, 3 minutes and 4 seconds: 7384 are left after the day and
    // 184 after the hours.
    return {seconds / SecondsOfDay, static_cast<int>(seconds % SecondsOfDay / 3600),
            static_cast<int>(seconds % 3600 / 60), static_cast<int>(seconds % 60)};
}

std::string SecToDes(std::int64_t seconds) {
    // Parts of zero drop out: 3605 gives "1小时5秒", and 0 an empty text.
    return SecToDesMin(seconds) + counted(seconds % 60, "秒");
}

std::string SecToDesMin(std::int64_t seconds) {
    const Duration left = formatTime(seconds);
    return counted(left.days, "天") + counted(left.hours, "小时") + counted(left.minutes, "分");
}

std::string TimeDiffDes(Time a, Time b) {
    return SecToDes(std::abs(a - b));
}

void setTimeout(std::function<void()> callback, double delay) {
    engine::the<engine::Scheduler>().once(std::move(callback), delay);
}

}  // namespace game

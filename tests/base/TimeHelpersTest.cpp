/*
 * Checks calendar arithmetic, date texts, durations and timeouts against a fixed time zone and a
 * clock standing at 5 March 2016, 09:07:03. Both are set up before a test body runs, so results
 * that depend on the present moment can be compared with constants. The services are cleared
 * afterwards.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "engine/scene/Scheduler.h"
#include "src/base/TimeHelpers.h"

namespace game {

namespace {

// Midnight of 1 January 2004, eight hours ahead of UTC.
constexpr Time FirstDay = 1072886400;

class TimeHelpersTest : public testing::Test {
protected:
    TimeHelpersTest() {
        // The sign in TZ is reversed: CST-8 means UTC+8. The zone has to be set before MkTime
        // computes the clock's start below.
        setenv("TZ", "CST-8", 1);
        tzset();
        engine::Services::provide<engine::Clock>(
            std::make_unique<engine::ManualClock>(MkTime(2016, 3, 5, 9, 7, 3)));
    }
    ~TimeHelpersTest() override { engine::Services::clear(); }
};

}  // namespace

TEST_F(TimeHelpersTest, CountsDaysWeeksAndMonthsFromTheServersFirstDay) {
    EXPECT_EQ(MkTime(2004, 1, 1, 0, 0, 0), FirstDay);
    EXPECT_EQ(MkTime(1970, 1, 1, 8, 0, 0), 0);
    // Days count from 1, and the last second of the first day still belongs to it.
    EXPECT_EQ(GetRelaDayNo(FirstDay + SecondsOfDay - 1), 1);
    EXPECT_EQ(GetRelaDayNo(FirstDay + SecondsOfDay), 2);
    // 1 January 2004 was a Thursday. Week 1 takes in those first days and the full week after
    // them, so week 2 begins on Monday the 12th.
    EXPECT_EQ(GetRelaWeekNo(MkTime(2004, 1, 11, 23, 59, 59)), 1);
    EXPECT_EQ(GetRelaWeekNo(MkTime(2004, 1, 12, 0, 0, 0)), 2);
    EXPECT_EQ(GetRelaMonthNo(), 12 * 12 + 3);
    // Gives the end of day 1, which is the start of day 2.
    EXPECT_EQ(RelayDayNo2Sec(1), FirstDay + SecondsOfDay);
    EXPECT_EQ(ExcelDateValue2RelayDayNo(37987), 1);
    EXPECT_EQ(ExcelDateValue2RelayDayNo(5), 0);
}

TEST_F(TimeHelpersTest, KnowsTheCalendar) {
    EXPECT_EQ(GetDayNumOfMonth(2016, 2), 29);
    EXPECT_EQ(GetDayNumOfMonth(2015, 2), 28);
    EXPECT_EQ(GetDayNumOfMonth(2015, 12), 31);
    EXPECT_EQ(GetDayNumOfMonthBySec(MkTime(2016, 2, 29, 23, 59, 59)), 29);
    EXPECT_EQ(GetDayBeginTime(), MkTime(2016, 3, 5, 0, 0, 0));

    EXPECT_TRUE(ValidDate(2000, 2, 29));
    EXPECT_FALSE(ValidDate(1900, 2, 29));
    EXPECT_FALSE(ValidDate(2015, 4, 31));
    EXPECT_FALSE(ValidDate(2015, 13, 1));
    EXPECT_TRUE(ValidDateTime({2016, 2, 29}));
    EXPECT_FALSE(ValidDateTime({2015, 2, 30}));

    // Only a day and a second lie between the two, but calendar days are counted: the 28th, the
    // 29th, then the 1st.
    EXPECT_EQ(YDayDiff(MkTime(2016, 3, 1, 0, 0, 0), MkTime(2016, 2, 28, 23, 59, 59)), 2);
    // A shared end point is enough for an overlap.
    EXPECT_TRUE(IsTimeOverlap(1, 5, 5, 9));
    EXPECT_FALSE(IsTimeOverlap(1, 5, 6, 9));

    // 5 March 2016 was a Saturday.
    EXPECT_EQ(GetWDayRelaMin().wday, 7);
    EXPECT_EQ(Wday2CnDesc(7), "六");
    EXPECT_EQ(Wday2CnDesc(8), "");
    // Here the week starts on Monday: day 1 is 29 February and day 7 is Sunday, 6 March.
    EXPECT_EQ(GetTimeSecsByWeek(localDate(), 1, 8, 0, 0), MkTime(2016, 2, 29, 8, 0, 0));
    EXPECT_EQ(GetTimeSecsByWeek(localDate(), 7, 0, 0, 1), MkTime(2016, 3, 6, 0, 0, 1));
}

TEST_F(TimeHelpersTest, WritesAndReadsDates) {
    EXPECT_EQ(GetuNow(), "2016-03-05 09:07:03");
    EXPECT_EQ(sSec2DateTimeCn(getSystemTime()), "2016年03月05日 09时07分03秒");
    EXPECT_EQ(sDate2Sec(GetuNow()), getSystemTime());
    EXPECT_EQ(sDate2Table("2020-1-1 0:0:0"), (DateTime{2020, 1, 1, 0, 0, 0}));
    // The pattern must fit the whole text, so a missing time or even a trailing space is refused.
    for (const char* other :
         {"", "2020-1-1", "2020-1-1T0:0:0", "2020-1-1 0:0:0 ", "2020--1-1 0:0:0"}) {
        EXPECT_FALSE(sDate2Table(other)) << other;
    }
}

TEST_F(TimeHelpersTest, DescribesDurations) {
    // 3661 is 3600 + 60 + 1. Parts that are zero are left out, so zero seconds give an empty text.
    EXPECT_EQ(SecToDes(3661), "1小时1分1秒");
    EXPECT_EQ(SecToDes(SecondsOfDay), "1天");
    EXPECT_EQ(SecToDes(0), "");
    EXPECT_EQ(SecToDesMin(59), "");
    EXPECT_EQ(TimeDiffDes(10, 71), "1分1秒");
}

TEST_F(TimeHelpersTest, ATimeoutComesOnce) {
    int calls = 0;
    setTimeout([&] { ++calls; }, 0.5);
    auto& scheduler = engine::the<engine::Scheduler>();
    scheduler.step(0.4);
    EXPECT_EQ(calls, 0);
    // The first of these steps reaches 0.8 seconds and fires the timeout; the other four must not
    // fire it again.
    for (int i = 0; i < 5; ++i) scheduler.step(0.4);
    EXPECT_EQ(calls, 1);
}

}  // namespace game

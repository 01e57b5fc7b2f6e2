/*
 * Checks how loosely typed values become whole numbers, list indexes, amounts and counts, with
 * unusable input giving a fallback, no result or a limit.
 */
#include <gtest/gtest.h>

#include "engine/data/Value.h"
#include "src/base/NumberHelpers.h"

namespace game {

using engine::Key;
using engine::Value;

TEST(NumberHelpersTest, WhatIsOutOfRangeIsNoNumber) {
    EXPECT_EQ(whole(Value("12.9")), 12);
    EXPECT_EQ(whole(Key("-1000000000")), -LargestWhole);
    // 4294967297 is 2^32 + 1: cut to 32 bits it would become 1 and wrongly pass as being within 0
    // to 2.
    for (const Value& wild : {Value(2147483647), Value(-2147483648.0), Value(4294967297.0),
                              Value("-9223372036854775808"), Value("x"), Value()}) {
        EXPECT_EQ(whole(wild, 7), 7) << wild.text();
        EXPECT_FALSE(wholeIn(wild, 0, 2)) << wild.text();
    }
    EXPECT_EQ(wholeIn(Value(0), 0, 2), 0);
    EXPECT_EQ(wholeIn(Value("2"), 0, 2), 2);
    EXPECT_FALSE(wholeIn(Value(3), 0, 2));
}

TEST(NumberHelpersTest, PlacesCountFromOne) {
    const int seats[3] = {};
    EXPECT_EQ(indexIn(Key(1), seats), 0u);
    EXPECT_EQ(indexIn(Value("3"), seats), 2u);
    for (const Value& none : {Value(0), Value(4), Value(-1), Value()}) {
        EXPECT_FALSE(indexIn(none, seats));
    }
}

TEST(NumberHelpersTest, AnyAmountTimesAnyCountFits) {
    const Value huge = 9e15;
    // Both factors are limited before they are multiplied, so the product stays at 10^18, below
    // the signed 64-bit maximum of about 9.2 * 10^18.
    EXPECT_EQ(amountOf(huge) * countOf(huge), 1'000'000'000'000'000'000);
    EXPECT_EQ(amountOf(Value(-5)), 0);
    EXPECT_EQ(countOf(Value(120), 99), 99);
}

}  // namespace game

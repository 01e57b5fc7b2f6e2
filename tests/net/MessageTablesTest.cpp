/*
 * Checks the two lookups used for logs and notices, names of messages and texts of result codes,
 * and the rule that tells good codes from bad.
 */
#include <gtest/gtest.h>

#include "src/net/msgno.h"
#include "src/net/protocolno.h"

namespace game {

// A number without a name is written out in digits, negative ones too.
TEST(MessageTablesTest, ANumberIsNamedInLogs) {
    EXPECT_EQ(protocolno::nameOf(107), "AUTH_LOGIN");
    EXPECT_EQ(protocolno::nameOf(527), "COMMON_SCENE_CAN_RESURGENCE");
    EXPECT_EQ(protocolno::nameOf(99), "99");
    EXPECT_EQ(protocolno::nameOf(-1), "-1");
    EXPECT_EQ(protocolno::nameOf(1 << 20), "1048576");
}

// A known code without a text and an unknown code look the same to the caller.
TEST(MessageTablesTest, ACodeMayHaveNoText) {
    EXPECT_EQ(msgno::get_content(msgno::FAILED), "失败");
    EXPECT_EQ(msgno::get_content(5312), "开启礼包成功");
    EXPECT_EQ(msgno::get_content(5204), "");
    EXPECT_EQ(msgno::get_content(-77), "");
}

TEST(MessageTablesTest, GoodNewsThatScreensShowHasAText) {
    for (const int code :
         {msgno::TPROMOTE_ACTIVE_SUC, msgno::TPROMOTE_UP_SUC, msgno::ARENA_FIGHT_SUC}) {
        EXPECT_NE(msgno::get_content(code), "") << code;
    }
}

// The sign alone does not decide: 2 is positive and still bad.
TEST(MessageTablesTest, OnlyPositiveCodesOtherThanFailedAreGoodNews) {
    for (const int good : {1, 3, 5302}) EXPECT_TRUE(msgno::isSuccess(good)) << good;
    for (const int bad : {0, 2, -1, -5701}) EXPECT_FALSE(msgno::isSuccess(bad)) << bad;
}

}  // namespace game

/*
 * Feeds a mount that is one point short of a level and checks that the surplus is kept.
 */
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

TEST(PracticeMountsTest, WhatAMountEatsBeyondALevelCountsForTheNext) {
    constexpr int Hay = 14020521, Horse = 1;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 60);
    const auto horse = [&]() -> Value& {
        return mei.record().at("mount").at("all_mount").at(std::to_string(Horse));
    };
    const game::MountLevRow& first = *server.tables().TB_mount_lev.find(1);
    horse().set("lev", 0).set("exp", first.up_exp - 1);
    mei.record().set("bag", Value::list({Value::list({Hay, 1, 0, 0, 0})}));
    EXPECT_EQ(
        mei.tries(protocolno::MOUNT_LEV_UP, Value::table({{"mount_id", Horse}, {"item_id", Hay}})),
        msgno::SUCCESS);
    EXPECT_EQ(horse()["lev"].whole(), 1);
    // One point fills the level and the rest stays: if the hay were worth 10, 9 would remain.
    EXPECT_EQ(horse()["exp"].whole(), first.up_cost.front().count - 1);
}

}  // namespace practice

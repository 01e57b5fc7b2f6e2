/*
 * Checks how entity ids are written and told apart as local or not, and how the text of a frame
 * event is split into buffs to add, buffs to remove and other values.
 */
#include "src/world/entity/FrameEvents.h"
#include "tests/world/TestStage.h"

namespace game {

using EntityIds = OnStage;

TEST_F(EntityIds, AreTheKindAndPlainDigitsAndLocalOnesBeginAboveTheServers) {
    EXPECT_EQ(entityIdOf(ENTITYTYPE::MONSTER, 12), "monster12");
    EXPECT_EQ(entityIdOf(ENTITYTYPE::PLAYER, getLocalEntityId()), "player429496729600001");
    EXPECT_EQ(getLocalEntityId(), 429496729600002);
    EXPECT_TRUE(isLocalEntity(429496729600000));
    EXPECT_FALSE(isLocalEntity(429496729599999));
}

TEST(FrameEventText, CollectsBuffsAndKeepsTheLastValueOfOtherKeys) {
    EXPECT_FALSE(getEventFormatTable(""));
    EXPECT_TRUE(getEventFormatTable("_")->values.empty());

    // A bare key gets "1", but a bare addbuff or "3x" adds no buff. Of "x=a=b" only "a" counts,
    // and it replaces the earlier "c".
    const auto event = getEventFormatTable(
        "_movestart__addbuff=31_addbuff_addbuff=3x_addbuff=32_removebuff=7_x=c_x=a=b_=5_=");
    EXPECT_EQ(event->addbuff, (std::vector{31, 32}));
    EXPECT_EQ(event->removebuff, std::vector{7});
    EXPECT_EQ(event->values, (decltype(event->values){{"movestart", "1"}, {"x", "a"}, {"5", "1"}}));
}

}  // namespace game

/*
 * Checks which fighter states may follow one another, which hits reach them and how a hit moves
 * the one struck. The first test reads the game's own tables, so an edit of those can fail it; the
 * second writes a single skill row and looks it up through the shared tables.
 */
#include "src/rules/fight/StateMgr.h"
#include "tests/rules/fight/SmallTables.h"

namespace game {

TEST(StateMgrTest, TheGamesOwnTablesSayWhatMayFollowAndWhoCanBeHit) {
    const Tables tables{engine::Files(PACKAGE_FOLDER)};
    const StateMgr states(tables);
    EXPECT_TRUE(states.isStateValid("", "lay"));
    EXPECT_FALSE(states.isStateValid("stand", "lay"));
    EXPECT_TRUE(states.isForceStateValid("stand", "lay"));
    EXPECT_FALSE(states.isForceStateValid("stand", "runstop"));
    EXPECT_EQ(states.getActionByState("behitfly"), "behitup");
    EXPECT_EQ(states.getNextState("behitfly"), "bounce");
    EXPECT_THROW(states.isStateValid("stand", "mount"), engine::Error);

    SkilldataRow skill;
    const auto reaches = [&](const SkilldataRow* row, const char* state) {
        return StateMgr::isHitPriority(StateMgr::getSkillWeight(row), states.getStateWeight(state));
    };
    EXPECT_TRUE(reaches(&skill, "behitfloat"));
    EXPECT_FALSE(reaches(&skill, "lay"));
    EXPECT_FALSE(reaches(nullptr, "stand"));
    EXPECT_TRUE(reaches(nullptr, ""));

    skill.stick = true;
    EXPECT_TRUE(states.isRandomMove("skill", &skill));
    EXPECT_FALSE(states.isRandomMove("behit", &skill) || states.isRandomDirection("skill", &skill));
    // The order of the two kinds matters, and a pair may have no entry at all, which gives null.
    EXPECT_TRUE(states.getSuperposition(BOX_ATTTYPE_FLOAT, BOX_ATTTYPE_FLY)->isSuperpositionMove);
    EXPECT_FALSE(states.getSuperposition(BOX_ATTTYPE_FLY, BOX_ATTTYPE_FLOAT)->isSuperpositionMove);
    EXPECT_EQ(states.getSuperposition(BOX_ATTTYPE_FALL, BOX_ATTTYPE_FLY), nullptr);
}

using BeHitWaysTest = SmallTables;

TEST_F(BeHitWaysTest, AKindOfAttackHasItsStateAndItsWayWhichMayNameAHeight) {
    rows("TB_skilldata", "1\n    beHitMove: 0.2, (26, 0)\n    beHitFloatMove: 0.4, (40, 0, 0)\n");
    const auto hit = [](int type) {
        return StateMgr::getStateAndMoveData(*the<Tables>().TB_skilldata.find("1"), type);
    };
    EXPECT_EQ(hit(BOX_ATTTYPE_FLOAT)->state, "behitfloat");
    // The float way has three numbers in its brackets and the normal one two; of these only the
    // float way counts as an armature action.
    EXPECT_TRUE(StateMgr::isExistArmatureAction(hit(BOX_ATTTYPE_FLOAT)->move));
    EXPECT_FALSE(StateMgr::isExistArmatureAction(hit(BOX_ATTTYPE_NORMAL)->move));
    // The row gives no way for this kind, yet there is a result with an empty move; for 6 there is
    // no result at all.
    EXPECT_FALSE(hit(BOX_ATTTYPE_FLY)->move);
    EXPECT_FALSE(hit(6));

    EXPECT_TRUE(StateMgr::isBeHitState("behit12") && StateMgr::isBeHitSeriesState("behitfell"));
    EXPECT_FALSE(StateMgr::isBeHitState("behitfell") || StateMgr::isBeHitSeriesState("behitfall"));
}

}  // namespace game

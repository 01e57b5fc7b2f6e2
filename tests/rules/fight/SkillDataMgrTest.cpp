/*
 * Checks how a skill id leads to the action, movement and components that a skill plays.
 * TB_skilldata gives the name of a skill, and that name finds the detailed entry in SkillsData; a
 * skill without such an entry falls back on its own row. The frame table hands out component ids,
 * which can then be looked up one by one.
 */
#include "src/rules/fight/SkillDataMgr.h"
#include "tests/rules/fight/SmallTables.h"

namespace game {

namespace {

class SkillDataMgrTest : public SmallTables {
protected:
    SkillDataMgrTest() {
        rows("TB_skilldata",
             "1_2\n    name: throw_7\n    move: 0.5, (-80, 0)\n3\n    name: roll\n");
        rows("SkillsData", R"(
7
    throw_7: roleAttr: (action: hit3, 6: (-70, 0.25)),
        31: ((startFrame: 10, delayTime: 0.2, id: 0001, isTop: 1, scale: 2, moveTime: 0.7, xDistance: -620),
             (startFrame: 10, id: 0, isEffect: 1, isBottom: 1, isTop: 1)),
        32: (startFrame: 4)
)");
        rows("TB_flyprop",
             "25000001\n    tipsType: ring\n    dieArmature: 31, burst\n"
             "    beHitArmature: 33, spark\n");
    }
};

}  // namespace

TEST_F(SkillDataMgrTest, ASkillPlaysItsEntryOrElseTheMovementOfItsName) {
    const auto& skills = the<SkillDataMgr>();
    EXPECT_EQ(skills.getRoleAction("1_2"), "hit3");
    // Skill 3 has no entry in SkillsData, so its name serves as the action.
    EXPECT_EQ(skills.getRoleAction("3"), "roll");
    // Without a frame the move cell of TB_skilldata answers, which puts the seconds before the
    // distance; the entry for frame 6 puts them after it.
    EXPECT_EQ(skills.getRoleMoveData("1_2")->distance.x, -80);
    const MoveData step = skills.getRoleMoveData("1_2", 6).value();
    EXPECT_EQ(step.seconds, 0.25);
    EXPECT_EQ(step.distance.x, -70);
    EXPECT_EQ(step.distance.z, 0);
    EXPECT_TRUE(skills.getRoleMoveDataByName("throw_7", 6));
    EXPECT_FALSE(skills.getRoleMoveData("1_2", 7) || skills.getRoleMoveData("3", 6) ||
                 skills.getRoleMoveData("404"));
}

TEST_F(SkillDataMgrTest, EveryComponentOfTheFrameTableCanBeLookedUp) {
    const auto& skills = the<SkillDataMgr>();
    // An id joins the skill, the armature and a position counted from 1. Armature 32 has a single
    // component without a list around it and still becomes number 1. Components are grouped by
    // startFrame, and a missing delayTime is 0.
    EXPECT_EQ(skills.getFrameInfo("1_2"),
              (FrameTable{{4, {{"1_2#32#1", 0}}}, {10, {{"1_2#31#1", 0.2}, {"1_2#31#2", 0}}}}));

    const SkillComponentData blade = skills.getSkillComponentData("1_2#31#1").value();
    EXPECT_EQ(blade.armature, "31");
    // The short id 0001 is completed to the full number 25000001 of TB_flyprop.
    EXPECT_EQ(blade.id, 25000001);
    EXPECT_EQ(blade.zOrder, SkillComponentData::AboveRoles);
    EXPECT_EQ(blade.scale, (engine::Point{2, 2}));
    EXPECT_EQ(blade.moveData.distance.x, -620);
    const SkillComponentData dust = skills.getSkillComponentData("1_2#31#2").value();
    // An id of 0 means that there is none.
    EXPECT_EQ(dust.id, std::nullopt);
    // The row sets both isBottom and isTop; isBottom wins.
    EXPECT_EQ(dust.zOrder, SkillComponentData::BelowRoles);

    for (const char* id : {"1_2#31#3", "1_2#31#0", "1_2#33#1", "1_2#31", "3#31#1"}) {
        EXPECT_FALSE(skills.getSkillComponentData(id)) << id;
    }
    // 31 is both a component and the dieArmature of the projectile, but is listed once.
    EXPECT_EQ(skills.getSkillComponentList("7"),
              (std::vector<std::string>{"31", "13030051", "33", "32"}));
}

TEST_F(SkillDataMgrTest, AProjectileCanBeNamedWithoutASkill) {
    // The text is read as armature#id@action. Both separators are required, and each has an error
    // of its own when it is missing.
    const SkillComponentData dart = SkillDataMgr::getSkillComponentDataByAuto("31#25000001@fly");
    EXPECT_EQ(dart.armature + " " + dart.action, "31 fly");
    EXPECT_EQ(dart.id, 25000001);
    EXPECT_EQ(errorOf([] { SkillDataMgr::getSkillComponentDataByAuto("31@fly"); }),
              "技能数据格式不正确");
    EXPECT_EQ(errorOf([] { SkillDataMgr::getSkillComponentDataByAuto("31#1"); }), "没有动作action");
}

}  // namespace game

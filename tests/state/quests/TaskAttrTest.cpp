/*
 * Checks how a quest's target is put into words with its progress, which copies may be swept, and
 * how stars change a guild quest's pay. One table of cases covers the kinds of targets: each names
 * a kind, fills in a target, says under which name the server counts, and gives the expected text
 * and progress. The loop sends each case through taskTargetOf twice, as the order's data may come
 * in two shapes.
 */
#include <gtest/gtest.h>

#include "src/rules/quests/QuestRules.h"
#include "src/state/quests/TaskAttr.h"
#include "tests/state/Played.h"

namespace game {
namespace {

using TaskAttrTest = Played;
using TargetKind = QuestTarget::OrderTypeIs;

// Fills only the first of two targets, so the expected words also show that the second is not
// read. The follow id names the copy for clear targets, and sceneRefId is a scene the tables know;
// a case may overwrite it through fill.
PlotQuestRow questAsking(int kind, const std::function<void(QuestTarget&)>& fill) {
    PlotQuestRow quest;
    quest.follow = 18010001;
    quest.target.resize(2);
    quest.target[0].orderType = kind;
    quest.target[0].sceneRefId = 18029000;
    fill(quest.target[0]);
    return quest;
}

TEST_F(TaskAttrTest, EveryKindOfTargetIsPutIntoWords) {
    using T = QuestTarget;
    const Tables& tables = the<Tables>();
    // Names are read from the tables, so renaming something there does not break the cases. The
    // ids must exist, as the pointers are used unchecked. People are looked up by text, the others
    // by number.
    const std::string town = tables.TB_scene.find(18029000)->sceneName;
    const std::string person = tables.TB_npc.find("11000001")->npcname;
    const std::string wolf = tables.TB_monster.find(12001001)->mosterName;
    const std::string needle = tables.TB_propsItem.find(14090001)->name;
    const std::string sabre = tables.TB_equipment.find(15090001)->name;
    const std::string dungeon = tables.TB_gamelevel.find(18010001)->fubenName;
    // Where a case names its counter, 12 have been counted. Kills, items and arena fights stop at
    // the goal, so 12 of 10 reads (10/10), while copies and skill upgrades run on, as in (12/3)
    // and (12/10). A target that names something the tables lack reads 空, but may still have
    // progress. An unknown kind such as 12 reads 未获取到目标.
    const struct {
        int kind;
        std::function<void(T&)> fill;
        const char* counted;
        std::string text;
        const char* progress;
    } cases[] = {
        {TargetKind::talk, [](T& t) { t.npcRefId = "11000001"; }, "", "去" + town + "找到" + person,
         ""},
        {TargetKind::talk, [](T& t) { t.npcRefId = "5"; }, "", "空", ""},
        {TargetKind::kill, [](T& t) { t.monsterRefId = 12001001, t.killCount = 10; }, "killCount",
         "消灭" + wolf + "(10/10)", "(10/10)"},
        {TargetKind::kill, [](T& t) { t.killCount = 20; }, "killCount", "空", "(12/20)"},
        {TargetKind::obtain, [](T& t) { t.itemRefId = 14090001, t.itemCount = 15; }, "itemCount",
         "获得" + needle + "(12/15)", "(12/15)"},
        {TargetKind::obtain, [](T& t) { t.itemRefId = 15090001, t.itemCount = 1; }, "itemCount",
         "获得" + sabre + "(1/1)", "(1/1)"},
        {TargetKind::obtain, [](T& t) { t.itemRefId = 5; }, "itemCount", "空", "(1/1)"},
        {TargetKind::use, [](T& t) { t.itemRefId = 14090001, t.itemCount = 3; }, "",
         "使用道具" + needle + "(0/3)", "(0/3)"},
        {TargetKind::clear, [](T& t) { t.count = 3; }, "count", "通关" + dungeon + "3次", "(12/3)"},
        {TargetKind::clear, [](T& t) { t.count = 3, t.limitTime = 60; }, "",
         "通关" + dungeon + "(限60秒完成)", "(0/3)"},
        {TargetKind::clear, [](T& t) { t.needScore = 80; }, "", "(评分超过80)", ""},
        {TargetKind::clear, [](T&) {}, "", "空", ""},
        {TargetKind::clear, [](T& t) { t.count = 3, t.sceneRefId = 5; }, "", "空", ""},
        {TargetKind::learnSkill, [](T& t) { t.increCount = 10; }, "increCount", "升级技能10次",
         "(12/10)"},
        {TargetKind::strengthen, [](T& t) { t.strengTo = 20; }, "strengTo", "强化装备到20级",
         "(12/20)"},
        {TargetKind::advance, [](T&) {}, "", "空", ""},
        {TargetKind::advancePet, [](T& t) { t.promoteCount = 2; }, "", "宠物进阶2次", "(0/2)"},
        {TargetKind::arena, [](T& t) { t.pkCount = 3; }, "pkCount", "参加个人竞技场(3/3次)",
         "(3/3)"},
        {TargetKind::reachLevel, [](T& t) { t.level = 60; }, "level", "等级升至60级", "(12/60)"},
        {TargetKind::reachLevel, [](T&) {}, "level", "空", ""},
        {12, [](T&) {}, "", "未获取到目标", ""},
    };
    for (const auto& one : cases) {
        const Value done = Value::table({{one.counted, 12}});
        // The counters may come as a plain table or as the first entry of a list, and both must
        // read the same.
        for (const Value& order : {done, Value::list({done})}) {
            const TaskTarget told =
                taskTargetOf(the<Tables>(), questAsking(one.kind, one.fill), order);
            EXPECT_EQ(told.text, one.text);
            EXPECT_EQ(told.progress, one.progress) << one.text;
        }
    }
    // An empty row has no target at all, so there is no first one to read.
    EXPECT_EQ(taskTargetOf(tables, {}, {}).text, "空");
    EXPECT_EQ(Task_GetTargetByOrderType(77).text, "空");
}

TEST_F(TaskAttrTest, WhatIsLeftOfACopyMayBeSwept) {
    const PlotQuestRow quest = questAsking(TargetKind::clear, [](QuestTarget& t) { t.count = 3; });
    // Three are asked for and one is done, which leaves two to sweep. The copy's id comes from the
    // quest's follow field, not from the target.
    EXPECT_EQ(taskTargetOf(the<Tables>(), quest, Value::table({{"count", 1}})).sweep,
              (TaskTarget::Sweep{18010001, 2}));
}

TEST_F(TaskAttrTest, StarsRaiseWhatAGuildQuestPays) {
    const std::vector<RewardPair> plain = {{"gold", 0, 101}, {"honor", 0, 101}};
    const auto& quests = the<Tables>().TB_plotQuest;
    // 142 fits 101 × 1.4 = 141.4 rounded up. Honour keeps its amount, and the daily quest below
    // gets no bonus on either.
    EXPECT_EQ(withStarBonus(*quests.find(16010101), 2, plain),
              (std::vector<RewardPair>{{"gold", 0, 142}, {"honor", 0, 101}}));
    EXPECT_EQ(withStarBonus(*quests.find(16020001), 2, plain), plain);
}

}  // namespace
}  // namespace game

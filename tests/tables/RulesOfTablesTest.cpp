/*
 * Tests how tables are read, how a download replaces a packaged table or is refused, and what the
 * content check tells of rows that are well formed but do not fit together. The main fixture
 * writes small tables into a temporary folder with a packaged and a downloaded half; files() opens
 * both, so a test writes first and reads afterwards. Tests of updates look at the rows that Tables
 * ends up with, tests of the check hand its subjects to mistakesOf and compare the texts word for
 * word, including file, line and row. Further tests read strings straight into AllTables or use
 * the tables of the real package.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/file/Files.h"
#include "src/tables/MindCheck.h"
#include "src/tables/OptimizeTBData.h"
#include "src/tables/Screening.h"
#include "src/tables/step_strengthen_excel.h"
#include "tests/support/TempFolder.h"
#include "tools/check/ContentCheck.h"
#include "tools/check/Subjects.h"

using namespace game;

namespace {

// Googletest builds a new fixture for each test, so each begins with an empty folder. Writing a
// table again replaces what the test wrote before, which the tests with several rounds rely on.
class TableFilesTest : public testing::Test {
protected:
    // The text is stored as it stands. A line break at its beginning counts as a line, which
    // shifts the lines that mistakes name.
    void package(const std::string& table, const std::string& text) const {
        mFolder.write("package/data/" + table + ".txt", text);
    }
    // Adds the end mark without which a download counts as cut short. The rows have to end with a
    // line break, or the mark would not stand on a line of its own.
    void download(const std::string& table, const std::string& rows) const {
        downloadFile(table, rows + "# end\n");
    }
    // For text that brings its own end mark or is meant to lack one.
    void downloadFile(const std::string& table, const std::string& text) const {
        mFolder.write("own/download/data/" + table + ".txt", text);
    }
    // Describes movements with their frames and events, against which skills and monsters are
    // checked.
    void figures(const std::string& listing) const {
        mFolder.write("package/res/armatures.json", listing);
    }
    // The caller gives beginPoint and endPoint; the layers are the same for every map of these
    // tests.
    void map(int id, const std::string& ends) const {
        mFolder.write("package/res/json/map/map_" + std::to_string(id) + ".table",
                      "{" + ends + ", layers = {{mapScene = 2}}}");
    }
    // The package comes first and the folder with the downloads second.
    engine::Files files() const { return engine::Files(mFolder / "package", mFolder / "own"); }
    /// What some subjects of the check find in a package that has hardly any tables.
    std::vector<std::string> mistakesOf(std::initializer_list<void (*)(Content&)> subjects) const {
        // The lines of the rows are gathered while the tables are read and then handed to Content.
        // What could not be read at all goes into a list that is dropped here, so the result holds
        // only what the subjects find.
        const engine::Files package = files();
        RowLines lines;
        std::vector<std::string> unreadable;
        const Tables tables(package, lines, unreadable);
        Content content(package, tables, lines);
        for (const auto& subject : subjects) subject(content);
        return content.mistakes();
    }
    // Each expected text has to turn up exactly once, and others may stand beside it, since a
    // package with so few tables gives rise to many more. A test that must rule out further
    // mistakes compares the whole result of mistakesOf instead.
    void expectMistakes(std::initializer_list<void (*)(Content&)> subjects,
                        std::initializer_list<const char*> expected) const {
        const std::vector<std::string> found = mistakesOf(subjects);
        for (const char* mistake : expected) {
            EXPECT_EQ(std::ranges::count(found, mistake), 1)
                << mistake << "\nfound: " << testing::PrintToString(found);
        }
    }

private:
    // Removes the folder with all its tables when the fixture goes.
    TempFolder mFolder;
};

// Each table is judged by itself: the sound is taken although the three other downloads are
// refused.
TEST_F(TableFilesTest, UpdateReplacesTableUnlessDamaged) {
    package("TB_sound", "1\n    loop: 0\n");
    package("TB_door", "1\n    describe: old\n");
    package("TB_npc", "1\n    npcname: old\n");
    package("TB_dropItemBehavior", "soul\n");
    download("TB_sound", "1\n    loop: 1\n");
    // The new describe could be read, but the bad doorType beside it refuses the whole table, so
    // even the describe stays old.
    download("TB_door", "1\n    describe: new\n    doorType: window\n");
    // Every value here is well formed. What fails is the reference, which shows that tables are
    // also held against each other before an update is taken.
    download("TB_npc", "1\n    npcname: new\n    armature: 999\n");
    download("TB_dropItemBehavior", "soul\n    dynamicName: TB_secrets[key].name\n");
    const Tables tables(files());
    EXPECT_TRUE(tables.TB_sound.find(1)->loop);
    EXPECT_EQ(tables.TB_door.find(1)->describe, "old") << "a value nobody can read";
    EXPECT_EQ(tables.TB_npc.find("1")->npcname, "old") << "an armature that no table has";
    // The packaged row has no dynamicName, so an empty one proves that the download was not taken.
    EXPECT_TRUE(tables.TB_dropItemBehavior.find("soul")->dynamicName.isEmpty())
        << "a table that does not exist";
}

// An update may carry fields that the client does not know and ids that lead nowhere for it, but a
// slip in a field that it does know still refuses the table.
TEST_F(TableFilesTest, AnUpdateMayBeNewerAndSayWhatOnlyServersRead) {
    package("TB_attribute", "1\n    key: maxHp\n");
    package("TB_monster", "1\n    maxHp: 1\n");
    package("TB_npc", "1\n    npcname: old\n");
    package("TB_gift", "1\n    gifts_id: 5\n");
    package("TB_propsItem", "5\n    name: old\n");
    // The drop 404 exists nowhere, and mood and cry are fields that the client has no use for.
    // None of the three keeps the new maxHp out.
    download("TB_monster", "1\n    maxHp: 2\n    dropRefId: 404\n    mood: 3\n    cry: 哼\n");
    download("TB_npc", "npcId | npcname | shoeSize | unlockLevel\n1 | new | 44 | 404\n");
    // Takes away item 5, which the box in TB_gift still names, and is accepted all the same.
    download("TB_propsItem", "6\n    name: new\n");
    const Tables tables(files());
    EXPECT_EQ(tables.TB_monster.find(1)->attributes["maxHp"], 2);
    // The unknown number is passed over and not kept as an attribute.
    EXPECT_EQ(tables.TB_monster.find(1)->attributes["mood"], 0);
    EXPECT_EQ(tables.TB_npc.find("1")->npcname, "new");
    EXPECT_TRUE(tables.TB_propsItem.has(6)) << "no client opens the box that had the other";

    // One value that is no number and two names that nearly match a known field, by a capital
    // letter and by a missing one. Each round replaces the download before, and the 1 of the
    // package shows that it was refused.
    for (const char* slip : {"maxHp: many", "maxHP: 2", "armatur: 0"}) {
        download("TB_monster", "1\n    maxHp: 2\n    " + std::string(slip) + "\n");
        EXPECT_EQ(Tables(files()).TB_monster.find(1)->attributes["maxHp"], 1) << slip;
    }
    // The same rule holds for a name in the head of a table with columns.
    download("TB_npc", "npcId | npcnam\n1 | new\n");
    EXPECT_EQ(Tables(files()).TB_npc.find("1")->npcname, "old");
    // Renames the attribute, so that the monsters' maxHp now merely resembles a known key. The
    // packaged monster has to survive this, although its field looks like a slip.
    download("TB_attribute", "1\n    key: maxHP\n");
    EXPECT_EQ(Tables(files()).TB_monster.size(), 1u) << "the slip is not the monsters'";
}

// A list of field names at the end of a download tells a new field from a misspelt one. The three
// cases below differ in what that list contains.
TEST_F(TableFilesTest, ANewFieldMayResembleOthersIfTheTableNamesAllItsFields) {
    package("TB_faq", "1\n    answer: old\n");
    // Cuts the line with the field names out of the packaged table, without its line break. If the
    // table had none, substr would throw and the test would fail.
    std::string known = engine::readWhole(PACKAGE_FOLDER "/data/TB_faq.txt");
    known = known.substr(known.rfind("# fields:"));
    known.resize(known.find('\n'));
    // Writes an update with one extra field and the given list behind its rows, and returns the
    // answer that the client then has.
    const auto answerAfter = [&](const std::string& field, const std::string& named) {
        download("TB_faq", "1\n    answer: new\n    " + field + ": 5\n" + named + "\n");
        return Tables(files()).TB_faq.find(1)->answer;
    };
    // Both answer and answers are in the list, so the second is a field in its own right.
    EXPECT_EQ(answerAfter("answers", known + " answers"), "new");
    // The list does not have answre, so it is held against the known names and refused.
    EXPECT_EQ(answerAfter("answre", known + " answers"), "old") << "a slip";
    // Here answers is listed but answer is not, although the client reads that one. So the list
    // does not help, and the old table stays.
    EXPECT_EQ(answerAfter("answers", "# fields: id answers"), "old") << "one was renamed";
}

// Row 1 and row 3 both write 8888, which makes one mistake and "1 more row". Row 2 has it by way
// of "like" and does not count, and the two mentions in row 3 count once. The told line is 3,
// where the value stands, and not 2, where the field begins.
TEST_F(TableFilesTest, ARowThatHasGoneIsToldOnceWithHowManyMissIt) {
    package("TB_monster", "7\n");
    package("ScenesGridAndDistributeData", R"(1
    monsterDistribuiteData: (5_3: (7, left)),
        (6_3: (7, left), 7_3: (8888, left))
2 like 1
3
    monsterDistribuiteData: (5_3: (8888, left), 6_3: (8888, left))
)");
    package("TB_scene", "1\n2\n3\n");
    expectMistakes({checkNamedThings},
                   {"data/ScenesGridAndDistributeData.txt, line 3, row 1, monsterDistribuiteData: "
                    "expected a row of TB_monster for id, but there is no 8888, here and in 1 more "
                    "row"});
}

// The blocked tiles 15_2-15_5 cut the ground in two, which leaves 5_3 on the near side and 18_3
// beyond. The light of door 900 at (250, 50) falls into column 13 and row 3 with tiles of 20
// points, but the door covers the columns 5 to 7.
TEST_F(TableFilesTest, WhoeverIsWalledOffIsToldOf) {
    package("ScenesGridAndDistributeData", R"(1
    monsterDistribuiteData: (5_3: (7, left), 18_3: (7, left))
    doorDistributeData: (800, (50, 110), 2_2-3_5),
        (900, (250, 50), 5_2-7_5)
    gridEventData: notAllowToWalk: (1_1, 20_6, 15_2-15_5)
)");
    expectMistakes({checkPlaces},
                   {"data/ScenesGridAndDistributeData.txt, line 4, row 1, doorDistributeData: "
                    "expected 13_3 among a door's tiles, since its light stands there, but 900 has "
                    "others",
                    "data/ScenesGridAndDistributeData.txt, line 2, row 1, monsterDistribuiteData: "
                    "expected monsters where heroes can walk to, but they cannot reach 18_3"});
    // expectMistakes allows further texts, so the monster and the door that are right need this
    // check of their own.
    for (const std::string& mistake : mistakesOf({checkPlaces})) {
        EXPECT_EQ(mistake.find("reach 5_3"), std::string::npos);
        EXPECT_EQ(mistake.find("800 has others"), std::string::npos);
    }
}

// Three rules on one ground of 20 by 12 tiles, whose outermost tiles cannot be walked on. With
// tiles of 20 points one can walk from 20 to 380.
TEST_F(TableFilesTest, AMapHasRoomAroundItsGroundAndADoorNoneBehindIt) {
    // Leaves 420 + 20 = 440 points to the left and 820 - 380 = 440 to the right, both within 420
    // to 900.
    map(5, "beginPoint = {x = -420, y = -75}, endPoint = {x = 820}");
    // The right end lies 2000 - 380 = 1620 points beyond the ground, which is too far.
    map(6, "beginPoint = {x = -420, y = -75}, endPoint = {x = 2000}");
    package("TB_scene", "id | scene_type\n1 | single\n2 | single\n3 | town\n");
    package("TB_door", "7\n    doorType: worldMap\n");
    package("ScenesGridAndDistributeData", R"(1
    mapId: 5
    gridEventData: notAllowToWalk: (1_1, 20_12)
2 like 1
    mapId: 6
3 like 1
    doorDistributeData: (7, (300, 100), 14_5-17_8)
)");
    const std::string path = "data/ScenesGridAndDistributeData.txt, line ";
    // Compares the whole list, so row 1 with map 5 has to pass. In the town the lower edge is 75 +
    // 20 = 95 points below the ground. Its door ends at row 8 while the ground goes on behind it,
    // so somebody could come to stand there.
    EXPECT_EQ(mistakesOf({checkPlaces}),
              (std::vector{path + "5, row 2, mapId: expected a map that goes on for 420 to 900 "
                                  "points beyond where one can walk, but it does for 440 to the "
                                  "left and 1620 to the right; its length stands in art/places",
                           path + "6, row 3, mapId: expected a map that its place calls a town, "
                                  "with room for the menu, but the ground ends 95 points above its "
                                  "edge",
                           path + "7, row 3, doorDistributeData: expected town doors that reach to "
                                  "the edge of the ground, but who stands behind 7 would open it "
                                  "again on his way back"}));
}

// Monster 8 is a friend, so one enemy comes: a kill_count of 2 is out of reach, and 7 may be named
// once but stands there twice. The npc 5 stands on scene 2, while the event takes place on scene
// 1.
TEST_F(TableFilesTest, WhatAFightAsksForHasToBeThere) {
    package("TB_monster", "7\n8\n    camp: friend\n");
    package("ScenesGridAndDistributeData", R"(1
    monsterDistribuiteData: (5_3: (7, left), 6_3: (8, left))
    gridEventData: notAllowToWalk: (1_1, 20_6)
)");
    package("TB_scene", "1\n    ectype_over: 3, 杀, 2, , , (7, 7)\n");
    package("TB_npc", "5\n    sceneId: 2\n");
    package("TB_worldEvent", "1\n    levelID: 1\n    conditionType: reach\n    conditionData: 5\n");
    expectMistakes(
        {checkPlaces},
        {"data/TB_scene.txt, line 2, row 1, ectype_over: expected a kill_count of at most 1, as "
         "many as come, but it is 2",
         "data/TB_scene.txt, line 2, row 1, ectype_over: expected a destroy_id for monsters that "
         "come, but it names 7 more often than it comes",
         "data/TB_worldEvent.txt, line 4, row 1, conditionData: expected somebody who stands on "
         "its "
         "last map, but 5 does not"});
}

// Two waves of two monsters come. With a kill_count of 2 the fight is over when the first wave is,
// so it takes at least 3, as scene 2 has. The same 2 is accepted for scene 3, of type event, and
// for scene 4, of type multi with a row in TB_timing_monster.
TEST_F(TableFilesTest, AFightDoesNotEndBeforeItsLastWave) {
    map(5, "beginPoint = {x = -420, y = -90}, endPoint = {x = 820}");
    package("TB_monster", "7\n");
    package("ScenesGridAndDistributeData", R"(1
    mapId: 5
    monsterDistribuiteData: (5_3: (7, left), 6_3: (7, left)), (5_4: (7, left), 6_4: (7, left))
    gridEventData: notAllowToWalk: (1_1, 20_6)
2 like 1
3 like 1
4 like 1
)");
    package("TB_timing_monster", "4\n    monster: 7, left, 0, 5_3\n");
    package("TB_scene", R"(id | scene_type | ectype_over
1  | single     | 3, 杀, 2
2  | single     | 3, 杀, 3
3  | event      | 3, 杀, 2
4  | multi      | 3, 杀, 2
)");
    EXPECT_EQ(mistakesOf({checkPlaces}),
              std::vector<std::string>{
                  "data/TB_scene.txt, line 2, row 1, ectype_over: expected a kill_count of at "
                  "least 3, or the last wave never comes, but it is 2"});
}

// Item 1 is in the boxes 2 and 3, which TB_sign and TB_arena_shop hand out. That makes (11) a way
// on which it is to be had, while the three others lead to nothing here.
TEST_F(TableFilesTest, AWayToObtainHasToYieldItsItem) {
    package("TB_propsItem", "1\n    fubenIdAdd: (8), (11), (1, 404), (9)\n2\n3\n");
    package("TB_shop", "1\n    shop_id: 1\n    goods_id: 1\n");
    package("TB_sign", "1\n    sign_award: 2, 1\n");
    package("TB_arena_shop", "1\n    itemId: 3\n");
    package("TB_gift",
            "1\n    gifts_id: 2\n    item_id: 1\n"
            "2\n    gifts_id: 3\n    item_id: 1\n    highLevel: 31\n");
    const std::string place =
        "data/TB_propsItem.txt, line 2, row 1, fubenIdAdd: expected ways on which it is to be had, "
        "but ";
    // The texts are temporaries, but they live until the end of this whole statement, so the
    // pointers stay valid during the call.
    expectMistakes({checkWays},
                   {(place + "(8) is none").c_str(), (place + "(1, 404) is none").c_str(),
                    (place + "(9) is none").c_str()});
    // expectMistakes cannot say that a text is absent, hence the count of 0.
    EXPECT_EQ(std::ranges::count(mistakesOf({checkWays}), place + "(11) is none"), 0) << "in a box";
}

// Item 1 is in a box, 2 has a row in TB_hechengdaoju, and 6 and 7 come from TB_guildblood, so
// these costs can be paid. Nothing gives 3 or 4.
TEST_F(TableFilesTest, WhatCostsSomethingAsksForWhatIsToBeHad) {
    package("TB_propsItem", "1\n2\n3\n4\n5\n6\n7\n");
    package("TB_gift", "1\n    gifts_id: 9\n    item_id: 1\n");
    package("TB_guildblood", "1\n    tax_award: 6|1\n    rounds: (win: (item: 7|1))\n");
    package("TB_hechengdaoju", "2\n    value: (1, 5)\n");
    package(
        "TB_jinglian",
        "111\n    cost_prop: (1, 1), (2, 1), (6, 1), (7, 1)\n112\n    cost_prop: (2, 9), (3, 1)\n"
        "113\n    cost_prop: 3, 2\n");
    package("TB_equipadvance", "1\n    cost_material: (4, 1, 3), (4, 5, 2)\n");
    // The rows 112 and 113 both ask for 3, and the cost of the equipment names 4 twice. Each item
    // is told once, at the first place that wants it.
    EXPECT_EQ(mistakesOf({checkWays}),
              (std::vector<std::string>{
                  "data/TB_jinglian.txt, line 4, row 112, cost_prop: expected things that are to "
                  "be had, but nothing gives 3",
                  "data/TB_equipadvance.txt, line 2, row 1, cost_material: expected things that "
                  "are to be had, but nothing gives 4"}));
}

// Different sources count: 1 is sold, 3 falls during a quest, 4 and 5 are made, 12 is forged from
// 11, 13 is advanced from 12, and 14 is fused. Nothing gives 2 and 6.
TEST_F(TableFilesTest, AQuestAsksForWhatIsToBeHadAndUsed) {
    package("TB_propsItem", "1\n    isCanUse: 1\n2 like 1\n3\n4\n5\n6\n");
    package("TB_guild_shop", "1\n    goods_id: 1\n");
    package("TB_monster", "1\n    questDropItem: 3\n");
    package("TB_fireMon", "1\n    formulaTarget: 4\n");
    package("TB_pharmaceutical", "5\n");
    package("TB_equipment", "11\n    forge_goal_id: 12\n12\n13\n14\n    fuse_material: 3\n");
    package("TB_advance", "12\n    advanced_id: 13\n");
    package("TB_plotQuest", R"(refid | target
31    | use, itemRefId: 1
32    | use, itemRefId: 2
33    | use, itemRefId: 3
34    | (obtain, itemRefId: 3), (obtain, itemRefId: 4), (obtain, itemRefId: 5)
35    | (obtain, itemRefId: 12), (obtain, itemRefId: 13), (obtain, itemRefId: 6)
36    | obtain, itemRefId: 14
)");
    const std::string quests = "data/TB_plotQuest.txt, line ";
    // Quest 32 fails because 2 could be used but is not to be had, quest 33 for the opposite
    // reason. Quest 34 asks for the same item 3 and passes, since there it only has to be
    // obtained.
    EXPECT_EQ(mistakesOf({checkQuests}),
              (std::vector{quests + "3, row 32, target: expected things that are to be had, but "
                                    "nothing gives 2",
                           quests + "4, row 33, target: expected an item with isCanUse: 1, since "
                                    "it is to be used, but nobody can use 3",
                           quests + "6, row 35, target: expected things that are to be had, but "
                                    "nothing gives 6"}));
}

// A hero who waits until level 77 for quest 32 would have long passed the 8 of quest 33. The limit
// is taken from 33, the next quest of the story, and not from the side quest 35 with its 5. Quest
// 34 names no level and is not told of.
TEST_F(TableFilesTest, TheStoryWaitsForNoLevelThatTheNextQuestDoesNotAskFor) {
    package("TB_plotQuest", R"(refid | questType | acceptLevel | preQuestId | nextQuestId | target
31    | main      | 6           |            | 32          | arena
32    | main      | 77          | 31         | 33, 35      | arena
33    | main      | 8           | 32         | 34          | arena
34    | main      |             | 33         |             | arena
35    | side      | 5           | 32         |             | arena
)");
    EXPECT_EQ(mistakesOf({checkQuests}),
              std::vector<std::string>{"data/TB_plotQuest.txt, line 3, row 32, acceptLevel: "
                                       "expected at most 8, as 33 behind it has, but it is 77"});
}

// A quest for everybody may not wait for one that some heroes do not get, or that comes back.
// Quest 32 may wait for 31, since both are for profession 1, and the side quest 35 may as well,
// since the story does not depend on it.
TEST_F(TableFilesTest, TheStoryWaitsForWhatEveryHeroDoesOnceAndForAll) {
    package("TB_plotQuest", R"(refid | questType | profession | preQuestId | nextQuestId | target
31    | main      | 1          |            | 32, 33      | arena
32    | main      | 1          | 31         |             | arena
33    | main      |            | 31         | 34          | arena
34    | main      |            | 33, 36     |             | arena
35    | side      |            | 31         |             | arena
36    | daily     |            |            |             | arena
)");
    const std::string quests = "data/TB_plotQuest.txt, line ";
    // Quest 34 waits for 33 and 36, but 36 alone is named, since 33 is done once by every hero.
    EXPECT_EQ(
        mistakesOf({checkQuests}),
        (std::vector{quests + "4, row 33, preQuestId: expected quests that every hero does once "
                              "and for all, but 31 is for one profession alone",
                     quests + "5, row 34, preQuestId: expected quests that every hero does once "
                              "and for all, but 36 is drawn anew each day"}));
}

// Item 4 falls from monster 7, which stands on scene 8, through its dropRefId 9. Item 2 is paid
// for the first time through alone, so it may not be shown as a reward of each visit.
TEST_F(TableFilesTest, WhatIsShownAsARewardCanBeHad) {
    package("TB_propsItem", "2\n4\n");
    package("TB_monster", "7\n    dropRefId: 9\n");
    package("TB_drop", "1\n    dropRefId: 9\n    itemRefIds: 4|1\n");
    package("ScenesGridAndDistributeData", "8\n    monsterDistribuiteData: (5_3: (7, left))\n");
    package("TB_scene", "8\n");
    package("TB_gamelevel", "1\n    levelID: 8\n    FubenRewards: 4, 2\n    first_through: 2, 1\n");
    EXPECT_EQ(mistakesOf({checkPromises}),
              std::vector<std::string>{
                  "data/TB_gamelevel.txt, line 3, row 1, FubenRewards: expected what falls or is "
                  "paid there each time, but 2 never is"});
}

// Equipment counts for its own profession and other things for both. In row 1 each hero sees 1 to
// 4 and one of 11 and 12, which makes 5. In row 2 a hero of profession 2 can use 12 and 13 as
// well, which makes 6; 13 has its profession by way of "like".
TEST_F(TableFilesTest, ADungeonShowsNoMoreRewardsThanItsWindowHolds) {
    package("TB_createRole", "1\n2\n");
    package("TB_equipment", "11\n    profession: 1\n12\n    profession: 2\n13 like 12\n");
    package("TB_gift", "1\n    gifts_id: 6\n    item_id: 1\n");
    package("TB_gamelevel", R"(fubenID | FubenRewards             | dropitem
1       | 1, 2, 3, 4, 11, 12       | (1, 1), (2, 1), (3, 1), (4, 1), (11, 1), (12, 1)
2       | 1, 2, 3, 4, 11, 12, 13   | (1, 1), (2, 1), (3, 1), (4, 1), (11, 1), (12, 1), (13, 1)
)");
    EXPECT_EQ(mistakesOf({checkPromises}),
              std::vector<std::string>{
                  "data/TB_gamelevel.txt, line 3, row 2, FubenRewards: expected at most 5 things "
                  "that a hero can use, as the screen has cells, but there are 6"});
}

// The rule is for the first scene of a fight. Scene 2 says keep too, but stands second in both
// lists and goes on with what is already playing. Scene 3 comes first in the event and would take
// the music of the town along.
TEST_F(TableFilesTest, AFightBringsItsOwnMusicOrSilence) {
    package("TB_scene", "id | mark\n1 | stop\n2 | keep\n3 | keep\n");
    package("TB_gamelevel", "1\n    levelID: 1, 2\n");
    package("TB_worldEvent", "1\n    levelID: 3, 2\n");
    EXPECT_EQ(mistakesOf({checkSounds}),
              std::vector<std::string>{
                  "data/TB_scene.txt, line 4, row 3, mark: expected play or stop, since a fight "
                  "begins there, but the music of the town would go on"});
}

// Walks the main quests in their order and keeps track of the level and of the dungeons that
// earlier quests led to. Dungeon 23 is behind 22, and 22 behind 21.
TEST_F(TableFilesTest, TheStoryLeadsToNothingThatIsStillClosed) {
    package("TB_worldMap", "id | townName | activeType | activeLevel\n1 | 镇 | byLevel | 9\n");
    package("TB_gamecharpter", "8\n    charpterLevelID: 21, 22, 23\n");
    package("TB_gamelevel",
            R"(fubenID | fubenName | belongChapterId | needRoleLevel | precondition | levelID
21      | 林        | 8               | 2             | 0            |
22      | 溪        | 8               | 4             | 21           | 5
23      | 崖        | 8               | 4             | 22           |
)");
    package("TB_plotQuest",
            R"(refid | questType | acceptLevel | followType | follow | preQuestId | target
31    | main      | 2           | scene      | 21     |            | clear
32    | main      | 3           | scene      | 22     | 31         | clear
33    | main      | 4           | scene      | 23     | 31         | clear
34    | main      | 4           | scene      | 23     | 32         | clear
35    | main      | 8           | none       | 0      | 34         | talk, sceneRefId: 1
36    | side      | 1           | scene      | 23     |            | clear
37    | main      | 4           | scene      | 21     |            | (clear), (clear, sceneRefId: 5)
38    | main      | 4           | scene      | 23     | 37         | clear
)");
    // The subject also finds other things missing in so small a package, so only mistakes about
    // acceptLevel and follow are kept for the comparison.
    std::vector<std::string> story = mistakesOf({checkJourney});
    std::erase_if(story, [](const std::string& mistake) {
        return mistake.find("acceptLevel") == std::string::npos &&
               mistake.find("follow") == std::string::npos;
    });
    const std::string quests = "data/TB_plotQuest.txt, line ";
    // Quest 34 may lead to 23, since 32 before it led to 22, while 33 has just 31 before it. Quest
    // 38 passes because the second target of 37 is scene 5, which belongs to dungeon 22. Quest 36
    // is a side quest and is not told of here.
    EXPECT_EQ(story,
              (std::vector{quests + "3, row 32, acceptLevel: expected at least 4, from which on 溪 "
                                    "is open, but it is 3",
                           quests + "4, row 33, follow: expected a dungeon that is open by then, "
                                    "but 23 waits for 22, to which no earlier quest leads",
                           quests + "6, row 35, acceptLevel: expected at least 9, from which on 镇 "
                                    "is open, but it is 8"}));
}

TEST_F(TableFilesTest, AGuideTeachesTheKeysThatItsSkillHas) {
    package("TB_armature", "7\n    armature: 7\n    defaultSkill: 1, 1, 1\n");
    package("TB_createRole", "1\n    armatureFight: 7\n    normalattackA: 1\n2 like 1\n");
    package("TB_skilldata", R"(skillId | skillKey | nextSkill | skillIcon
1       | A        | 0, 2      | res/icon/skill/1
2       | AB       |           | res/icon/skill/2
)");
    package("TB_skill_lev", "id | profession | skillDataID\n101 | 1 | 2\n201 | 2 | 2\n");
    package("TB_scene", "5\n");
    package("TB_newGuide", R"(
1
    guideUI: 5
    operateW: 590
    uiTips: guideSkillTips, skills: (1: ((0, 1), 2), 2: ((0, 1), 2))
    endGuideCondition: kind: skill, skill: (1: 2, 2: 2)
2 like 1
    uiTips: guideSkillTips, skills: (1: ((0, 1), 2), 2: ((0, 0), 2))
3 like 1
    uiTips: guideSkillTips, skills: (1: ((0, 1), 2), 2: ((0, 1), 9))
4 like 1
    uiTips: guideSkillTips, skills: (1: ((0, 1), 2))
5 like 1
    endGuideCondition: kind: skill, skill: (1: 1, 2: 2)
6 like 4
    operateW: 1136
7 like 1
    uiTips: guideSkillTips, skills: (1: ((0, 1), 1), 2: ((0, 1), 2))
    endGuideCondition: kind: skill, skill: (1: 1)
)");
    const std::string steps = "data/TB_newGuide.txt, line ";
    // One mistake for each of the rows 2 to 5. Row 6 lacks profession 2 just as row 4 does, but
    // with an operateW of 1136 in place of 590 it is accepted.
    EXPECT_EQ(mistakesOf({checkGuides}),
              (std::vector{steps + "8, row 2, uiTips: expected the keys of 2, AB, but they are AA",
                           steps + "10, row 3, uiTips: expected the icon of a skill that has keys, "
                                   "but 9 is none",
                           steps + "12, row 4, uiTips: expected a skill for each profession, to be "
                                   "shown in its frame, but there is none for 2",
                           steps + "14, row 5, endGuideCondition: expected 2, the skill that it "
                                   "teaches, but it is 1"}));
}

// A step needs an end if another follows. Step 1 has a position and step 2 a button to press,
// while step 3 merely waits for monsters to load and step 4 says never. Step 5 says never too, but
// nothing comes after it.
TEST_F(TableFilesTest, AStepOfAGuideEndsBeforeTheNextComes) {
    package("TB_scene", "5\n");
    package("TB_newGuideCondition",
            "1\n    conditionType: scene\n    firstGuideId: 1\n    firstGuideUI: 5\n");
    package("TB_newGuide", R"(
id | conditionId | guideUI | nextStepId | enterFlag | endGuideCondition | uiTips
1  | 1           | 5       | 2          |           | position, 620     |
2  | 1           | 5       | 3          |           |                   | guideButtonTips, -3
3  | 1           | 5       | 4          |           |                   | isloadMonster, 0
4  | 1           | 5       | 5          |           | never             |
5  | 1           | 5       |            | last      | never             |
)");
    // Makes the full text for one step. The empty first line and the head put step n on line n +
    // 2.
    const auto told = [](int line, int step) {
        return "data/TB_newGuide.txt, line " + std::to_string(line) + ", row " +
               std::to_string(step) + ", endGuideCondition: expected what ends it, since another " +
               "step follows, but nothing does";
    };
    EXPECT_EQ(mistakesOf({checkGuides}), (std::vector{told(5, 3), told(6, 4)}));
}

// A download that is well formed can still lack rows. What other tables need decides whether it is
// taken.
TEST_F(TableFilesTest, AnUpdateThatIsEmptyOrCutShortIsRefused) {
    package("TB_armature", "7\n8\n");
    package("TB_npc", "1\n    armature: 8\n");
    package("TB_faq", "1\n");
    package("TB_barrage", "180200011\n");
    // Leaves out 8, which the packaged npc still wears, so the two packaged rows stay.
    download("TB_armature", "7\n");
    download("TB_faq", "\n");
    download("TB_barrage", "\n");
    const Tables tables(files());
    EXPECT_EQ(tables.TB_armature.size(), 2u);
    EXPECT_EQ(tables.TB_faq.size(), 1u);
    EXPECT_EQ(tables.TB_barrage.size(), 0u) << "a fight needs no talk";

    // With this the npc no longer needs 8, and the download of TB_armature that was refused above
    // is now taken along with it.
    download("TB_npc", "1\n    armature: 7\n");
    EXPECT_EQ(Tables(files()).TB_armature.size(), 1u) << "together they are right";
}

// No other table refers to the doors, so a missing row would not be noticed through references.
// The end mark has to show it.
TEST_F(TableFilesTest, ACutIsNoticedAlsoWhereNoOtherTableMissesARow) {
    package("TB_door", "1\n    describe: one\n2\n    describe: two\n");
    // Writes the text without adding an end mark and returns the descriptions in the order of the
    // ids as one string.
    const auto doorsAfter = [this](const std::string& update) {
        downloadFile("TB_door", update);
        const Tables tables(files());
        std::string doors;
        for (const auto* door : tables.TB_door.byId()) doors += door->describe + ";";
        return doors;
    };
    const std::string newer =
        "1\n    describe: new\n2\n    describe: two\n3\n    describe: three\n# end";
    // Tries each beginning of the text, from nothing up to one byte short of the whole. That
    // includes cuts between two rows, where what is left would read as a complete table, and cuts
    // inside the mark itself.
    for (std::size_t size = 0; size < newer.size(); ++size) {
        EXPECT_EQ(doorsAfter(newer.substr(0, size)), "one;two;") << size;
    }
    // The mark is enough without a line break behind it.
    EXPECT_EQ(doorsAfter(newer), "new;two;three;");
    // Line ends of the other kind do not hide the mark, and with the mark in place row 2 may be
    // missing.
    EXPECT_EQ(doorsAfter("1\r\n    describe: new\r\n# end\r\n"), "new;")
        << "rows may be taken away";
}

// Uses the packaged table byte for byte as a download, so it has to carry the end mark itself.
// More than one row proves that it replaced the small table.
TEST_F(TableFilesTest, ATableOfTheKitchenIsTakenAsAnUpdate) {
    package("TB_faq", "1\n");
    downloadFile("TB_faq", engine::readWhole(PACKAGE_FOLDER "/data/TB_faq.txt"));
    EXPECT_GT(Tables(files()).TB_faq.size(), 1u);
}

// Plants one mistake or more for each of several subjects, all in values that can be read on their
// own.
TEST_F(TableFilesTest, CheckFindsWhatFormsCannotSay) {
    package("TB_sound", "1\n    path: res/sound/none.ogg\n");
    package("TB_faq", "1\n2\n4\n");
    package("TB_gift", "1\n    introduction: 400000\n2\n    introduction: 500000\n");
    package("TB_armature", "7\n    armature: 7\n");
    package("TB_npc", "1\n    armature: 8\n");
    package("TB_player_lev", "10001033\n    lv: 33\n    profession: 1\n");
    package("TB_createRole", "1\n");
    package("TB_plotQuest", "16000001\n16000002\n    preQuestId: 16000001\n");
    package("SkillsData",
            "7\n    hit1_7: roleAttr: (action: hit1, 5: (-10, 0.1), 6: (-10, 0.1))\n"
            "    hit2_7: roleAttr: (action: hit2)\n");
    // Frame 5 has the event movestart and frame 7 has it joined with addbuff=71, while the skill
    // also lists a way for frame 6. The third part of an event says where it was written, and that
    // place is what the mistake about the buff names.
    figures(R"([{"id": "7", "movements": {"hit1": {"frames": 9, "events": [[5, "movestart"],
        [7, "movestart_addbuff=71", "art/figure/a.rig:3"]]}}}])");
    // Question 4 follows on 2, so 3 is missing. The chances 400000 and 500000 make 900000 and not
    // a million; profession 1 and level 33 come from the only row of TB_player_lev. The second
    // quest names the first as its preQuestId, but the first does not name it back.
    expectMistakes(
        {checkRows, checkNamedThings, checkChances, checkSkills, checkQuests},
        {"data/TB_sound.txt, line 2, row 1, path: expected a file that is there, but there is no "
         "res/sound/none.ogg",
         "data/TB_npc.txt, line 2, row 1, armature: expected a row of TB_armature, but there is no "
         "8",
         "data/TB_faq.txt, line 3, row 4, id: expected every id from 1 on once, but 3 is missing "
         "before it",
         "data/TB_gift.txt, line 4, row 2, introduction: expected chances in box 0 that make a "
         "million, but they make 900000 for profession 1 at level 33",
         "data/TB_plotQuest.txt, line 1, row 16000001, nextQuestId: expected 16000002, whose "
         "preQuestId it is, but there is none",
         "data/SkillsData.txt, line 2, row 7, hit1_7: expected ways from a frame with the event "
         "movestart, but frame 6 of hit1 has none",
         "data/SkillsData.txt, line 3, row 7, hit2_7: expected a movement of 7, but it has no "
         "hit2",
         "art/figure/a.rig:3: expected a row of TB_Buff, but there is no 71"});
}

// Figure 8 takes the skills of 7 over unchanged, and that does not count as a second one. Figure 9
// gives hit1_7 another movement, so the name would mean two things. Its figure does have hit2,
// which leaves this as the sole mistake.
TEST_F(TableFilesTest, AFigureMayBeLikeAnotherButNotChangeItsSkills) {
    package("SkillsData",
            "7\n    hit1_7: roleAttr: (action: hit1)\n"
            "8 like 7\n"
            "9 like 7\n    hit1_7: roleAttr: (action: hit2)\n");
    figures(R"([{"id": "7", "movements": {"hit1": {"frames": 9}}},
        {"id": "8", "movements": {"hit1": {"frames": 9}}},
        {"id": "9", "movements": {"hit2": {"frames": 9}}}])");
    EXPECT_EQ(mistakesOf({checkSkills}),
              std::vector<std::string>{"data/SkillsData.txt, line 5, row 9, hit1_7: expected every "
                                       "skill once, but it stands twice"});
}

// Where a number is lower than the one before it, either of the two may be wrong, and the numbers
// around them decide. In 20, 30, 4, 50 the rest rises without the 4; in 20, 300, 40, 50 it rises
// without the 300. At the end of the list the last number is blamed.
TEST_F(TableFilesTest, OfTwoNumbersThatFallTheWrongOneIsTold) {
    const std::string place = "data/TB_todaytargetar.txt, line ";
    const struct {
        const char* boxes;
        std::string told;
    } cases[] = {{"1 | 20\n2 | 30\n3 | 4\n4 | 50\n",
                  "4, row 3, active_point: expected at least 30, as the row before has, but it is "
                  "4"},
                 {"1 | 20\n2 | 300\n3 | 40\n4 | 50\n",
                  "3, row 2, active_point: expected at most 40, as the next row has, but it is "
                  "300"},
                 {"1 | 20\n2 | 30\n3 | 4\n",
                  "4, row 3, active_point: expected at least 30, as the row before has, but it is "
                  "4"}};
    // Each round writes the table anew, and the whole result has to be that one mistake.
    for (const auto& [boxes, told] : cases) {
        package("TB_todaytargetar", "id | active_point\n" + std::string(boxes));
        EXPECT_EQ(mistakesOf({checkRises}), std::vector<std::string>{place + told});
    }
}

// The heroes' own numbers set the limits. At level 2 a hero has 1000 maxHp, and attacks may go
// from 10 to 1000; the limit of 50000 for dropExp is the difference between an up_exp of 50100 and
// 100.
TEST_F(TableFilesTest, NumbersOfAnotherSizeAreTold) {
    package("TB_player_lev", R"(id | profession | lv | up_exp | maxHp
10001001 | 1 | 1 | 100   | 100
10001002 | 1 | 2 | 50100 | 1000
)");
    package("TB_equipment", "15000001\n    lv: 1\n");
    package("TB_drop", "1\n    dropRefId: 5\n    itemRefIds: 15000001|1\n");
    package("TB_monster",
            R"(mosterId | mosterLevel | physicalAttack | magicAttack | dropExp | dropRefId
1 | 2  | 10 | 300  | 25    | 5
2 | 2  | 0  | 0    | 0     |
3 | 2  | 9  | 3000 | 60000 |
4 | 2  | 50 | 50   | 24    |
)");
    package("TB_recharge", "number | price | amount\n1 | 6 | 60\n2 | 30 | 200\n3 | 68 | 68\n");
    package("TB_worldboss", "1\n    edtime: 1, 0\n");
    package("TB_worldbossServer",
            "1\n    wid: 1\n    boss_awards: (money, 1, 10, 200), (money, 12, 100, 80)\n");
    const std::string monsters = "data/TB_monster.txt, line ";
    // Monster 1 stands exactly on the lower limits with 10 and 25 and passes. Monster 2 has 0
    // everywhere, which is not told of either. Monster 4 misses the limit of 25 by one.
    EXPECT_EQ(
        mistakesOf({checkCurve}),
        (std::vector{
            monsters + "4, row 3, physicalAttack: expected a number from 10 to 1000 for level "
                       "2, but it is 9",
            monsters + "4, row 3, magicAttack: expected a number from 10 to 1000 for level 2, "
                       "but it is 3000",
            monsters + "4, row 3, dropExp: expected a number from 25 to 50000 for level 2, but "
                       "it is 60000",
            monsters + "5, row 4, dropExp: expected a number from 25 to 50000 for level 2, but "
                       "it is 24"}));
    // For one yuan the rows give 10, about 6.7 and 1 ingots: the second is more than half of the
    // first, the third less than half of the second. The awards for bosses go up to place 10 and
    // then from 12 on, which leaves place 11 without money.
    expectMistakes({checkActivities, checkWorldBosses},
                   {"data/TB_recharge.txt, line 4, row 3, amount: expected at least half as many "
                    "ingots for a yuan as the row before has, but there are fewer",
                    "data/TB_worldbossServer.txt, line 3, row 1, boss_awards: expected money for "
                    "places from 11 on, but it begins with 12 and ends with 100"});
}

// A band has to begin one after the end of the band before. Behind 1 to 3 comes 4, so a 3
// overlaps; behind 9 comes 10, so an 11 leaves a gap.
TEST_F(TableFilesTest, BandsOfRanksFollowEachOther) {
    package("TB_arena_ereward", "id | minRank | maxRank\n1 | 1 | 3\n2 | 3 | 9\n3 | 11 | 20\n");
    const std::string place = "data/TB_arena_ereward.txt, line ";
    expectMistakes({checkRows},
                   {(place + "3, row 2, minRank: expected to begin with 4, where the row before "
                             "ends, but it begins with 3")
                        .c_str(),
                    (place + "4, row 3, minRank: expected to begin with 10, where the row before "
                             "ends, but it begins with 11")
                        .c_str()});
}

// Each row has numbers and names that can be read but do not suit its aiClass, its figure or each
// other.
TEST_F(TableFilesTest, CheckFindsRowsThatMakeNoMind) {
    package("TB_armature", "7\n    armature: 7\n");
    package("TB_monster", R"(
mosterId | armature | aiClass         | alertType | skillIds | fleeChance    | stayChanceAfterAttack | fleeChanceAfterAttack | deadCallMoster
1        | 7        | AiMonsterCommon | sleep     | 404      | 0.5, 0.3, 0.3 | 0.6                   | 0.5                   |
2        | 7        | AiStand         | patrol    |          |               |                       |                       | (1, 1, 0)
3        | 7        | AiSpreadFairy   | stand     |          |               |                       |                       |
4        | 7        | AiCoffin        | stand     |          |               |                       |                       |
)");
    figures(R"([{"id": "7", "movements": {"stand": {"frames": 9}}}])");
    const std::string first = "data/TB_monster.txt, line 3, row 1, ";
    // Chances that exclude each other are added up: 0.5 + 0.3 + 0.3 makes 1.1, and so does 0.6 +
    // 0.5 over two fields. The figure has just the movement stand, so monster 1 cannot sleep.
    expectMistakes(
        {checkFighters},
        {(first + "skillIds: expected rows of TB_skilldata, but there is no 404").c_str(),
         (first + "fleeChance: expected chances from 0 to 1, but they make 1.1").c_str(),
         (first + "fleeChanceAfterAttack: expected chances from 0 to 1, together with "
                  "stayChanceAfterAttack, but they make 1.1")
             .c_str(),
         (first + "alertType: expected a movement of 7 to sleep in, but it has no fun1").c_str(),
         "data/TB_monster.txt, line 4, row 2, alertType: expected sleep or stand, as AiStand does, "
         "but it is patrol",
         "data/TB_monster.txt, line 4, row 2, deadCallMoster: expected an aiClass that leaves them "
         "behind, but it is AiStand",
         "data/TB_monster.txt, line 5, row 3, skillIds: expected a skill whose skillBehaveType is "
         "position, for AiSpreadFairy, but there is none",
         "data/TB_monster.txt, line 6, row 4, alwaysCallMoster: expected monsters at an interval "
         "of "
         "0 or more, for AiCoffin, but there are none"});
}

// Crosses several tables with wrong references, among them a skill of figure 7 for a monster that
// looks like 8.
TEST_F(TableFilesTest, CheckFindsWhatWouldOnlyShowInAFight) {
    package("ActionBoxData", "");
    package("TB_armature", "7\n    armature: 7\n8\n    armature: 8\n");
    package("SkillsData",
            "7\n    hit1_7: roleAttr: (action: hit1), 8: (startFrame: 1, id: 0042)\n");
    package("TB_skilldata", "7_1\n    name: hit1_7\n");
    package("TB_monster",
            "1\n    armature: 8\n    skillIds: 7_1\n    dropRefId: 5\n"
            "2\n    armature: 8\n    aiClass: AiClever\n");
    package("TB_drop", "1\n    dropRefId: 4\n    itemRefIds: 99|1\n");
    package("TB_dropItemBehavior", "gold\n    selfArmatureRes: res/none.png\n");
    package("TB_turn_card", "1\n    item_id: 99\n");
    figures(R"([{"id": "7", "movements": {"hit1": {"frames": 9}}}])");
    MonsterRow clever;
    clever.aiClass = "AiClever";
    // Takes the reason from mindMistakes itself, so the test does not repeat its wording. What it
    // checks is that checkFighters passes this text on with the right file, line and row. If there
    // were no mistake, at would throw.
    const std::string noMind =
        "data/TB_monster.txt, line 7, row 2, " + mindMistakes(clever, Tables(files())).at(0).text();
    // A table without rows is told whether its file is empty, as ActionBoxData, or was not written
    // at all, as TB_VIP. The id 0042 in a skill stands for row 25000042 of TB_flyprop. Monster 1
    // asks for the drops 5, while the only row has 4.
    expectMistakes(
        {checkRows, checkNamedThings, checkChances, checkSkills, checkFighters, checkDrops},
        {"data/ActionBoxData.txt: expected rows, but there are none",
         "data/TB_VIP.txt: expected rows, but there are none",
         "data/SkillsData.txt, line 2, row 7, hit1_7: expected a row of TB_flyprop for id, but "
         "there "
         "is no 25000042",
         "data/TB_monster.txt, line 2, row 1, armature: expected a figure with a body to be hit, "
         "but 8 has none",
         "data/TB_monster.txt, line 3, row 1, skillIds: expected skills of 8, but 7_1 is one of "
         "another figure",
         noMind.c_str(),
         "data/TB_monster.txt, line 4, row 1, dropRefId: expected a row of TB_drop.dropRefId, but "
         "there is no 5",
         "data/TB_drop.txt, line 3, row 1, itemRefIds: expected an item, a piece of equipment or a "
         "soul, but there is no 99",
         "data/TB_dropItemBehavior.txt, line 2, row gold, selfArmatureRes: expected a picture or a "
         "movement of a figure, but there is no res/none.png",
         "data/TB_turn_card.txt, line 2, row 1, item_id: expected a currency from 1 to 4 or an "
         "item, but there is no 99"});
}

// Row 2 has an earlier day than row 1, which is allowed, and row 3 has the same day for another
// sign_type. Only row 4 repeats both the day and the type of row 2.
TEST_F(TableFilesTest, BoxForAnEarlierDayMayComeLater) {
    package("TB_sign", R"(
id | sign_type   | day_num
1  | accumulated | 25
2  | accumulated | 5
3  | continuous  | 5
4  | accumulated | 5
)");
    EXPECT_EQ(mistakesOf({checkActivities}),
              std::vector<std::string>{"data/TB_sign.txt, line 6, row 4, day_num: expected a day "
                                       "without a box of this sign_type, but there is one for 5"});
}

// Holds what the rows say of a blow against the boxes and events of the movement that carries it
// out.
TEST_F(TableFilesTest, CheckHoldsBlowsAgainstTheirMovements) {
    package("TB_armature", "7\n    armature: 7\n");
    // Stands in the frames 6 and 7 of cut, so a skill without a perDamageCount would hit in both.
    const std::string box = "(0, 0, 9, 9, 1, -4, 4, fly)";
    package("ActionBoxData", "7\n    cut: abox: (frames: (6: " + box + ", 7: " + box + "))\n");
    package("SkillsData", R"(
7
    cut_7: roleAttr: (action: cut), 7: (action: stand, id: 0001)
    stand_7: roleAttr: (action: stand)
)");
    package("TB_flyprop", "25000001\n    isCanBeHit: 1\n");
    package("TB_skilldata", R"(
skillId | name    | hurt_number | supportHitback
1       | cut_7   | 1           | 2
2       | stand_7 | 0           | 1
1006001 | cut_7   | 0           |
1006011 | cut_7   | 0           |
)");
    // The single event name hitback_pause counts as hitback and as pause, so the supportHitback of
    // skill 1 is in order. The pause comes in frame 2, before the boxes in 6 and 7, so 1006001 has
    // no blow ahead of it.
    figures(R"([{"id": "7", "movements": {"stand": {"frames": 9, "loop": true},
                 "cut": {"frames": 9, "events": [[2, "hitback_pause"]]}}}])");
    const std::string skills = "data/TB_skilldata.txt, line ";
    const std::string props = "data/TB_flyprop.txt, line ";
    // The id 0001 inside cut_7 leads to prop 25000001, which flies as figure 7 in its movement
    // stand. That movement has neither a box to strike with nor a body to be hit.
    expectMistakes(
        {checkBlows},
        {(skills + "3, row 1, perDamageCount: expected a number of hits, 0 for one in each frame, "
                   "but it would hit in each of 2 frames")
             .c_str(),
         (skills + "4, row 2, time: expected a time to end after, since its movement loops, but "
                   "there is none")
             .c_str(),
         (skills + "4, row 2, supportHitback: expected a movement with an event hitback, but stand "
                   "has none")
             .c_str(),
         (props + "1, row 25000001: expected a figure that strikes, but 7 does not in stand")
             .c_str(),
         (props +
          "2, row 25000001, isCanBeHit: expected a figure with a body to be shot down, but 7 "
          "has none in stand")
             .c_str(),
         (skills +
          "5, row 1006001, name: expected a blow before the event pause, but there is none")
             .c_str(),
         (skills + "5, row 1006001, name: expected its sound, 26030094 of TB_sound, but there is "
                   "none")
             .c_str(),
         (skills +
          "6, row 1006011, name: expected a movement with an event no1 after pause, but it "
          "has none")
             .c_str()});
}

// The box of the lane is the red ground, which reaches 700 points ahead, and the box of run is the
// blow, which reaches 100 points ahead of the figure.
TEST_F(TableFilesTest, ABlowStaysOnTheGroundThatItMarks) {
    package("TB_armature", "7\n13030501\n");
    package("ActionBoxData", R"(
7
    run: abox: (frames: (30: (-100, 0, 200, 90, 1, -40, 40, fell)))
13030501
    lane: bbox: (frames: (9: (-700, -50, 720, 100, 1, -14, 14, normal)))
)");
    package("SkillsData", R"(
7
    charge_7: roleAttr: (action: run, 9: (-500, 0.5)), 13030501: (action: lane, isEffect: 1)
    hurl_7: roleAttr: (action: stand), 13030501: (action: lane, isEffect: 1), 7: (action: run, xDistance: -600, id: 0001)
)");
    package("TB_flyprop", "25000001\n");
    package("TB_skilldata", "skillId | name\n1 | charge_7\n2 | hurl_7\n");
    package("TB_monster", R"(
mosterId | armature | skillIds | modelScale
1        | 7        | 1        | 0
2        | 7        | 2        | 0
3        | 7        | 1        | 80
)");
    // The prop flies 600 points and strikes 100 further; with 45 more that is 745. At a modelScale
    // of 80 the ground shrinks to 560 and the blow to 80, but the way of 500 does not shrink, so
    // 500 + 80 + 45 makes 625. At full size the same charge reaches 645 and stays within 700.
    EXPECT_EQ(mistakesOf({checkMarks}),
              (std::vector<std::string>{
                  "data/SkillsData.txt, line 4, row 7, hurl_7: expected red ground as far as the "
                  "blow reaches, 745 points ahead, but it ends after 700",
                  "data/SkillsData.txt, line 3, row 7, charge_7: expected red ground as far as the "
                  "blow reaches, 625 points ahead, but it ends after 560"}));
}

// Skill 1 leads on to 2 and 3 by its keys, and 2 and 6 name each other as nextPart, so the check
// has to cope with a circle.
TEST_F(TableFilesTest, CheckFollowsTheKeysAndHoldsTheBookAgainstTheSkills) {
    package("TB_armature", "7\n    armature: 7\n    defaultSkill: 1, 1, 1\n");
    package("TB_createRole", "1\n    armatureFight: 7\n");
    package("SkillsData", "7\n    cut_7: roleAttr: (action: cut)\n");
    package("TB_skilldata", R"(
skillId | name  | skillKey | nextSkill | nextPart | Section | hurt_number | perDamageCount | skillCDTime
1       | cut_7 | A        | 2, 3      |          |         | 1           | 1              | 0
2       | cut_7 | AA       |           | 6        | 2       | 0.5         | 3              | 4
3       | cut_7 | AB       |           |          |         | 1           | 1              | 0
4       | cut_7 | A+X      |           |          |         | 1           | 1              | 0
5       | cut_7 |          |           |          |         | 1           | 1              | 0
6       | cut_7 |          |           | 2        |         | 1           | 1              | 0
7       | cut_7 | B        |           |          |         | 1           | 0              | 0
)");
    package("TB_skill_lev",
            "101\n    profession: 1\n    skillDataID: 2\n    hurtRatio: 1.2\n    expense: 5\n"
            "    skillTxt: 伤害250%\n"
            "201\n    profession: 1\n    skillDataID: 7\n    skillTxt: 一直转到停下为止\n");
    package("TB_skill_lev_armature", "1\n    skillDataID: 2\n");
    const std::string skills = "data/TB_skilldata.txt, line ";
    const std::string book = "data/TB_skill_lev.txt, line ";
    // The percentage is the sum over all blows times the hurtRatio: skill 2 hits 3 times for 0.5
    // and its part 6 once for 1, which makes 2.5, and 2.5 times 1.2 is 300%. Skill 6 has no keys
    // but is reached through 2, while nothing leads to 5. Skill 3 does follow from 1, but the book
    // does not teach it.
    expectMistakes(
        {checkCombos, checkSkillBook},
        {(skills + "4, row 2, Section: expected the blow of each of its keys: 1, 2, but it is 2")
             .c_str(),
         (skills +
          "5, row 3, skillKey: expected keys that lead to it, by a nextSkill and a seat or "
          "a place among the normal attacks, but no row of TB_skill_lev teaches it")
             .c_str(),
         (skills + "6, row 4, skillKey: expected keys out of A, B and C, but it is A+X").c_str(),
         (skills +
          "7, row 5, skillKey: expected keys that start it, or another blow that leads to it, but "
          "nobody can reach it")
             .c_str(),
         (book + "1, row 101, CD_time: expected 4, as skill 2 has, but it is 0").c_str(),
         (book + "5, row 101, expense: expected 0, as skill 2 has, but it is 5").c_str(),
         (book + "6, row 101, skillTxt: expected 伤害300%, as skill 2 has, but it is 伤害250%")
             .c_str(),
         "data/TB_skill_lev_armature.txt, line 2, row 1, skillDataID: expected all blows of the "
         "skill, but 6 is missing"});
    // Skill 7 has a perDamageCount of 0, one hit in each frame, so no percentage can be expected
    // of its text.
    for (const std::string& mistake : mistakesOf({checkSkillBook})) {
        EXPECT_EQ(mistake.find("row 201, skillTxt"), std::string::npos)
            << "its movement says how often it hits";
    }
}

// A place cannot be turned into a tile when the tiles have no width. The check has to tell that
// and come back, although a scene and an npc refer to this ground.
TEST_F(TableFilesTest, CheckSurvivesGroundWithoutTiles) {
    package("ScenesGridAndDistributeData", "7\n    gridWidth: 0\n");
    package("TB_scene", "7\n");
    package("TB_npc", "1\n    sceneId: 7\n");
    expectMistakes(
        {checkPlaces},
        {"data/ScenesGridAndDistributeData.txt, line 2, row 7, gridWidth: expected tiles with a "
         "width and a height, but they are 0 by 20"});
}

// Tables is not const here, because trimming takes rows out of it.
TEST_F(TableFilesTest, TrimmingKeepsCalledMonstersOneLevelDeep) {
    package("TB_monster",
            "1\n    deadCallMoster: (2, 1, 0), (3, 1, 0)\n2\n    alwaysCallMoster: 4, 1, 1, "
            "0\n3\n4\n5\n");
    package("ScenesGridAndDistributeData", "7\n    mapId: 70\n8\n    mapId: 80\n");
    const engine::Files from = files();
    Tables tables(from);
    OptimizeTBData kept(tables, from);
    // Keeps 1 and the monsters that it calls, 2 and 3. Monster 4 is called by 2 and not by 1, so
    // it goes. The id 99 has no row and does no harm.
    kept.monsterData({1, 99}, true);
    EXPECT_TRUE(kept.monster(1) && kept.monster(2) && kept.monster(3));
    // The last part shows that the row of monster 1 is no longer in the table itself.
    EXPECT_FALSE(kept.monster(4) || kept.monster(5) || tables.TB_monster.find(1));
    // Without trimming, a lookup gives the same row as the table.
    kept.monsterData({}, false);
    EXPECT_EQ(kept.monster(5), tables.TB_monster.find(5));
    // A second scene takes the place of the first, so 7 is gone once 8 is asked for.
    kept.sceneData(7);
    kept.sceneData(8);
    EXPECT_EQ(kept.scene(7), nullptr);
    EXPECT_EQ(kept.scene(8)->mapId, 80);
}

// The words are read by ids from 1 on, and 3 is missing, so row 4 with "hello" is not reached.
TEST_F(TableFilesTest, ScreeningMasksByteByByteUpToTheFirstGap) {
    package("TB_screening",
            "1\n    screening: \"\", 坏\n2\n    screening: bad\n4\n    screening: hello\n");
    // getScreeningMsg takes no tables and relies on this service, so it has to be provided before
    // the first call. It is cleared at the end, so that later tests in the process do not find
    // these files.
    engine::Services::provide<engine::Files>(std::make_unique<engine::Files>(files()));
    EXPECT_FALSE(getScreeningMsg("hello").found);
    EXPECT_EQ(getScreeningMsg("hello").text, "hello");
    EXPECT_TRUE(getScreeningMsg("a坏b坏bad").found);
    // The Chinese sign has three bytes in UTF-8 and becomes three stars. The last six stars are
    // that sign and "bad", three each.
    EXPECT_EQ(getScreeningMsg("a坏b坏bad").text, "a***b******");
    engine::Services::clear();
}

// Reading does not stop at the first mistake: a word for a number, an unknown type, a bad
// armature, a row that stands twice and a model that does not exist make five.
TEST(TableMistakesTest, TellFileLineRowAndWhatWasExpected) {
    AllTables tables;
    const auto mistakes = tables.TB_monster.read(
        "12001001\n    maxHp: many\n    mosterType: king\n    appearEffectArmature: (1, "
        "2)\n12001001\n12001002 like 7\n");
    ASSERT_EQ(mistakes.size(), 5u);
    EXPECT_EQ(
        mistakes[0],
        "data/TB_monster.txt, line 2, row 12001001, maxHp: expected a number, but found \"many\"");
    EXPECT_NE(mistakes[1].find("normal, elite, boss"), std::string::npos);
    EXPECT_NE(mistakes[3].find("line 5"), std::string::npos);
    EXPECT_EQ(tables.TB_monster.size(), 0u) << "a damaged table is refused whole";

    // Common number parsers accept "nan", so its refusal is worth a check.
    EXPECT_FALSE(tables.TB_monster.read("1\n    maxHp: nan\n").empty());
    // A range is written out tile by tile, and this one would make far too many, so it has to be
    // refused beforehand.
    EXPECT_FALSE(tables.ScenesGridAndDistributeData
                     .read("1\n    gridEventData: a: (1_1-999999999_999999999)\n")
                     .empty());

    RowLines lines;
    // proofread also tells of field names that the table does not have, and offers a similar one.
    EXPECT_EQ(tables.TB_sound.proofread("1\n    lopp: 1\n", lines)[0],
              "data/TB_sound.txt, line 2, row 1, lopp: expected a field of this table, perhaps "
              "loop, but it has none of that name");
    EXPECT_EQ(
        tables.TB_monster.proofread("12000001\n    mosterNme: 灰狼\n", lines)[0],
        "data/TB_monster.txt, line 2, row 12000001, mosterNme: expected a field of this table, "
        "perhaps mosterName, but it has none of that name");
    const std::vector<std::string> once = {
        "data/TB_sound.txt, line 1, lopp: expected a field of this table, perhaps loop, but it has "
        "none of that name"};
    EXPECT_EQ(tables.TB_sound.proofread("soundId | lopp | loop\n1 | 1 | 0\n2 | 1 | 1 |\n", lines),
              once);
}

TEST(TableMistakesTest, NameTheLineOfAValueThatGoesOn) {
    const struct {
        const char* value;
        int line;
    } cases[] = {{"(1, 100, 0),\n        (2, 1, 0),\n        (3, 1, 0)", 2},
                 {"(1, 1, 0),\n        (2, one, 0),\n        (3, 1, 0)", 3},
                 {"(1, 1, 0),\n        (2, 1, 0)\n        (3, 1, 0)", 4},
                 {"\n        (1, 1, 0),\n        (2)", 4}};
    // Each case gets tables and lines of its own, so nothing is left over from the case before.
    for (const auto& [value, line] : cases) {
        AllTables tables;
        RowLines lines;
        const auto mistakes = tables.TB_monster.proofread(
            "12000001\n    deadCallMoster: " + std::string(value) + "\n    armature: 1\n", lines);
        ASSERT_EQ(mistakes.size(), 1u) << value;
        EXPECT_NE(mistakes[0].find("line " + std::to_string(line) + ","), std::string::npos)
            << mistakes[0];
    }
}

// Two reasons are kept apart, and each missing model is told once with the number of other rows
// that name it. Row 9 exists but comes too late for 1 and 3, and 404 does not exist for 2, 4 and
// 5. Row 6 builds on 5, which does stand above it, so it is not told of in addition.
TEST(TableMistakesTest, TellOnceOfAModelThatIsNotAbove) {
    AllTables tables;
    EXPECT_EQ(
        tables.TB_sound.read("1 like 9\n2 like 404\n3 like 9\n4 like 404\n5 like 404\n6 like 5\n\n"
                             "soundId | loop\n9 | 1\n"),
        (std::vector<std::string>{
            "data/TB_sound.txt, line 1, row 1: expected a row that stands further up behind "
            "\"like\", but 9 stands further down, here and in 1 more row",
            "data/TB_sound.txt, line 2, row 2: expected a row that stands further up behind "
            "\"like\", but there is no 404, here and in 2 more rows"}));
}

// Brackets give lists their depth, and where there is just one entry a level of them may be left
// out.
TEST(TableReaderTest, GroupsInsideGroups) {
    AllTables tables;
    ASSERT_TRUE(tables.TB_equipment
                    .read("1\n    fuse_material: ((14010001, 14010005), 10), (14010002, 3)\n")
                    .empty());
    const auto& materials = tables.TB_equipment.find(1)->fuse_material;
    // The inner brackets hold two ids that share the count 10. The second material has a single id
    // without brackets of its own.
    EXPECT_EQ(materials[0].ids, (std::vector<int>{14010001, 14010005}));
    EXPECT_EQ(materials[1].count, 3);

    // The outer groups become the first index and the things in them the second. A third number,
    // as in (7, 1, 14020001), becomes the item.
    ASSERT_TRUE(
        tables.TB_activityreward.read("1\n    rewardItem: ((1, 100), (7, 1, 14020001)), ((2, 5))\n")
            .empty());
    EXPECT_EQ(tables.TB_activityreward.find(1)->rewardItem.at(0).at(1).item, 14020001);
    EXPECT_EQ(tables.TB_activityreward.find(1)->rewardItem.at(1).at(0).count, 5);
    // With one level of brackets less, both things land in a single group.
    ASSERT_TRUE(tables.TB_activityreward.read("1\n    rewardItem: (1, 100), (2, 5)\n").empty());
    EXPECT_EQ(tables.TB_activityreward.find(1)->rewardItem.size(), 1u) << "for everybody";
    EXPECT_EQ(tables.TB_activityreward.find(1)->rewardItem.at(0).at(1).count, 5);

    ASSERT_TRUE(tables.ScenesGridAndDistributeData
                    .read("1\n    monsterDistribuiteData: (89_6: (12001001, right), 90_6: "
                          "(12001002, 0)), (1_1: (3, 0))\n"
                          "    gridEventData: notAllowToWalk: (1_1-3_1, 5_2)\n")
                    .empty());
    const auto* scene = tables.ScenesGridAndDistributeData.find(1);
    // The first index is the wave and the key the tile, with the column before the row. The word
    // "right" is read as 1.
    EXPECT_EQ(scene->monsterDistribuiteData.at(0).at({89, 6}).direc, 1);
    // The range 1_1-3_1 becomes its three tiles, followed by the single one.
    EXPECT_EQ(scene->gridEventData.at("notAllowToWalk"),
              (std::vector<GridCell>{{1, 1}, {2, 1}, {3, 1}, {5, 2}}));

    // A lone target needs no brackets and still makes a list of one. The name orderType may be
    // left out when its value comes first.
    ASSERT_TRUE(
        tables.TB_plotQuest
            .read("1\n    target: orderType: kill, monsterRefId: 12, killCount: 5\n"
                  "2\n    target: (kill, monsterRefId: 12), (orderType: arena, pkCount: 2)\n")
            .empty());
    EXPECT_EQ(tables.TB_plotQuest.find(1)->target.at(0).killCount, 5);
    EXPECT_EQ(tables.TB_plotQuest.find(2)->target.at(1).pkCount, 2);
}

// The rows of TB_npc are found by text and those of TB_faq by number, and a key of the other kind
// finds nothing, even with the same digits. inOrder counts from 1 and ends before the missing 3,
// while size counts all three rows.
TEST(TableKeysTest, KeepTheirKindAndStopAtGaps) {
    AllTables tables;
    tables.TB_npc.read("11000921\n");
    tables.TB_faq.read("id | question\n1 | a\n2 | b\n4 | d\n");
    EXPECT_TRUE(tables.TB_npc.has("11000921"));
    EXPECT_FALSE(tables.TB_npc.has(11000921));
    EXPECT_FALSE(tables.TB_faq.has("1"));
    EXPECT_EQ(tables.TB_faq.inOrder().size(), 2u);
    EXPECT_EQ(tables.TB_faq.size(), 3u);
}

// A dynamicName has a fixed form that is taken apart when the table is read. A call does not fit
// that form and is a mistake.
TEST(DropNamesTest, AreReadNotRun) {
    AllTables tables;
    EXPECT_FALSE(
        tables.TB_dropItemBehavior.read("a\n    dynamicName: os.execute(\"rm\")\n").empty());
}

/// The tables of the game itself, which the build has put into the package.
class OwnTablesTest : public testing::Test {
protected:
    // A fatal failure in SetUp keeps the test itself from running, so an unbuilt package gives
    // this message and not a row of confusing ones.
    void SetUp() override { ASSERT_GT(tables.TB_role_state.size(), 0u) << "no package was built"; }

    // Loaded anew for each test, so a test may replace single tables in it.
    Tables tables{engine::Files(PACKAGE_FOLDER)};
};

// Reads each table a second time, because read returns its mistakes. Comparing with an empty list,
// and not asking whether it is empty, prints them when the test fails.
TEST_F(OwnTablesTest, CanAllBeRead) {
    const engine::Files package(PACKAGE_FOLDER);
    for (AnyTable* table : tables.all()) {
        EXPECT_EQ(table->read(package.read(table->path())), std::vector<std::string>())
            << table->name();
    }
}

TEST_F(OwnTablesTest, NameDrops) {
    // Replaces the souls by one with a known name, so that the expected text does not depend on
    // the packaged row.
    tables.TB_soul.read("12010001\n    name: 英雄令\n");
    // The same call serves both kinds of drop: money puts the count 250 into its text, a soul
    // looks its name up by the id.
    EXPECT_EQ(tables.TB_dropItemBehavior.find("money")->dynamicName.compose(tables, 250, 0),
              "250金币");
    EXPECT_EQ(tables.TB_dropItemBehavior.find("soul")->dynamicName.compose(tables, 1, 12010001),
              "魂·英雄令");
    EXPECT_THROW(tables.related("TB_nothing"), engine::Error);
}

// The expected sums come from the packaged rows, so a change of those numbers has to be made here
// too.
TEST_F(OwnTablesTest, StrengthenBySlotAndStep) {
    const step_strengthen_excel gains(tables);
    EXPECT_EQ(gains.step_and_strength(1, 3, 5), 130);
    EXPECT_EQ(gains.step_and_strength(5, 12, 10), 213);
    EXPECT_EQ(gains.step_and_strength(1, 0, 10), 40);
    EXPECT_EQ(gains.step_and_strength(1, 5, 11), 200);
    // A first argument of 9 has no rows behind it, which gives no value at all and not a gain of
    // 0.
    EXPECT_EQ(gains.step_and_strength(9, 1, 1), std::nullopt);
    // Two rows for the same step and position leave open which one holds, so the constructor
    // throws.
    tables.TB_step_strengthen.read("id | step | position\n1 | 4 | 2\n2 | 4 | 2\n");
    EXPECT_THROW(step_strengthen_excel{tables}, engine::Error);
}

// The first number of an entry is the profession, and 0 is for everyone. For profession 2 the
// first and the last entry remain, in their order.
TEST_F(OwnTablesTest, GiveItemsByProfession) {
    const auto own = itemsFor(2, {{0, 14020261, 1}, {1, 15090001, 1}, {2, 15090321, 1}});
    ASSERT_EQ(own.size(), 2u);
    EXPECT_EQ(own[1].id, 15090321);

    GiftRow gift;
    gift.lowLevel = 10;
    gift.highLevel = 20;
    gift.profession = 2;
    // The lower limit of 10 belongs to the range. A gift with nothing set is for any profession,
    // here even at level 130.
    EXPECT_TRUE(isGiftFor(gift, 2, 10) && isGiftFor({}, 1, 130));
    // Fails once by the profession and once by the level, which is one above the upper limit of
    // 20.
    EXPECT_FALSE(isGiftFor(gift, 1, 10) || isGiftFor(gift, 2, 21));
}

}  // namespace

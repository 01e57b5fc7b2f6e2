/*
 * Checks the helpers for lists held in tables, for mixing and joining vectors, and for turning a
 * folder's JSON files into table text that can be read back.
 */
#include <gtest/gtest.h>

#include "engine/file/Files.h"
#include "src/base/TableFiles.h"
#include "src/base/TableHelpers.h"
#include "src/base/TableText.h"
#include "tests/support/TempFolder.h"

namespace game {

using engine::Value;

TEST(TableHelpersTest, ListsEndAtTheirFirstGap) {
    // Key 3 is missing, so the list ends after 2 and the value under key 4 is not part of it.
    const Value list = Value::table({{1, 1}, {2, 2}, {4, 4}});
    EXPECT_TRUE(isExistInTable(list, 2));
    EXPECT_FALSE(isExistInTable(list, 4));
    EXPECT_EQ(getArrayByArrayTables({list, Value::list({"a"})}), Value::list({1, 2, "a"}));
}

TEST(TableHelpersTest, ScalesFramesWhereverTheyStand) {
    EXPECT_EQ(formatFrameTimeAbout(5), Value(0.5));
    EXPECT_EQ(formatFrameTimeAbout(Value::list({10, 20})), Value::list({1, 2}));
    // Frame counts are divided by 10 at any depth shown here, and a text beside a number is kept.
    // A list with nothing but a text gives nothing.
    EXPECT_EQ(formatFrameTimeAbout(Value::list({Value::list({10, "a"})})),
              Value::list({Value::list({1, "a"})}));
    EXPECT_TRUE(formatFrameTimeAbout(Value::list({"x"})).isNothing());
}

TEST(TableHelpersTest, MixingLosesNothing) {
    std::vector<int> list = {1, 2, 3, 4, 5, 6, 7, 8};
    messATable(list);
    // The mixed order is random, so it is sorted before comparing.
    std::sort(list.begin(), list.end());
    EXPECT_EQ(list, (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8}));
    tableConcatTable(list, {8, 9, 9});
    // 8 is already there and 9 is added once, so 8 values become 9.
    EXPECT_EQ(list.size(), 9u);
    engine::Services::clear();
}

TEST(TableHelpersTest, JsonFilesBecomeTableText) {
    const TempFolder folder;
    // A folder with .json inside its name must not be taken for a file to convert.
    std::filesystem::create_directories(folder / "inner.json.d");
    folder.write("map_1.json", R"({"layers": [{"tag": 2}]})");
    folder.write("notes.txt", "not a table");
    replaceAllJsonToTableString(folder);
    const std::string text = engine::readWhole(folder / "map_1.table");
    EXPECT_EQ(convertStringToTable(text)["layers"][1]["tag"].whole(), 2);
    // The JSON source stays beside the new table file, and notes.txt is untouched.
    EXPECT_EQ(dir(folder, DIR_FILE).size(), 3u);
    EXPECT_EQ(dir(folder, DIR_DIRECTIORY).size(), 1u);
}

}  // namespace game

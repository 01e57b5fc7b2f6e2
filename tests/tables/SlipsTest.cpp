#include <gtest/gtest.h>

#include <algorithm>
#include <regex>

#include "engine/file/Files.h"
#include "src/tables/check/ContentCheck.h"
#include "tests/support/TempFolder.h"

using namespace game;

namespace {

/// A slip of the pen in the game's own tables, and what the designer is told of it.
struct Slip {
    const char* table;
    /// The row in which a field is written anew; without a field it is a new row.
    const char* row;
    const char* field;
    const char* value;
    /// ".txt, row 3, price: expected ..., but ..."
    const char* told;
};

class SlipsTest : public testing::Test {
protected:
    /// Makes all the slips at once. Each is told, and nothing else.
    void expectToldOf(const std::vector<Slip>& slips) const {
        const TempFolder folder;
        std::vector<std::string> expected;
        std::map<std::string, std::string> tables;
        for (const Slip& slip : slips) {
            std::string& text = tables[slip.table];
            if (text.empty())
                text =
                    engine::readWhole(PACKAGE_FOLDER "/data/" + std::string(slip.table) + ".txt");
            make(text, slip);
            expected.push_back("data/" + std::string(slip.told));
        }
        for (const auto& [table, text] : tables)
            folder.write("own/download/data/" + table + ".txt", text);
        std::vector<std::string> found =
            contentMistakes(engine::Files(PACKAGE_FOLDER, folder / "own"));
        for (std::string& mistake : found)
            mistake = std::regex_replace(mistake, std::regex(", line [0-9]+, "), ", ");
        std::ranges::sort(expected);
        std::ranges::sort(found);
        EXPECT_EQ(found, expected);
    }

private:
    static void make(std::string& text, const Slip& slip) {
        const std::string value = slip.value;
        const std::string row = "\n" + std::string(slip.row);
        if (*slip.field == '\0') {
            text.insert(text.rfind("\n# end"), row + "\n" + value);
            return;
        }
        const std::size_t begin = std::min(text.find(row + "\n"), text.find(row + " like "));
        const std::size_t next = text.find("\n\n", begin);
        const std::string field = "\n    " + std::string(slip.field) + ": ";
        const std::size_t at = text.find(field, begin);
        ASSERT_TRUE(begin != std::string::npos && at < next) << row << field;
        std::size_t end = text.find('\n', at + 1);
        while (text.compare(end, 9, "\n        ") == 0) end = text.find('\n', end + 1);
        text.replace(at + field.size(), end - at - field.size(), value);
    }
};

TEST_F(SlipsTest, OfANumberOrAWordAreToldWhereTheyStand) {
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "", "    mosterLevel: 1300",
          "TB_monster.txt, row 12999001, mosterLevel: expected a number from 1 to 130 (level), but "
          "found 1300"},
         {"TB_monster", "12999002 like 12001001", "", "    attackChance: 85",
          "TB_monster.txt, row 12999002, attackChance: expected a number from 0 to 1 (chance), but "
          "found 85"},
         {"TB_monster", "12999003 like 12001001", "", "    deadCallMoster: (12001001, -2, 0)",
          "TB_monster.txt, row 12999003, deadCallMoster: expected a number from 1 to 20, but found "
          "-2"},
         {"TB_Buff", "70999001 like 30000002", "", "    duration: -5",
          "TB_Buff.txt, row 70999001, duration: expected a number from 0.05 to 600 (seconds), but "
          "found -5"},
         {"TB_hechengdaoju", "14999001", "",
          "    num: 1\n    value: (1, 1), (2, 1), (3, 1), (4, 1), (5, 1), (6, 1)",
          "TB_hechengdaoju.txt, row 14999001, value: expected at most 5 things, but there are 6"},
         {"TB_plotQuest", "16000002", "description", "待补",
          "TB_plotQuest.txt, row 16000002, description: expected words for the players, but found "
          "\"待补\""},
         {"TB_plotQuest", "16000005", "name", "不写字的竹简不写字",
          "TB_plotQuest.txt, row 16000005, name: expected at most 8 letters, for which screens "
          "have "
          "room, but there are 9"},
         {"TB_npc", "11999001 like 11000001", "", "    functionType: 14",
          "TB_npc.txt, row 11999001, functionType: expected one of: none, shop, smithy, pet, "
          "heroBook, arena, "
          "duels, dungeons, skills, bag, ingots, guilds, guild, worldMap, but found 14"},
         {"TB_sound", "26999001", "", "    soundName: 响\n    path: res/sound/swing_1.ogg",
          "TB_sound.txt, row 26999001, probability: expected a number from 0 to 100 (percent), but "
          "there is "
          "none"}});
}

TEST_F(SlipsTest, OfACopiedRowAreToldWhereItShows) {
    expectToldOf({{"TB_player_lev", "10999001 like 10001050", "", "    maxHp: 5000",
                   "TB_player_lev.txt, row 10999001, lv: expected every lv from 0 to 130 once for "
                   "profession 1, but 50 stands twice"},
                  {"TB_soul", "12999001 like 12010001", "", "    name: 没名字的人",
                   "TB_soul.txt, row 12999001, icon: expected words of its own, but row 12010001 "
                   "says the same"}});
}

TEST_F(SlipsTest, OfAnIdAreToldWithTheOneThatWasMeant) {
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "", "    armature: 2000001",
          "TB_monster.txt, row 12999001, armature: expected a row of TB_armature, perhaps "
          "20000001, but there is no 2000001"},
         {"TB_monster", "12999002 like 12001001", "", "    alertAera: 200",
          "TB_monster.txt, row 12999002, alertAera: expected a field of this table or a row "
          "of TB_attribute.key, perhaps alertArea, but there is no alertAera"},
         {"TB_plotQuest", "16000002", "acceptNpc", "11000",
          "TB_plotQuest.txt, row 16000002, acceptNpc: expected a row of TB_npc, but there "
          "is no 11000"}});
}

TEST_F(SlipsTest, OfAFighterOrAPriceAreToldWhereTheyStand) {
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "", "    maxHp: 0",
          "TB_monster.txt, row 12999001, maxHp: expected a number above 0, but there is none"},
         {"TB_monster", "12999002 like 12001001", "", "    skillIds: 1001",
          "TB_monster.txt, row 12999002, skillIds: expected skills of 20000001, but 1001 is one of "
          "another figure"},
         {"TB_skilldata", "20000001_1", "name", "stand",
          "TB_skilldata.txt, row 20000001_1, name: expected a movement that strikes, since "
          "hurt_number is not 0, but "
          "stand touches nobody"}});
    expectToldOf(
        {{"TB_propsItem", "14000002", "sell_money", "90000",
          "TB_shop.txt, row 2101, price: expected at least 90000, for which it can be sold again, "
          "but it is 12000"}});
}

TEST_F(SlipsTest, OnTheWayThroughTheStoryAreToldOnceWhateverLiesBehindThem) {
    expectToldOf(
        {{"TB_gamecharpter", "18000002", "charpterLevelID", "18010005, 18010006, 18010008",
          "TB_gamecharpter.txt, row 18000002, charpterLevelID: expected all dungeons whose "
          "belongChapterId it is, but 18010007 is missing"},
         {"ScenesGridAndDistributeData", "18020003", "doorDistributeData", "",
          "ScenesGridAndDistributeData.txt, row 18020003, doorDistributeData: expected a door to "
          "18020004, where it goes on, but there is none"},
         {"ScenesGridAndDistributeData", "18020002", "monsterDistribuiteData", "",
          "ScenesGridAndDistributeData.txt, row 18020002, monsterDistribuiteData: expected "
          "monsters, "
          "since it is a fight, but there are none"}});
    expectToldOf(
        {{"TB_plotQuest", "16000002", "preQuestId", "16000005",
          "TB_plotQuest.txt, row 16000002, preQuestId: expected something that comes before it, "
          "but "
          "16000005 waits for it"}});
}

TEST_F(SlipsTest, ThatGiveLessThanTheyPromiseAreTold) {
    expectToldOf(
        {{"TB_arena_hreward", "11", "", "    minRank: 10001\n    maxRank: 20000\n    money: 5",
          "TB_arena_hreward.txt, row 10, money: expected at least 5, as the next row has, but it "
          "is "
          "1"},
         {"TB_bag", "12", "", "    b_level: 91\n    e_level: 130\n    slot: 10",
          "TB_bag.txt, row 12, slot: expected at least 96, as the row before has, but it is 10"}});
    expectToldOf(
        {{"TB_recharge", "8", "",
          "    price: 998\n    amount: 998\n    icon: res/icon/recharge/6.png",
          "TB_recharge.txt, row 8, amount: expected as many ingots for a yuan as the row before "
          "has, or more, but there are fewer"},
         {"TB_sign", "11", "",
          "    sign_type: accumulated\n    day_num: 28\n    box_path: "
          "res/icon/item/signbox1.png\n    sign_award: 14110009, 1",
          "TB_sign.txt, row 11, sign_award: expected a box with no less than that of the row "
          "before, but it brings less of 14020106"},
         {"TB_guildblood", "1", "tax_award", "14119103|1",
          "TB_guildblood.txt, row 1, tax_award: expected items or pieces of equipment, but there "
          "is "
          "no 14119103"},
         {"TB_plotQuest", "16000001", "itemReward", "(1, 15090001), (2, 15090001)",
          "TB_plotQuest.txt, row 16000001, itemReward: expected pieces for the profession that "
          "gets "
          "them, but 15090001 is for another"},
         {"TB_gamelevel", "18010001", "first_through", "(15090001, 1)",
          "TB_gamelevel.txt, row 18010001, first_through: expected pieces that every profession "
          "can "
          "wear, but 15090001 is for one alone"},
         {"TB_worldbossServer", "18029031", "boss_awards",
          "(money, 1, 10, 20000), (money, 12, 100, 80)",
          "TB_worldbossServer.txt, row 18029031, boss_awards: expected money for places from 11 "
          "on, "
          "but it begins with 12 and ends with 100"}});
}

TEST_F(SlipsTest, ThatLeadToTheWrongPlaceAreTold) {
    expectToldOf({{"ScenesGridAndDistributeData", "18020001", "monsterDistribuiteData",
                   "(33_9: (12001521, left))",
                   "ScenesGridAndDistributeData.txt, row 18020001, monsterDistribuiteData: "
                   "expected monsters "
                   "of about level 1, from which on it is open, but 12001521 is of level 72"}});
    expectToldOf(
        {{"TB_plotQuest", "16000002", "target",
          "(orderType: clear, sceneRefId: 18020016, count: 1)",
          "TB_plotQuest.txt, row 16000002, target: expected something that is met where the quest "
          "leads, but it is not there"},
         {"TB_npc", "11000002", "position", "760, 195",
          "TB_npc.txt, row 11000002, position: expected a place beside others, but 11000001 stands "
          "there"}});
}

TEST_F(SlipsTest, OutOfTheCurveAreToldWithWhatWouldBeOnIt) {
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "", "    physicalAttack: 90",
          "TB_monster.txt, row 12999001, physicalAttack: expected 32, as its mosterLevel and "
          "mosterStrength ask, but it is 90"},
         {"TB_monster", "12001202", "elusion", "16",
          "TB_monster.txt, row 12001202, elusion: expected at least 114, as its mosterLevel asks, "
          "but it is 16"},
         {"TB_monster", "12001231", "dropRefId", "20000002",
          "TB_monster.txt, row 12001231, dropRefId: expected gear that heroes of its level still "
          "wear, but the newest is for level 20"},
         {"TB_plotQuest", "16000001", "exp", "60",
          "TB_plotQuest.txt, row 16000002, acceptLevel: expected a level that the main quests "
          "before it and their dungeons lead to, but 400 experience are missing to 2"}});
}

}  // namespace

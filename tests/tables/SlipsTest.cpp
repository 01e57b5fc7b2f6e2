/*
 * Adds rows to the game's own tables and checks that the content check tells exactly the mistakes
 * in them, word for word, and nothing of rows that are right. The tests are lists of rows; the
 * fixture writes them into copies of the tables, has contentMistakes read the package together
 * with the folder of those copies, and compares. Rows of one call are read together, so they may
 * name, lend to or spoil one another, and some stand there only so that another row has what it
 * needs. Each call starts again from the package's tables, so an id may come back in the next call
 * as something else.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <regex>

#include "engine/file/Files.h"
#include "tests/support/TempFolder.h"
#include "tools/check/ContentCheck.h"

using namespace game;

namespace {

/// A row that the test adds to the game's own tables, with a slip of the pen, and what the designer
/// is told of it. What it is `like` only lends it what doesn't matter here.
struct Row {
    // Also gives the file: TB_npc stands for data/TB_npc.txt, with which everything told of its
    // rows begins.
    const char* table;
    /// "12999001 like 12001001"
    const char* id;
    /// Its lines; a line behind the first is set in by the test.
    const char* fields;
    /// "row 3, price: expected ..., but ..."; empty for a row that is right.
    const char* told = "";
};

// Holds the one step that all the tests share. It keeps nothing between calls, so neither tests
// nor calls depend on their order.
class SlipsTest : public testing::Test {
protected:
    /// Each slip is told, and nothing else.
    static void expectToldOf(const std::vector<Row>& rows) {
        const TempFolder folder;
        std::vector<std::string> expected;
        // Kept by file, so that rows of one table end up in one text even when rows of other
        // tables stand between them.
        std::map<std::string, std::string> tables;
        for (const Row& row : rows) {
            const std::string file = "data/" + std::string(row.table) + ".txt";
            std::string& text = tables[file];
            // Read at the first row of a table only; reading it again would throw away the rows
            // already put in.
            if (text.empty()) text = engine::readWhole(PACKAGE_FOLDER "/" + file);
            // Each further line gets the same four blanks that the first one gets below. A line
            // that brings four blanks of its own ends up eight deep, which puts it under the field
            // above it; the test of lines that run into another relies on this.
            const std::string fields =
                std::regex_replace(std::string(row.fields), std::regex("\n"), "\n    ");
            // Goes in before the last end mark, so a later row stands behind an earlier one of its
            // table. The mark has to be there: without it rfind gives npos and insert throws.
            // Empty fields leave just a line of blanks under the id.
            text.insert(text.rfind("\n# end"), "\n\n" + std::string(row.id) + "\n    " + fields);
            // For row 998 of TB_shop this gives "data/TB_shop.txt, row 998, ...". A row that is
            // right adds nothing, yet it is still checked, since whatever is told of it is one too
            // many.
            if (*row.told != '\0') expected.push_back(file + ", " + row.told);
        }
        // Written after the loop, when each text has all its rows. Tables to which no row was
        // added are not written, so they can only come from the package.
        for (const auto& [file, text] : tables) folder.write("own/download/" + file, text);
        std::vector<std::string> found =
            contentMistakes(engine::Files(PACKAGE_FOLDER, folder / "own"));
        for (std::string& mistake : found)
            mistake = std::regex_replace(mistake, std::regex(", line [0-9]+, "), ", ");
        // The order in which mistakes are found doesn't matter, but their number does: these are
        // lists, so a mistake told twice is a difference too.
        std::ranges::sort(expected);
        std::ranges::sort(found);
        // A mistake in the package's own tables would turn up here as well, and in every test at
        // once.
        EXPECT_EQ(found, expected);
    }
};

// No row here has a told, so the expected list is empty and a single mistake of any sort fails the
// test. The rows leave fields empty, set them to 0 or don't name them, with and without another
// row to lend the rest.
TEST_F(SlipsTest, AreNoneWhereARowSaysLessThanOthers) {
    // The rows hold each other up. Scene 18999001 gets its ground and its monster from
    // ScenesGridAndDistributeData and is opened by the event 16999001; that monster names soul
    // 12019001. TB_triggerPlot leads to plot 99001 and that to 99002; without the first link 99001
    // would be told as a plot that nothing leads to. Soul 12019002 is named by no other row here
    // and is right all the same.
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001",
          "mosterName:\nphysicalAttack: 0\nsoulId: 12019001"},
         {"TB_scene", "18999001 like 18020001",
          "scene_type: event\nmark: 2\nsoundId: 0\nectype_over: over_type: 0"},
         {"ScenesGridAndDistributeData", "18999001 like 18020001",
          "monsterDistribuiteData: (33_9: (12999001, left))"},
         {"TB_worldEvent", "16999001 like 16030001",
          "name: 空山\nDesc:\ntimeLimit: 0\ndieCount: 0\ngamecopyID: 18999001\nlevelID: 18999001"},
         {"TB_equipment", "15999001 like 15090001", "max_strengthen: 120\ndescribe_main: ~~~~~"},
         {"TB_soul", "12019001",
          "name: 半个名字\nicon: res/icon/role/20000001.png\ndescribe: 只剩一半。\nmodeId: "
          "20000001\n"
          "star: 2\nactiveAttr1: 20, 15, 10\nactiveAttr2: 40, 16, 10"},
         {"TB_monster", "12999002", "armature: 20000001\nmaxHp: 90\naiClass: AiTouch"},
         {"TB_soul", "12019002",
          "name: 只在匣中\nicon: res/icon/role/20000001.png\ndescribe: 谁也不会留下它。\nmodeId: "
          "20000001\n"
          "star: 1\nactiveAttr1: 20, 15, 10"},
         {"TB_sound", "26999001", "path:"},
         {"TB_sound", "26999002", "path: res/sound/hit_1.ogg\nprobability: 60"},
         {"TB_sound", "26999003", "path: res/sound/hit_1.ogg\nsoundType: music"},
         {"TB_skilldata", "20999001_1 like 20000001_1",
          "armature: 0\nnextSkill: \"\", 0\nnextPart: 0\nuseSelfBuff: 0\nhitSelfBuff: 0, 70000201"},
         {"TB_triggerPlot", "18999001", "endPlot: GE: 99001"},
         {"TB_plot", "99001", "delay: 2\nnextId: 99002"},
         {"TB_plot", "99002", "action: playMusic\ndelay: 1"},
         {"TB_propsItem", "14999001 like 14000001", "name: 又一个包子\nfubenIdAdd:"},
         {"TB_propsItem", "14999002 like 14000001",
          "name: 公会旧旗\nitem_type: GUILD\nlv: 0\neffect:\nfubenIdAdd:"},
         {"TB_recharge", "9 like 7", "price: 1000\namount: 10000"},
         {"TB_todaytarget", "9 like 1", "name: 歇一天\nreward: 0\nreward_type: 0"},
         {"TB_dailyQuest", "31 like 32", "star1_items:"}});
}

// Here the values are unusual rather than missing: a level of 135, effects below 0, a negative
// buff, words where others have numbers. They are the counterpart to the tests below, and keep a
// check from being drawn so tight that it refuses what is allowed.
TEST_F(SlipsTest, AreNoneWhereARowSaysWhatNoOtherDoes) {
    // Texts have to agree with numbers across tables. Skill 20119701 speaks of 1800 seconds, which
    // is the duration of buff 70999001, reached through passive skill 27999005. Skill 20119801
    // promises 30% and its passive skill has a startProbability of 31, one more than the text. The
    // plots run 99001, 99007, 99002 and on to 99006, so nextId gives their order and not the id.
    // Event 16999002 is like 16999001, which shows that an added row can lend to another added
    // row.
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "mosterLevel: 135\nskillIds:\nalertTime: 0"},
         {"TB_monster", "12999002 like 12001001",
          "mosterLevel: 58\nphysicalAttack: 4078\nmagicAttack: 4078\ndropExp: 0\ndropRefId:"},
         {"TB_Buff", "70999001",
          "name: 疾手\ngroup_id: 99901\nduration: 1800\nbuff_effect: 2503, -3"},
         {"TB_Buff", "70999002 like 30000002", "duration: 12"},
         {"TB_Buff", "70999003", "name: 舍身\ngroup_id: 99902\nduration: 8\nbuff_effect: 15, -20"},
         {"TB_skilldata", "20999001_1 like 20000001_1",
          "skillConsume: 3, 20\ntime: 12\nperDamageCount: 0\nhitSoundId:"},
         {"TB_passiveSkillData", "27999001",
          "skillTxt: 皮糙肉厚\nstartCondition: always\nselfEffect: 15, 20"},
         {"TB_passiveSkillData", "27999002",
          "skillTxt: 外防减少5\nstartCondition: always\nselfEffect: 15, -5"},
         {"TB_passiveSkillData", "27999003",
          "skillTxt: 命中时偶尔疾手\nstartCondition: hits\nskillCD: 12\nselfBuff: 70999001"},
         {"TB_passiveSkillData", "27999004",
          "skillTxt: 命中时三成几率疾手\nstartCondition: hits\nstartProbability: 31\n"
          "selfBuff: 70999001"},
         {"TB_passiveSkillData", "27999005", "startCondition: hits\nselfBuff: 70999001"},
         {"TB_skill_lev", "20119901 like 20110101",
          "name: 厚皮\nskillTxt: 越打越厚\nskillDataID: 27999001\nmax_lev: 1"},
         {"TB_skill_lev", "20119801 like 20110101",
          "name: 快手\nskillTxt: 命中时30%几率疾手\nskillDataID: 27999004\nmax_lev: 1\n"
          "needItem: (14000001, 1), (14000002, 1)"},
         {"TB_skill_lev", "20119701 like 20110101",
          "name: 慢手\nskillTxt: 打中了，手更快，持续1800秒\nskillDataID: 27999005\nmax_lev: 1"},
         {"TB_equipment", "15999001 like 15090001",
          "skill_id_list: 0, 27999003\nadditive_attribute: (15, 3), (0, 0)\nfubenIdAdd:"},
         {"TB_propsItem", "14999001 like 14000001",
          "name: 醒木\neffect: Applaud: 1\ndescribe_main: 等待补给时用,很响!\nfubenIdAdd:"},
         {"TB_sound", "26999001 like 26030001", "soundType: 3"},
         {"TB_scene", "18999001 like 18020001", "scene_type: event\nectype_over: 3, \"守住\", 7"},
         {"ScenesGridAndDistributeData", "18999001 like 18020001",
          "barrierDistributeData:\nmonsterDistribuiteData: (33_9: (12001001, left))"},
         {"TB_timing_monster", "18999001",
          "timing_monster: 8\ntiming_monster_count: 3\n"
          "monster: (12001001, left, 0, 80_5), (12001001, left, 0, 84_5)"},
         {"TB_worldEvent", "16999001 like 16030001",
          "name: 空山\ngamecopyID: 18999001\nlevelID: 18999001\ndropItem:"},
         {"TB_worldEvent", "16999002 like 16999001", "name: 又是空山\nconditionType: 5"},
         {"TB_worldEvent", "16999003 like 16999001", "degree: 90"},
         {"TB_guild_shop", "99 like 1", "limit_num: 0"},
         {"TB_shop", "999",
          "shop_id: special\ngoods_id: 14999001\nprice: 12\nold_price: 20\nprice_unit: 3"},
         {"TB_plotQuest", "16999001 like 16000002",
          "questType: side\npreQuestId:\nnextQuestId:\nacceptType: 4\nacceptLevel: 1\n"
          "target: (orderType: obtain, itemRefId: 14020401, itemCount: 100), (orderType: arena), "
          "(orderType: clear, sceneRefId: 18020002, count: 1)"},
         {"TB_npc", "11999001 like 11000001", "position: 780, 195"},
         {"TB_triggerPlot", "18999001", "processPlot: GE: 99001"},
         {"TB_plot", "99001", "action: interlude\ninterlude: 255, \"\"\ndelay: 15\nnextId: 99007"},
         {"TB_plot", "99007", "action: setTimeScale\nsetTimeScale: 0.4\nnextId: 99002"},
         {"TB_plot", "99002",
          "action: talkLeft\ntalkLeft: 11000001, 谁在那儿？\nplayAction: npc7, stand, 0\n"
          "delay: 0.4\nnextId: 99003"},
         {"TB_plot", "99003",
          "action: playEffects\nplayEffects: 11000001, 1, (500, 200), 1, 0, stand, 1\nnextId: "
          "99004"},
         {"TB_plot", "99004",
          "action: addIconOnEntity\naddIconOnEntity: EFFECTPlOT1\nnextId: 99005"},
         {"TB_plot", "99005", "action: bublle\nbublle: npc11000001, 小心!\nnextId: 99006"},
         {"TB_plot", "99006", "action: 停顿\ndelay: 1"}});
}

// Each of these is wrong by itself, without a look at what else the row says. The range is part of
// the message, so a changed limit has to be changed here too.
TEST_F(SlipsTest, OfANumberOrAWordAreToldWhereTheyStand) {
    // Row 1299904 has lost a digit, and is told under mosterId, a field that it doesn't write: its
    // id is held to the same range. Names are counted in characters, commas included, and not in
    // bytes: 石伯，还是石伯，都行 makes 10 and 不写字的竹简不写字 makes 9, both above 8. The words for functionType
    // are fourteen, so counted from 0 the last is 13, and 14 is the first beyond them. The 0 in
    // deadCallMoster is no way to say "none", as it is for the soundId of a scene.
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "mosterLevel: 1300",
          "row 12999001, mosterLevel: expected a number from 1 to 150 (level), but found 1300"},
         {"TB_monster", "12999002 like 12001001", "attackChance: 85",
          "row 12999002, attackChance: expected a number from 0 to 1 (chance), but found 85"},
         {"TB_monster", "12999003 like 12001001", "deadCallMoster: (12001001, -2, 0)",
          "row 12999003, deadCallMoster: expected a number from 1 to 20, but found -2"},
         {"TB_monster", "12999005 like 12001001", "deadCallMoster: (0, 1, 0)",
          "row 12999005, deadCallMoster: expected a row of TB_monster, but found 0"},
         {"TB_monster", "1299904 like 12001001", "maxHp: 5",
          "row 1299904, mosterId: expected a number from 12000000 to 12999999, but found 1299904"},
         {"TB_Buff", "70999001 like 30000002", "duration: -5",
          "row 70999001, duration: expected a number from 0.05 to 86400 (seconds), but found -5"},
         {"TB_newGuide", "999001 like 100004", "endGuideCondition: button, -3",
          "row 999001, endGuideCondition: expected a number from -1 to 5, but found -3"},
         {"TB_hechengdaoju", "14999001",
          "num: 1\nvalue: (1, 1), (2, 1), (3, 1), (4, 1), (5, 1), (6, 1)",
          "row 14999001, value: expected at most 5 things, but there are 6"},
         {"TB_plotQuest", "16999001 like 16000002", "description: 待补",
          "row 16999001, description: expected words for the players, but found \"待补\""},
         {"TB_npc", "11999002 like 11000001", "position: 900, 195\nnpcname: 石伯，还是石伯，都行",
          "row 11999002, npcname: expected at most 8 letters, for which screens have room, but "
          "there "
          "are 10"},
         {"TB_plotQuest", "16999002 like 16000002", "name: 不写字的竹简不写字",
          "row 16999002, name: expected at most 8 letters, for which screens have room, but there "
          "are 9"},
         {"TB_npc", "11999001 like 11000001", "functionType: 14",
          "row 11999001, functionType: expected one of: none, shop, smithy, pet, heroBook, arena, "
          "duels, dungeons, skills, bag, ingots, guilds, guild, worldMap, but found 14"}});
}

// What counts here is how a value goes on over several lines: by a narrow comma at the end of the
// line, with the next line set in further than the field.
TEST_F(SlipsTest, OfALineThatRunsIntoAnotherAreTold) {
    // The wide comma belongs to the words and joins nothing, so the first row is told and the
    // second, with a narrow comma behind the wide one, is not. The \\n is a backslash and an n in
    // the table, and no line's end. In the rows for npcname and mosterName the second line is
    // eight blanks deep, so a real field would vanish into the value above it. The colon in 别问: 疼。
    // and the bracket in SkillsData stand just as deep and are right, since they name no field of
    // their table.
    expectToldOf(
        {{"TB_plotQuest", "16999001 like 16000002", "taskNpc: 又一个。坐吧，\n    崖上风大。",
          "row 16999001, taskNpc: expected a narrow comma at the line's end, or \\n for a new "
          "one, but there is neither"},
         {"TB_plotQuest", "16999002 like 16000002", "taskNpc: 又一个。\\n坐吧，,\n    风大。"},
         {"TB_plotQuest", "16999003 like 16000002", "taskNpc: 又一个。,\n    坐吧。,",
          "row 16999003, taskNpc: expected words behind each comma, but there are none"},
         {"TB_plotQuest", "16999004 like 16000002",
          "taskNpc: 又一个。,\n    # 坐吧。,\n    崖上风大。,\n    昨晚又少了三个。",
          "row 16999004, taskNpc: expected no remark and no empty line within a value, but this "
          "one ends it"},
         {"TB_npc", "11999001 like 11000001", "npcname: 新人\n    position: 900, 195",
          "row 11999001, position: expected fields to be set in alike, but this one is set in "
          "further than npcname and belongs to it; a tab counts as one blank"},
         {"TB_monster", "12999001 like 12001001", "mosterName: 竹妖\n    maxHp: 5",
          "row 12999001, maxHp: expected fields to be set in alike, but this one is set in further "
          "than mosterName and belongs to it; a tab counts as one blank"},
         {"TB_equipment", "15999001 like 15090001", "describe_main: 刀说:\n    别问: 疼。"},
         {"SkillsData", "20999001", "hit1_20000001: roleAttr:\n    (action: hit1, 0: (0, 0.1))"}});
}

// A row made with `like` takes over whatever it doesn't say, and that is where these slips come
// from: a value that must be there once is there twice, or a field no longer fits the one that was
// changed.
TEST_F(SlipsTest, OfACopiedRowAreToldWhereItShows) {
    // The level row changes only maxHp, so it keeps level 50 of profession 1 from 10001050. The
    // soul changes only its scale and keeps the name.
    expectToldOf({{"TB_player_lev", "10999001 like 10001050", "maxHp: 5000",
                   "row 10999001, lv: expected every lv once for profession 1, but 50 stands "
                   "twice"},
                  {"TB_soul", "12999001 like 12010001", "scale: 100",
                   "row 12999001, name: expected words of its own, but row 12010001 says the "
                   "same"}});
    // The pieces lead from 15999001 to 15999002 and back. The ring is told once, at the second
    // row, which closes it. Both pieces of equipment have to be added so that each advanced_id
    // finds its row. They share the name of 15090001, and for equipment that is not told. This is
    // a call of its own because 15999001 is a copy of another piece in the next one.
    expectToldOf({{"TB_equipment", "15999001 like 15090001", "fubenIdAdd:"},
                  {"TB_equipment", "15999002 like 15090001", "fubenIdAdd:"},
                  {"TB_advance", "15999001", "advanced_id: 15999002\nneed_role_level: 1"},
                  {"TB_advance", "15999002", "advanced_id: 15999001\nneed_role_level: 1",
                   "row 15999002, advanced_id: expected a piece that never becomes this one again, "
                   "but it does"}});
    // The mistake may be told at a field that the row doesn't write: forge_goal_id is emptied, but
    // can_step, taken over from 15090103, is what no longer makes sense. Row 9001 of TB_tpromote
    // gives levels to book 4, so that only its pre_level is told; book 5 has no such row and is
    // told for that.
    expectToldOf(
        {{"TB_equipment", "15999001 like 15090103", "forge_goal_id:\nfubenIdAdd:",
          "row 15999001, can_step: expected a forge_goal_id, to which its steps lead, but there is "
          "none"},
         {"TB_Buff", "70999001 like 30000002", "afterwards: 70999001",
          "row 70999001, afterwards: expected another one, since it is harmful, but it would never "
          "end"},
         {"TB_herobook", "4 like 3", "herobook_name: 白鹿\npre_level: 120",
          "row 4, pre_level: expected at most 100, to which the book before it goes, but it is "
          "120"},
         {"TB_tpromote", "9001 like 1", "hero_id: 4"},
         {"TB_herobook", "5 like 3", "herobook_name: 灰鼠\npre_level: 1",
          "row 5, id: expected levels in TB_tpromote, but there are none"}});
}

// An id or a field that doesn't exist is told together with a near one, if there is one, so that
// the designer can see what was mistyped.
TEST_F(SlipsTest, OfAnIdAreToldWithTheOneThatWasMeant) {
    // 2000001 lacks one digit of 20000001 and alertAera has two letters swapped, so both get a
    // "perhaps". 11000 is three digits short of 11000001 and gets none, and neither does -1. A
    // nextPart of 0 is right in an earlier test, so only 0 and not every odd number means that
    // nothing follows. The first TB_armature row takes over the file of 20000001, in which the
    // figure 20000002 is then looked for.
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "armature: 2000001",
          "row 12999001, armature: expected a row of TB_armature, perhaps 20000001, but there is "
          "no 2000001"},
         {"TB_armature", "20999001 like 20000001", "armature: 20000002",
          "row 20999001, armature: expected a figure in res/role/20000001/20000001.export, but "
          "there is no 20000002"},
         {"TB_armature", "20999002 like 20000001", "dieEffect: 13030051, 0, 1",
          "row 20999002, dieEffect: expected a movement of 13030051, but it has no 0"},
         {"TB_skilldata", "20999001_1 like 20000001_1", "nextPart: -1",
          "row 20999001_1, nextPart: expected a row of TB_skilldata, but there is no -1"},
         {"TB_monster", "12999002 like 12001001", "alertAera: 200",
          "row 12999002, alertAera: expected a field of this table or a row of TB_attribute.key, "
          "perhaps alertArea, but there is no alertAera"},
         {"TB_plotQuest", "16999001 like 16000002", "acceptNpc: 11000",
          "row 16999001, acceptNpc: expected a row of TB_npc, but there is no 11000"}});
}

// Here each id exists, but what it leads to doesn't fit the one who uses it: a skill of another
// figure, or a figure that lacks the movement.
TEST_F(SlipsTest, OfAFighterAreToldWhereTheyStand) {
    // A slip is told where it was made and not again at those who use it: skill 20999001_1 is told
    // for its name, while monster 12999003, who has that skill, is not. It is the other way round
    // with 13329001_1: the skill is right in itself, and only barrier 13069003 is told, because a
    // barrier can't give its hitTriggerBuff.
    expectToldOf(
        {{"TB_monster", "12999001 like 12001001", "maxHp: 0",
          "row 12999001, maxHp: expected a number above 0, but there is none"},
         {"TB_monster", "12999002 like 12001001", "skillIds: 1001",
          "row 12999002, skillIds: expected skills of 20000001, but 1001 is one of another figure"},
         {"TB_skilldata", "20999001_1 like 20000001_1", "name: stand",
          "row 20999001_1, name: expected a movement that strikes, since hurt_number is not 0, but "
          "stand touches nobody"},
         {"TB_monster", "12999003 like 12001001", "skillIds: 20999001_1"},
         {"TB_barrier", "13069001 like 13060011", "armatureId: 13320010",
          "row 13069001, armatureId: expected a figure with a movement attack, since attackType is "
          "not 0, but 13320010 has none"},
         {"TB_barrier", "13069002 like 13060011", "armatureId: 13320017",
          "row 13069002, armatureId: expected a figure that strikes, since it has a skillId, but "
          "13320017 touches nobody"},
         {"TB_skilldata", "13329001_1 like 13320011_1",
          "hitTriggerBuff: 30000001\nhitTriggerType: enemies"},
         {"TB_barrier", "13069003 like 13060011", "skillId: 13329001_1",
          "row 13069003, skillId: expected a skill without a hitTriggerBuff, which only fighters "
          "give, but 13329001_1 has one"}});
}

// No other row here names these skills, so they are checked for themselves and not only when
// somebody has learned them.
TEST_F(SlipsTest, OfASkillThatWorksByItselfAreToldWhereTheyStand) {
    // In "stand, runn" only the second state is told, so a list is checked word by word. The buff
    // of 27999003 would reach nobody, because its hitTriggerType doesn't go with isHit. An always
    // with nothing but a selfBuff does nothing; it takes a selfEffect. For a text of 10% the
    // startProbability has to be 11, just as 31 stands for 30% in an earlier test.
    expectToldOf(
        {{"TB_passiveSkillData", "27999001",
          "startCondition: clock\nactionType: throwProp\nactionParam: 13030401#25999101@part",
          "row 27999001, actionParam: expected props such as 13030401#25000105@part, but "
          "13030401#25999101@part is none"},
         {"TB_passiveSkillData", "27999002",
          "startCondition: hits\nconditionType: inState\nconditionParam: stand, runn\nselfBuff: "
          "70000022",
          "row 27999002, conditionParam: expected states of TB_role_state, but there is no runn"},
         {"TB_passiveSkillData", "27999003",
          "startCondition: isHit\nhitTriggerType: enemy\nhitTriggerBuff: 30000001",
          "row 27999003, hitTriggerType: expected striker for a skill that isHit starts, or "
          "another for one that hits starts, but nobody would get its hitTriggerBuff"},
         {"TB_passiveSkillData", "27999004", "startCondition: always\nselfBuff: 70000022",
          "row 27999004, startCondition: expected another one than always, or a selfEffect, but it "
          "would do nothing"},
         {"TB_passiveSkillData", "27999005",
          "skillTxt: 挨打时10%几率顺风\nstartCondition: isHit\nselfBuff: 70000022\n"
          "startProbability: 10",
          "row 27999005, startProbability: expected 11 for the 10% of its text, but it is 10"},
         {"TB_passiveSkillData", "27999006",
          "startCondition: kills\nactionType: clones\nactionParam: 200, 1, 4",
          "row 27999006, actionParam: expected 1 to 20 clones, then their ratio and seconds, but "
          "there are 200"}});
}

// Each row can be read without trouble, but players would never see it, would see something
// untrue, or would be stuck with it.
TEST_F(SlipsTest, ThatKeepSomethingFromThePlayersAreTold) {
    // The two recipes are alike but for the id and the second ingredient, and only 14020401 is
    // missing from the pages. The other one also shows that a single pair may stand without
    // brackets.
    expectToldOf(
        {{"TB_hechengdaoju", "14020401", "money: 5000\nnum: 1\nvalue: (14020301, 9), (14020302, 1)",
          "row 14020401: expected a page of TB_hechengcaidan that lists it, but there is "
          "none"},
         {"TB_hechengdaoju", "14020461", "money: 5000\nnum: 1\nvalue: 14020301, 9"}});
    // 20110101 lends passive for both skill_type and skillTableType. Each of the first two rows
    // changes one of them, and the one that was changed is told, not the one taken over. The third
    // changes the text to +80 while its passive skill still gives +8.
    expectToldOf(
        {{"TB_skill_lev", "20119901 like 20110101", "name: 厚皮\nmax_lev: 1\nskill_type: active",
          "row 20119901, skill_type: expected passive, since its skillTableType is, but "
          "it is not"},
         {"TB_skill_lev", "20119801 like 20110101",
          "name: 薄皮\nmax_lev: 1\nskillTableType: active",
          "row 20119801, skillTableType: expected passive, since its skill_type is, but "
          "it is not"},
         {"TB_skill_lev", "20119701 like 20110101", "name: 软皮\nmax_lev: 1\nskillTxt: 外防+80",
          "row 20119701, skillTxt: expected what its passive skill says, 外防+8，内防+8, but it "
          "says "
          "something else"}});
    // Quest 16999001 is right and is here for the two people: it makes one of them give it and the
    // other take it back, and with quests they have to stand in a town. An empty sceneId and a
    // dungeon are both refused. Nothing leads to plot 99001, but it leads to 99002, so only the
    // head of the chain is told.
    expectToldOf(
        {{"TB_npc", "11999001 like 11000001", "sceneId:",
          "row 11999001, sceneId: expected a town to stand in, since he has quests, but there is "
          "none"},
         {"TB_npc", "11999002 like 11000001", "position: 900, 195\nsceneId: 18020001",
          "row 11999002, sceneId: expected a town to stand in, since he has quests, but it is "
          "18020001"},
         {"TB_plotQuest", "16999001 like 16000002",
          "questType: side\npreQuestId:\nnextQuestId:\nacceptNpc: 11999001\nsubmitNpc: 11999002"},
         {"TB_plot", "99001", "delay: 2\nnextId: 99002",
          "row 99001: expected a scene of TB_triggerPlot or a step that leads to it, but there is "
          "none"},
         {"TB_plot", "99002", "delay: 1"}});
    // A plot is followed step by step along nextId, with who is on the scene at that moment. In
    // 99001 npc1 is not there yet; 99002 brings him, so 99003 is told only because nobody stops
    // him. The three characters of 到了。 need 0.45 seconds, or 0.15 each, and get 0.4. The first
    // four rows give the plot a scene to play on. The guides need none of them.
    expectToldOf(
        {{"TB_scene", "18999001 like 18020001", "scene_type: event\nectype_over: over_type: 0"},
         {"ScenesGridAndDistributeData", "18999001 like 18020001",
          "monsterDistribuiteData: (33_9: (12001001, left))"},
         {"TB_worldEvent", "16999001 like 16030001",
          "name: 空山\nDesc:\ngamecopyID: 18999001\nlevelID: 18999001"},
         {"TB_triggerPlot", "18999001", "beginPlot: GE: 99001"},
         {"TB_plot", "99001", "action: removeEntity\nremoveEntity: npc1\nnextId: 99002",
          "row 99001, action: expected actors who are on the scene, but npc1 is not"},
         {"TB_plot", "99002", "action: addEntity\naddEntity: -1, 1, (500, 166)\nnextId: 99003"},
         {"TB_plot", "99003",
          "action: moveEntity\nmoveEntity: npc1, 900, 166\nduration: 1\ndelay: 1\nnextId: 99004",
          "row 99003, moveEntity: expected somebody who is stopped when he arrives, but npc1 runs "
          "on the spot"},
         {"TB_plot", "99004", "action: aside\naside: 到了。\ndelay: 0.4",
          "row 99004, delay: expected 0.45 seconds to read this in, but it is gone after 0.4"},
         {"TB_newGuide", "999001 like 100002", "endGuideCondition: position, 2000",
          "row 999001, endGuideCondition: expected a place before 1980, where the ground ends, but "
          "it is 2000"},
         {"TB_newGuide", "999002 like 100003", "uiTips: guideButtonTips, (-3, 1)",
          "row 999002, uiTips: expected -3 for A, -2 for B or -4 for C, but it is 1"}});
}

// Prices are compared across tables and for the whole package, so that nobody can earn by buying
// and selling, and no offer claims to be cheaper than it is.
TEST_F(SlipsTest, OfAPriceOrAPrizeAreToldWhereTheyStand) {
    // Item 14999001 sells for 900, so a package of 2 must cost 2 x 900 = 1800, and 1200 is told.
    // Row 996 sells 5 for 4500, exactly 5 x 900, which is enough; its old_price may be 5 x 1000 =
    // 5000 by row 997, not 6000. The purse holds 500, so two of them must cost 1000 and not 900.
    // Row 994 asks for 5 of another unit and is not measured against coins. In itemReward the
    // first number is the profession: 15090001 is given to both, but fits one.
    expectToldOf(
        {{"TB_propsItem", "14999001 like 14000001", "can_sell: 1\nsell_money: 900\nprice_unit: 1"},
         {"TB_shop", "999",
          "shop_id: 1\ngoods_id: 14999001\ngoods_package: 2\nprice: 1200\nprice_unit: 1",
          "row 999, price: expected at least 1800, for which it can be sold again, but it is 1200"},
         {"TB_shop", "998", "shop_id: boundGold\ngoods_id: 14999001\nprice: 12",
          "row 998, shop_id: expected gold with a price_unit of 2, for goods that cost bound "
          "ingots, but the mall has no page for it"},
         {"TB_shop", "997", "shop_id: 2\ngoods_id: 14999001\nprice: 1000\nprice_unit: 1"},
         {"TB_shop", "996",
          "shop_id: 3\ngoods_id: 14999001\ngoods_package: 5\nprice: 4500\nold_price: 6000\n"
          "price_unit: 1",
          "row 996, old_price: expected at most 5000, for which row 997 sells as many, but it is "
          "6000"},
         {"TB_propsItem", "14999004 like 14000001",
          "name: 小钱袋\neffect: AddMoney: 500\nfubenIdAdd:"},
         {"TB_shop", "995",
          "shop_id: 1\ngoods_id: 14999004\ngoods_package: 2\nprice: 900\nprice_unit: 1",
          "row 995, price: expected at least 1000, as much as the purse holds, but it is 900"},
         {"TB_shop", "994", "shop_id: 2\ngoods_id: 14999004\nprice: 5\nprice_unit: 2"},
         {"TB_shop", "993", "shop_id: 3\ngoods_id: 14999004\nprice: 600",
          "row 993, price_unit: expected 1 for coins, 2 for bound ingots, 3 for ingots or an "
          "item's id, but there is none"},
         {"TB_propsItem", "14999002 like 14110001", "name: 空匣子\nfubenIdAdd:",
          "row 14999002, id: expected rows of TB_gift with this gifts_id, or an effect, but the "
          "box "
          "would be empty"},
         {"TB_propsItem", "14999003 like 14000001", "name: 看得吃不得\nisCanUse: 0\nfubenIdAdd:",
          "row 14999003, isCanUse: expected 1, since using it does something, but nobody can "
          "use it"},
         {"TB_guildblood", "2 like 1", "tax_award: 14119103|1",
          "row 2, tax_award: expected items or pieces of equipment, but there is no 14119103"},
         {"TB_plotQuest", "16999001 like 16000001", "itemReward: (1, 15090001), (2, 15090001)",
          "row 16999001, itemReward: expected pieces for the profession that gets them, but "
          "15090001 is for another"},
         {"TB_gamelevel", "18999001 like 18010001",
          "fubenName: 试剑台\nfirst_through: (15090001, 1)",
          "row 18999001, first_through: expected pieces that every profession can wear, but "
          "15090001 is for one alone"}});
}

// A slip that shuts players out is told where the way ends, and not again for each thing that
// can't be reached behind it.
TEST_F(SlipsTest, OnTheWayThroughTheGameAreToldOnceWhateverLiesBehindThem) {
    // These four scenes are right as rows. What is wrong with them lies in their grounds and in
    // the tables that lead to them. This one is a fight whose ground has no monsters.
    const Row empty{"TB_scene", "18999001 like 18020001", "scene_type: event"};
    // The first of the two scenes of event 16999002, without a door to the second.
    const Row closed{"TB_scene", "18999002 like 18020001", "scene_type: event"};
    // The second scene of that event. Its ground has no doors either, which is right for the last
    // one, and that it can't be reached is told at the closed one only.
    const Row behind{"TB_scene", "18999003 like 18020001", "scene_type: event"};
    // Opened from level 3 on by row 18999001 of TB_gamelevel, but with a monster of level 12.
    const Row tooHard{"TB_scene", "18999004 like 18020001", "scene_type: single"};
    // The level takes over belongChapterId 18000001 from 18010001, while the chapter added here
    // lists it as its own, so the two disagree. The chapter is needed all the same, as the one
    // that leads players to the level.
    expectToldOf(
        {empty,
         closed,
         behind,
         tooHard,
         {"ScenesGridAndDistributeData", "18999001 like 18020001", "monsterDistribuiteData:",
          "row 18999001, monsterDistribuiteData: expected monsters, since it is a fight, but there "
          "are none"},
         {"TB_worldEvent", "16999001 like 16030001",
          "name: 空山\ngamecopyID: 18999001\nlevelID: 18999001"},
         {"ScenesGridAndDistributeData", "18999002 like 18020001", "doorDistributeData:",
          "row 18999002, doorDistributeData: expected a door to 18999003, where it goes on, but "
          "there is none"},
         {"ScenesGridAndDistributeData", "18999003 like 18020001", "doorDistributeData:"},
         {"TB_worldEvent", "16999002 like 16030001",
          "name: 无门\ngamecopyID: 18999002\nlevelID: 18999002, 18999003"},
         {"TB_monster", "12999001 like 12001001",
          "mosterLevel: 12\nphysicalAttack: 50\nmagicAttack: 50\ndropExp: 0\ndropRefId:"},
         {"ScenesGridAndDistributeData", "18999004 like 18020001",
          "monsterDistribuiteData: (33_9: (12999001, left))",
          "row 18999004, monsterDistribuiteData: expected monsters of about level 3, from which on "
          "it is open, but 12999001 is of level 12"},
         {"TB_gamelevel", "18999001 like 18010001",
          "fubenName: 试剑台\nneedRoleLevel: 3\nlevelID: 18999004",
          "row 18999001, belongChapterId: expected 18999001, which lists it, but it is 18000001"},
         {"TB_gamecharpter", "18999001 like 18000001",
          "charpterNum: 99\ncharpterLevelID: 18999001"}});
    // Two quests that wait for each other could never begin. The ring is told once, at the first
    // of them. It has a call to itself because the next one uses 16999001 and 16999002 for other
    // quests.
    expectToldOf({{"TB_plotQuest", "16999001 like 16000001",
                   "questType: side\npreQuestId: 16999002\nnextQuestId:",
                   "row 16999001, preQuestId: expected something that comes before it, but "
                   "16999002 waits for it"},
                  {"TB_plotQuest", "16999002 like 16000001",
                   "questType: side\npreQuestId: 16999001\nnextQuestId:"}});
    // A target and the place to which the quest leads must agree, and either side can be wrong.
    // Quest 16999004 follows the right person but its target lacks his scene; 16999005 names the
    // scene but follows what it took over from 16000002. A target may begin with its orderType by
    // name or with the bare word. Quest 16999008 changes its name and its titles together and is
    // right, while 16999007 forgets the titles. The last person is a bare copy and stands on
    // 11000001, which the one before avoids with a position of his own.
    expectToldOf(
        {{"TB_plotQuest", "16999001 like 16000002",
          "questType: side\nnextQuestId:\ntarget: (orderType: clear, sceneRefId: 18029000, count: "
          "1)",
          "row 16999001, target: expected something that is met where the quest leads, but it is "
          "not there"},
         {"TB_plotQuest", "16999004 like 16000002",
          "questType: side\nnextQuestId:\nfollowType: npc\nfollow: 11000001\n"
          "target: (orderType: talk, npcRefId: 11000001)",
          "row 16999004, target: expected sceneRefId: 18029000, where 石伯 stands, but there is "
          "none"},
         {"TB_plotQuest", "16999002 like 16010001", "followType: screen\nfollow: 0",
          "row 16999002, follow: expected a dungeon, a person, a screen from 1 to 10 or an elite "
          "level, by followType, but there is no 0"},
         {"TB_plotQuest", "16999003 like 16010001",
          "target: (orderType: learnSkill, strengCount: 3)",
          "row 16999003, target: expected how often or how far, in the field of its orderType, but "
          "there is none"},
         {"TB_plotQuest", "16999005 like 16000002",
          "questType: side\nnextQuestId:\ntarget: (talk, npcRefId: 11000001, sceneRefId: 18029000)",
          "row 16999005, followType: expected npc, with the person to be spoken to as follow, but "
          "it leads elsewhere"},
         {"TB_plotQuest", "16999006 like 16000001",
          "questType: side\nnextQuestId:\ntarget: (clear, sceneRefId: 18020001, count: 1)",
          "row 16999006, followType: expected scene or elite, with the dungeon to be won as "
          "follow, but it leads elsewhere"},
         {"TB_plotQuest", "16999009 like 16010007",
          "target: (clear, sceneRefId: 18024002, count: 1)",
          "row 16999009, target: expected something that is met where the quest leads, but it is "
          "not there"},
         {"TB_plotQuest", "16999007 like 16010001", "name: 手还生",
          "row 16999007, questGuideTitle: expected its own name, 手还生, but 手别生 is that of "
          "16010001"},
         {"TB_plotQuest", "16999008 like 16010001",
          "name: 手不生\nquestGuideTitle: (接受, 再练练), (强化, 三回), (完成, 手不生), (不可接, "
          "等等)"},
         {"TB_npc", "11999002 like 11000001", "position: 900, 195\ndefaultState: die",
          "row 11999002, defaultState: expected a state that 13010001 can show, but it has no "
          "movement die"},
         {"TB_npc", "11999001 like 11000001", "",
          "row 11999001, position: expected a place beside others, but 11000001 stands there"}});
}

}  // namespace

/*
 * Checks how the hero's own state follows what the server tells: login, choice of a hero,
 * experience, worn items, guild, and the sheet of another player. Many tests push a message and
 * look at the role at once, since a pushed message has been handled when push() returns. Requests
 * that the role sends itself need settle() before their answer counts. Heard counts a notification
 * and tips->notices collects what the player would read, so silence can be checked as well as
 * speech.
 */
#include "practice/guild/Guilds.h"
#include "src/base/config.h"
#include "src/net/NativeCalls.h"
#include "src/rules/items/ItemCatalogue.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"
#include "tests/support/HeardPhone.h"

namespace game {

using RoleTest = Played;

TEST_F(RoleTest, KnowsTheWholeRoleAfterALogin) {
    const DTRole& role = the<DTRole>();
    EXPECT_EQ(role.name, "小梅");
    EXPECT_EQ(role.mPlayerID, playerId);
    EXPECT_EQ(role.mLevel, 1);
    EXPECT_EQ(role.money, truth("basic")["money"].whole());
    EXPECT_FALSE(role.isBodyGridEmpty());
    EXPECT_TRUE(role.isCanSmithy);
    // A strgcd_status of 0 turns isCanSmithy off without another login.
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"strgcd_status", 0}}));
    EXPECT_FALSE(role.isCanSmithy) << "the smith rests";
}

TEST_F(RoleTest, OneHeroEntersAtATimeAndHisGuildIsAskedFor) {
    auto& role = the<DTRole>();
    Heard entries(DTRole::ENTERED);
    int questions = 0;
    server->overhear([&](const practice::Request& request) {
        questions += request.message == protocolno::GUILD_SHOW_POWER;
    });
    // A refusal must leave the choice open: no ENTERED is pushed, and the same hero can be asked
    // for again once the code 0 lifts the refusal.
    server->refuse(protocolno::ACCOUNT_ROLES_USE, msgno::FAILED);
    role.sendUseRole(playerId);
    settle();
    EXPECT_EQ(entries.times, 0);
    server->refuse(protocolno::ACCOUNT_ROLES_USE, 0);
    // Both calls are made before settle(), so the second meets a choice still under way. It is
    // dropped: the id stays that of the first, and one ENTERED and one guild question result.
    role.sendUseRole(playerId);
    role.sendUseRole(playerId + 1);
    EXPECT_EQ(role.mPlayerID, playerId);
    settle();
    // The listener refers to the local questions, so an empty one replaces it before that goes out
    // of scope.
    server->overhear({});
    EXPECT_EQ(entries.times, 1);
    EXPECT_EQ(questions, 1);
}

TEST_F(RoleTest, ThePhonesOperatorHearsWhoPlaysAndHowFarHeHasCome) {
    HeardPhone& phone = HeardPhone::provide();
    the<Config>().PLATFORM_ID = PLATFORM_XIAOMI;
    the<NativeCalls>().setServerName("桃花坞", 10007);
    the<DTRole>().sendUseRole(playerId);
    settle();
    EXPECT_NE(phone.told.find("setServer 桃花坞小梅\n"), std::string::npos);
    // What was told on entering must go, as the last expectation compares the whole text.
    phone.told.clear();
    // up_exp is the sum at which level 4 ends: exactly this much is already level 5, one point
    // less is still level 4.
    const auto exp = the<Tables>().TB_player_lev.find(10001004)->up_exp;
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"exp", exp}, {"gold", 7}}));
    EXPECT_EQ(phone.told, "setLevel 5\nsetMoneyNum 7 1\n");
}

TEST_F(RoleTest, WhatIsToldBeforeAHeroIsChosenIsHis) {
    the<ProtocolMgr>().init();
    const Value hero = Value::table({{"profession", 1}, {"exp", 99'999'999}, {"money", 700}});
    push(protocolno::PLAYER_UPDATE_BASIC, hero);
    push(protocolno::PLAYER_GET_EQUIP_DATA,
         Value::table({{1, Value::list({15090001, 1, 0, 0, 0})}}),
         msgno::PLAYER_GET_EQUIP_DATA_SUC);
    auto& role = the<DTRole>();
    // Nothing of the one who played before.
    EXPECT_EQ(role.name, "");
    // The values pushed before the choice were held and go to the hero now chosen. They count at
    // once, before the server has answered, so the checks stand ahead of settle().
    role.sendUseRole(playerId + 1);
    EXPECT_EQ(role.money, 700);
    EXPECT_GT(role.mLevel, 1);
    EXPECT_EQ(role.mBodyGrid.size(), 1u);
    settle();
    // The next hero starts from zero: the 700 went to the one before and are not handed out twice.
    role.sendUseRole(playerId);
    EXPECT_EQ(role.money, 0);

    // It may be about the one who played last, and another is chosen.
    the<ProtocolMgr>().init();
    // Value(hero) is a copy, so hero itself stays as it is. The added playerid names someone other
    // than the hero chosen next, so the held values are not his and his level stays 0, which is no
    // level told yet.
    push(protocolno::PLAYER_UPDATE_BASIC, Value(hero).set("playerid", playerId));
    role.sendUseRole(playerId + 1);
    EXPECT_EQ(role.mLevel, 0) << "his own level would be a rise";
}

// LEVEL_UP is pushed once for a message that raises the level, however many levels lie between.
// From 1 to 4 is the first rise and from 4 to 5 the second; the message with money alone adds
// none; the huge sum makes the third.
TEST_F(RoleTest, SeveralLevelsAtOnceAreOneRise) {
    Heard rises(DTRole::LEVEL_UP);
    const auto experience = [](std::int64_t exp) { return Value::table({{"exp", exp}}); };
    const auto& levels = the<Tables>().TB_player_lev;
    push(protocolno::PLAYER_UPDATE_BASIC, experience(levels.find(10001004)->up_exp - 1));
    EXPECT_EQ(the<DTRole>().mLevel, 4);
    push(protocolno::PLAYER_UPDATE_BASIC, experience(levels.find(10001004)->up_exp));
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"money", 3}}));
    EXPECT_EQ(rises.times, 2);
    EXPECT_EQ(rises.told.back(), Value::table({{"before", 4}, {"level", 5}}));
    // This sum does not fit into 32 bits, so experience has to be carried in 64.
    push(protocolno::PLAYER_UPDATE_BASIC, experience(99'999'999'999));
    EXPECT_EQ(rises.times, 3);
    // Profession 9 yields level 0 rather than a failed lookup.
    EXPECT_EQ(RoleRecord::getLevelByProAndExp(9, 100), 0);

    // The level that he comes with is no rise, also when it is told after him.
    the<ProtocolMgr>().init();
    // The profession comes first and the experience in a second message. The level goes straight
    // to 5, yet the count stays at 3, because there was no known level to rise from.
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"profession", 1}}));
    push(protocolno::PLAYER_UPDATE_BASIC, experience(levels.find(10001004)->up_exp));
    EXPECT_EQ(the<DTRole>().mLevel, 5);
    EXPECT_EQ(rises.times, 3);
}

// The client's own names are no keys for the server: mPlayerID and mLevel change nothing. An
// unknown key is kept in others, and a number sent as text is read, so "12" becomes 12.
TEST_F(RoleTest, TheServerCannotWriteWhatIsTheClientsOwn) {
    push(protocolno::PLAYER_UPDATE_BASIC,
         Value::table({{"mPlayerID", 5}, {"mLevel", 90}, {"newthing", 7}, {"gold", "12"}}));
    EXPECT_EQ(the<DTRole>().mPlayerID, playerId);
    EXPECT_EQ(the<DTRole>().mLevel, 1);
    EXPECT_EQ(the<DTRole>().gold, 12);
    EXPECT_EQ(the<DTRole>().others.at("newthing").whole(), 7);
}

TEST_F(RoleTest, WearsNothingBesideItsEightSlots) {
    const Value ring = Value::list({15090001, 1, 0, 0, 0});
    // The keys probe both ends of the range, and two of the five are accepted. The full list and
    // the later update are bounded alike; otherwise a stray slot such as -1 or 9 would enter the
    // grid.
    const Value worn = Value::table({{0, ring}, {3, ring}, {8, ring}, {9, ring}, {-1, ring}});
    push(protocolno::PLAYER_GET_EQUIP_DATA, worn, msgno::PLAYER_GET_EQUIP_DATA_SUC);
    EXPECT_EQ(the<DTRole>().mBodyGrid.size(), 2u);
    push(protocolno::PLAYER_EQUIP_UPDATE, worn);
    EXPECT_EQ(the<DTRole>().mBodyGrid.size(), 2u);
}

TEST_F(RoleTest, PicturesAreOnlyLookedForWhereThereAreSome) {
    EXPECT_EQ(RoleRecord::getProfessionSmallHeadTexByProfession(3), "res/icon/pro/333.png");
    // Professions without a picture give an empty path rather than the name of a file that is not
    // there.
    for (const int profession : {0, 4, -1}) {
        EXPECT_EQ(RoleRecord::getProfessionTextureByProfession(profession), "");
    }
    const ItemCatalogue items;
    // Unit 3 has a picture of its own, an item number becomes the file name of the item's icon,
    // and 77 is neither, so the path is empty.
    EXPECT_EQ(items.getPriceUnitTexByPriceUnit(3), "res/ui/GenericUI/com_gold.png");
    EXPECT_EQ(items.getPriceUnitTexByPriceUnit(14010010), "res/icon/item/14010010.png");
    EXPECT_EQ(items.getPriceUnitTexByPriceUnit(77), "");
}

TEST_F(RoleTest, TellsWhatWasGainedAndSpent) {
    // Cleared first because the whole list is compared below.
    tips->notices.clear();
    const std::int64_t gold = the<DTRole>().gold;
    // Only the spent gold is told here: -20 becomes a notice without the sign, while honor and the
    // 0 say nothing. The message does not touch the balance, so gold keeps its value; amounts
    // arrive with PLAYER_UPDATE_BASIC.
    push(protocolno::PLAYER_UPDATE_CURRENCY,
         Value::table({{"gold", -20}, {"honor", 5}, {"exp", 0}}));
    EXPECT_EQ(tips->notices, (std::vector<std::string>{"你消耗了20元宝"}));
    EXPECT_EQ(the<DTRole>().gold, gold);
}

TEST_F(RoleTest, AnotherPlayersSheetShowsNothingOfTheOwnRole) {
    auto& role = the<DTRole>();
    // The own guild name is set so that a leak into the other's record would show: his data names
    // no guild, so mGuildName must be empty.
    role.setGuildName("听雨楼");
    const std::int64_t other = server->world().newId();
    // 1e6 experience puts him above the own level. Of his two worn items the one in slot 12 is
    // dropped, and the 3 that getBodyItemStr(1) returns is the fourth value in the list of slot 1.
    server->world().player(other) =
        Value::table({{"basic", Value::table({{"name", "阿青"}, {"profession", 2}, {"exp", 1e6}})},
                      {"worn", Value::table({{1, Value::list({15090101, 1, 0, 3, 1})},
                                             {12, Value::list({15090101, 1, 0, 0, 0})}})}});
    Heard sheets(DTRole::OTHER_TOLD);
    // Whoever was tapped last is shown, and nobody else.
    role.sendGetOtherRole(playerId);
    // Now two questions are under way. The answer to the first is passed over, so OTHER_TOLD comes
    // once, with the later id.
    role.sendGetOtherRole(other);
    settle();
    EXPECT_EQ(sheets.told, std::vector<Value>{Value::table({{"playerId", other}})});
    const RoleRecord& record = role.mOtherPlayer->record;
    EXPECT_EQ(record.name, "阿青");
    EXPECT_EQ(record.mGuildName, "");
    EXPECT_EQ(record.getBodyItemStr(1), 3);
    EXPECT_EQ(record.mBodyGrid.size(), 1u);
    EXPECT_GT(record.mLevel, role.mLevel);

    tips->notices.clear();
    // The server knows nobody by this number: the player reads the reason, and no further sheet is
    // told.
    role.sendGetOtherRole(77);
    settle();
    EXPECT_EQ(sheets.times, 1);
    EXPECT_EQ(tips->notices, (std::vector<std::string>{msgno::get_content(msgno::PLAYER_OBJ_ERR)}));
}

TEST_F(RoleTest, FollowsItsGuild) {
    const Value president = Value::table({{"power", 1}, {"guild_id", 9}, {"guild_name", "听雨楼"}});
    push(protocolno::GUILD_SEND_POWER_CHANGE, president);
    // A power without a guild_id is not taken over, so both power and name stay.
    push(protocolno::GUILD_SEND_POWER_CHANGE, Value::table({{"power", 4}}));
    EXPECT_EQ(the<DTRole>().mGuildPower, 1);
    EXPECT_EQ(the<DTRole>().mGuildName, "听雨楼");
    // A refused question says nothing about the guild, so the id 9 is kept.
    push(protocolno::GUILD_SHOW_POWER, Value::table({{"power", 4}}), msgno::FAILED);
    EXPECT_EQ(the<DTRole>().guildID, 9);
    // Nobody has answered, so it is asked again; the server knows of no guild.
    push(protocolno::GUILD_SHOW_POWER, {}, msgno::NO_ANSWER);
    EXPECT_EQ(the<DTRole>().guildID, 0);

    // Who is taken in or appointed is told so, once, wherever he is.
    tips->notices.clear();
    const auto rank = [](int power) {
        return Value::table({{"power", power}, {"guild_id", 9}, {"guild_name", "听雨楼"}});
    };
    // Four messages make two notices: 4 takes him in from no guild, 3 appoints him, the second 3
    // changes nothing, and 7 is passed over in silence.
    for (const int power : {4, 3, 3, 7}) push(protocolno::GUILD_SEND_POWER_CHANGE, rank(power));
    EXPECT_EQ(tips->notices, (std::vector<std::string>{"你已加入公会 听雨楼", "你被任命为长老"}));

    // Whoever is sent away may be told from where.
    push(protocolno::GUILD_SEND_POWER_CHANGE, president);
    // Power 0 means that he is out, although the message still carries the guild. Its name serves
    // the notice, while the role's own id and name are emptied.
    push(protocolno::GUILD_SEND_POWER_CHANGE,
         Value::table({{"power", 0}, {"guild_id", 9}, {"guild_name", "听雨楼"}}));
    EXPECT_EQ(the<DTRole>().guildID, 0);
    EXPECT_EQ(the<DTRole>().mGuildName, "");
    EXPECT_EQ(tips->notices.back(), "你已不在公会 听雨楼");
}

// NO_ANSWER leaves open whether the server has acted. The guild is therefore founded and released
// at the server directly, and the role must end up with what is true there.
TEST_F(RoleTest, WhoeverFoundsOrLeavesAGuildWithoutAnAnswerLooksWhereHeStands) {
    auto& guilds = server->shared<practice::Guilds>();
    const auto hearNothing = [](const Value&) {};
    guilds.found("听雨楼", playerId);
    the<DTGuild>().sendCreate("听雨楼", hearNothing);
    answer(protocolno::GUILD_CREATE, {}, msgno::NO_ANSWER);
    EXPECT_EQ(the<DTRole>().mGuildName, "听雨楼");
    guilds.release(playerId);
    the<DTGuild>().sendDeparture(protocolno::GUILD_DISSOLVE, msgno::SUCCESS, hearNothing);
    answer(protocolno::GUILD_DISSOLVE, {}, msgno::NO_ANSWER);
    EXPECT_EQ(the<DTRole>().mGuildName, "");
}

}  // namespace game

/*
 * Checks the character sheet in its two uses: for the own role, where it follows each tested
 * change, and for another player, where it shows what the server told and stays apart from the own
 * role. Labels are read as text and compared with the tables or with the power the practice server
 * computes from the same record, so client and server arithmetic must agree.
 */
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/role/Purse.h"
#include "practice/role/Sheets.h"
#include "src/ui/character/UIRole.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

class CharacterSheetTest : public ScreenTest {
protected:
    static const UIRole* sheet() { return the<UIMgr>().get<UIRole>(); }
    static std::string label(const char* name) { return partOf<Text>(sheet(), name)->text(); }
    // A slot with an item has two children and an emptied one has one, so the count tells whether
    // an item is drawn.
    static std::size_t partsInSlot() { return partOf(sheet(), "btnBody1")->children().size(); }
};

TEST_F(CharacterSheetTest, TheOwnSheetFollowsWhatIsTakenOff) {
    logIn("小梅");
    play("open UIRole\nexpect text [未加入公会]\nexpect UIBagMoney");
    EXPECT_EQ(label("labEXP"),
              "0 / " + std::to_string(the<Tables>().TB_player_lev.find(10001001)->up_exp));
    // Read before anything is taken off, since the same label is overwritten later.
    const int attack = std::stoi(label("labPhys"));
    play(R"(
        tap btnBody8
        expect no UIBagEquip
        tap btnBody1
        tap text 脱下
        expect sent BAG_UNEQUIP_ITEM [1]
        wait 0.3
        expect no UIBagEquip
    )");
    EXPECT_EQ(partsInSlot(), 1u);
    EXPECT_LT(std::stoi(label("labPhys")), attack);
    EXPECT_EQ(std::stoll(label("labZhanLi")),
              server->shared<practice::Sheets>().powerOf(role().record()));
    // The points are earned on the server while the sheet is open; the label must go from "0 / "
    // to "5 / " without reopening.
    practice::earn(role(), Value::table({{"exp", 5}}));
    play("wait 0.1");
    EXPECT_TRUE(label("labEXP").starts_with("5 / "));
}

TEST_F(CharacterSheetTest, TheOwnSheetFollowsAHaloThatIsToldLate) {
    logInAsHero(60);
    play("open UIRole");
    const int attack = std::stoi(label("labPhys"));
    // The sheet is already open when the halo becomes known, so its numbers have to be worked out
    // again on this push.
    push(protocolno::HALO_UPDATE, Value::table({{"step", 9}, {"lev", 5}}));
    EXPECT_GT(std::stoi(label("labPhys")), attack);
}

TEST_F(CharacterSheetTest, AnothersSheetHasHisPowerAndIgnoresTheOwnRole) {
    logInAsHero(20);
    const std::int64_t veteran = practice::Residents::all().front();
    the<DTRole>().sendGetOtherRole(veteran);
    play("wait for UIRole\nexpect no UIBagMoney\nexpect text Lv." +
         std::to_string(server->shared<practice::Residents>().levelOf(veteran)));
    const std::int64_t power =
        server->shared<practice::Sheets>().powerOf(practice::recordOf(*server, veteran));
    // This empties the first slot of the own role. The open sheet belongs to the veteran, so its
    // slot keeps both children and its power stays.
    push(protocolno::PLAYER_EQUIP_UPDATE, Value::table({{1, ItemRecord().values()}}));
    EXPECT_EQ(partsInSlot(), 2u);
    EXPECT_EQ(label("labZhanLi"), std::to_string(power));
    play("tap btnBody1\nwait for UIBagEquip\nexpect no text 脱下");
}

TEST_F(CharacterSheetTest, AnothersGuildIsNamedIfTheServerTellsIt) {
    logInAsHero(20);
    const practice::Guild& guild = server->shared<practice::Guilds>().all().begin()->second;
    the<DTRole>().sendGetOtherRole(guild.president());
    play("wait for UIRole\nexpect text " + guild.name + "\npicture sheet-guild.png");
    the<UIMgr>().closeAll();
    // Guild id 0 means no guild, whereas an id without a name and a missing id both read as
    // unknown.
    for (const auto& [player, shown] : {std::pair(Value::table({{"guildID", 0}}), "[未加入公会]"),
                                        {Value::table({{"guildID", 3}}), "[不详]"},
                                        {Value::table(), "[不详]"}}) {
        // The player is captured by copy because the courier stays set after the loop and its list
        // are gone.
        server->setCourier(
            [player](const Value& message) -> std::vector<practice::Server::Delivery> {
                Value told = message;
                if (message["m"] == Value(protocolno::PLAYER_GET_OTHER_INFOR))
                    told.set("p", Value::table({{"player", player}}));
                return {{told, 0}};
            });
        passSeconds(0.1);
        the<DTRole>().sendGetOtherRole(guild.president());
        play("wait for UIRole");
        EXPECT_EQ(label("labUnion"), shown);
        the<UIMgr>().closeAll();
    }
}

TEST_F(CharacterSheetTest, ValuesAreRoundedDownAndNeverBelowNothing) {
    logIn("小梅");
    OtherPlayer& other = the<DTRole>().mOtherPlayer.emplace();
    other.playerId = 77;
    // 123.9 is cut to 123, -4 is raised to 0, and the health, which has no entry here, also reads
    // 0.
    other.attribute = {{Attr::physicalAttack, 123.9}, {Attr::magicAttack, -4}};
    play(R"(open UIRole {"playerId": "77"})");
    EXPECT_EQ(label("labPhys") + " " + label("labMagic") + " " + label("labHP"), "123 0 0");
}

}  // namespace
}  // namespace game

/*
 * Brings a rich hero with long names into each kind of place, takes a picture of the display there
 * and reports texts that are badly laid out and buttons that a notice would cover. The fixture
 * connects and logs in; each test then enters its place, fights until the wanted part of the
 * display is shown and calls lookAt(). Tests that visit several bosses in turn must finish one
 * fight before they go on to the next.
 */
#include "practice/guild/Guilds.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/fight/UICombo.h"
#include "src/ui/hud/town/UIMajorIcon.h"
#include "tests/screens/Blemishes.h"
#include "tests/screens/Extremes.h"
#include "tests/ui/Challenger.h"

// The heads-up display of every kind of place, with the longest names and the largest numbers;
// `./look screen Hud` takes its pictures.

namespace game {
namespace {

class HudLongTest : public Challenger {
protected:
    HudLongTest() {
        connect();
        // Done between connecting and logging in, so that it already holds for what the server
        // tells at the log-in.
        lengthenWhatIsTold(*server);
        logInAsHero(60);
        makeRich(role());
        settle();
    }

    static void expectNoBlemish() {
        // ADD_FAILURE does not end the test, so one run lists all blemishes of a place.
        for (const std::string& blemish : blemishesOf(hud())) ADD_FAILURE() << blemish;
    }

    void lookAt(const std::string& place) {
        SCOPED_TRACE(place);
        play("picture Hud_" + place + ".png");
        expectNoBlemish();
        // Comes last because it raises a notice, which would otherwise stand in the picture.
        for (const std::string& button : coveredByNotice(hud())) ADD_FAILURE() << button;
    }

    /// The hero fights by himself until that is shown, and has a long combo then.
    void fightUntil(const std::string& shown) {
        // attempt() gives an empty text when nothing was in the way, so the button is tapped only
        // where it is shown.
        if (attempt("expect btnAutoFight").empty()) play("tap btnAutoFight");
        play("patience 60\n wait for " + shown);
        the<DTRole>().setHitCombo(998);
        hud().combo->onPlayerHit();
        passSeconds(0.3);
    }

    static void trackTheLongestQuest() {
        std::string action, title;
        // Action and title are chosen apart, so the two may come from different quests and make a
        // pair harder than any real one. Lengths are in bytes, and of equals the first stays.
        for (const PlotQuestRow& quest : the<Tables>().TB_plotQuest) {
            for (const auto& words : quest.questGuideTitle) {
                if (words.action.size() > action.size()) action = words.action;
                if (words.title.size() > title.size()) title = words.title;
            }
        }
        setText(&hud(), "desc1", action);
        setText(&hud(), "desc2", title);
        setText(&hud(), "desc3", "60级可接");
    }

    static bool isCleared() {
        const auto isAlive = [](const Entity* one) { return one->attribute[Attr::hp] > 0; };
        // Also true where there is no monster at all, so it says something only once the monsters
        // have come.
        return std::ranges::none_of(the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER),
                                    isAlive);
    }
};

TEST_F(HudLongTest, InTown) {
    the<DTRole>().mFight = 9999999;
    // The field is set directly, so the change has to be announced by hand.
    the<NotifyMgr>().push(DTRole::POWER_CHANGED);
    play(R"(
        server pushes CHAT_VOICE_PUBLISH {"name": "青禾", "vip": 10, "player_id": 1020, "message": "今晚八点迷宫门口集合，过时不候，带足干粮"}
        wait 4
    )");
    trackTheLongestQuest();
    lookAt("town");
    play("tap menu_btn\n wait 1");
    lookAt("town_folded");
}

TEST_F(HudLongTest, BeforeADungeonsBoss) {
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18010012}}));
    fightUntil("bossName");
    lookAt("dungeon");
}

TEST_F(HudLongTest, InATeam) {
    ask(protocolno::TEAM_CREATE, Value::list({35, 1}));
    passSeconds(15);
    enterBy(protocolno::TEAM_START_FIGHT, {});
    fightUntil("comboNum");
    lookAt("team");
}

TEST_F(HudLongTest, InTheArena) {
    enterBy(protocolno::ARENA_FIGHT_PEOPLE, Value::table({{"ranking", 121}}));
    play("wait 1");
    lookAt("arena_salute");
    play("wait for typeTime\n wait 0.2");
    lookAt("arena");
}

TEST_F(HudLongTest, InTheLabyrinth) {
    // Today's level is set to 4 before the hero asks for level 5, the next one.
    setTruth("maze", Value::table({{"today_lev", 4}, {"maze", Value::table()}}));
    enterBy(protocolno::MAZE_LOGIN_IN_LEV, Value::table({{"maze_lev", 5}}));
    fightUntil("comboNum");
    lookAt("labyrinth");
}

TEST_F(HudLongTest, InAWorldEvent) {
    enterBy(protocolno::WORLD_EVENTS_CHALLENGE, Value::table({{"id", 16030001}}));
    fightUntil("comboNum");
    lookAt("event");
}

TEST_F(HudLongTest, BeforeEachWorldBoss) {
    constexpr int Bosses = 4;
    for (int boss = 1; boss <= Bosses; ++boss) {
        const int map = the<Tables>().TB_worldboss.find(boss)->mapID;
        enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", map}}));
        play("patience 30\n wait for text 即将开始");
        if (boss == 1) lookAt("worldBoss_countdown");
        play("wait until gone text 即将开始\n wait 4");
        fightUntil("comboNum");
        play("wait for rankName_5\n wait for bossName");
        // The countdown is pictured for the first boss only, the fight for all four.
        lookAt("worldBoss" + std::to_string(boss));
        // The last one returns until the time is up.
        if (boss == Bosses) break;
        // The confirm window marks the end of the fight. It must be answered and the town reached
        // before the next boss can be entered.
        slayUntil([] { return the<UIMgr>().isExistConfirm(); });
        play("tap text 确定");
        awaitTown();
    }
}

TEST_F(HudLongTest, BeforeEachGuardianOfAGuild) {
    auto& guilds = server->shared<practice::Guilds>();
    // The guild must exist before mates are admitted, because the result of of() is dereferenced.
    guilds.found("问剑阁", playerId);
    guilds.tellStanding(playerId);
    for (const std::int64_t mate : {1009, 1019, 1029, 1039})
        guilds.admit(*guilds.of(playerId), mate);
    // The server's clock is moved on by two minutes between the two taps on the same button, and
    // the second tap leads to the fight.
    play(R"(
        server time 2024-05-03 19:09:55
        open UISActivity3
        wait 0.5
        tap joinBtn
        wait for text 参   战
        server time 2024-05-03 19:11:55
        tap joinBtn
    )");
    awaitFight();
    passSeconds(2);
    lookAt("guild_gathering");
    passSeconds(4);
    for (int guardian = 1; guardian <= 4; ++guardian) {
        const int before = the<SceneMgr>().getSceneId();
        // Holds the key for half a second at a time until the scene changes, at most 40 times or
        // about 20 seconds, so a blocked way cannot hang the test.
        for (int stride = 0; stride < 40 && the<SceneMgr>().getSceneId() == before; ++stride) {
            play("hold d 0.5");
        }
        passSeconds(1);
        fightUntil("comboNum");
        play("wait for text 我的伤害\n wait for bossName");
        lookAt("guild" + std::to_string(guardian));
        // No monster may be left alive before the hero walks on to the next guardian.
        slayUntil(isCleared);
    }
}

}  // namespace
}  // namespace game

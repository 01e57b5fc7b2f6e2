/*
 * Provides the ground on which scene tests stand: real maps and tables, a practice server, and one
 * object in place of the interfaces above the scene. OnMap sets up the services, logs in and
 * registers the scene's messages; a test then shows a map, pushes messages and lets time pass.
 * What the scene says to its surroundings ends up as lines in `guests.told`, what it asks of the
 * server in `sent`. Both lists only grow unless a test clears them, so counts cover everything
 * since the login.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <vector>

#include "engine/file/Files.h"
#include "engine/file/Storage.h"
#include "engine/sound/AudioPlayer.h"
#include "src/base/NotifyMgr.h"
#include "src/state/StateMessages.h"
#include "src/world/role/FightGuide.h"
#include "src/world/scene/CacheFollower.h"
#include "src/world/scene/CopyEnd.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneGuests.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/scene/SceneScreens.h"
#include "tests/engine/Game.h"
#include "tests/support/PlayedRole.h"
#include "tests/support/Pretended.h"
#include "tests/support/TempFolder.h"

namespace game {

/// Stands in for all that a scene asks of the floors and rooms above it, and writes down what it
/// is told, in order.
struct PretendedGuests : SceneScreens, SceneHud, Plots, FightGuide, WayFinder, ArenaFight {
    std::vector<std::string> told;
    /// The kinds of cut-scenes that are due.
    std::vector<std::string> duePlots;
    // Kept when a cut-scene begins and never called from here: the test calls it when the
    // cut-scene should end, and sets `isPlaying` back itself.
    std::function<void()> onPlotEnd;
    // Tests may set this without any due plot; the scene sees just the answer of isPlayState().
    bool isPlaying = false;
    // While true, the guide's answer keeps new monsters from being let in.
    bool holdsMonsters = false;
    std::optional<int> goal;

    void tell(const std::string& what) { told.push_back(what); }
    void tell(const std::string& what, int number) { tell(what + " " + std::to_string(number)); }
    // Whole lines are compared: "auto-fight" does not count "auto-fight anew", and a wave has to
    // be asked for with its number, as in "wave 1".
    auto timesTold(const std::string& what) const { return std::ranges::count(told, what); }

    void initMain(GameScene* scene) override {
        // The main screen is an empty node, there so that the scene has something to hang its
        // parts on.
        scene->uiMain = scene->add(engine::make<engine::Node>());
    }
    void initTipsLayer(GameScene&) override {}
    void openLoading() override { tell("loading"); }
    void setLoadingPercent(double percent) override { tell("loaded", static_cast<int>(percent)); }
    void openReadyUI() override { tell("ready screens"); }

    void addKeyboardLayer(GameScene&) override { tell("keyboard"); }
    void autoFight(bool rebind) override { tell(rebind ? "auto-fight anew" : "auto-fight"); }
    void releaseStick() override { tell("stick"); }
    void handOverHero() override {}
    void updateMonsterDieCount() override { tell("dead"); }
    void updataBarrageData(int) override { tell("barrage"); }
    void AddCount(int waveTag) override { tell("wave", waveTag); }
    std::shared_ptr<engine::Node> createSkillRemind() override {
        tell("new skill");
        return engine::make<engine::Node>();
    }

    // A kind is used up when it is played: std::erase() takes out all equal entries, so a second
    // question about the same kind gets false unless the test lists it again.
    bool hasOpenPlot(int, const std::string& kind, std::function<void()> onEnd) override {
        if (std::erase(duePlots, kind) == 0) return false;
        onPlotEnd = std::move(onEnd);
        return isPlaying = true;
    }
    std::vector<std::string> openingCastOf(int) const override { return {}; }
    bool isPlayState() const override { return isPlaying; }
    // Dropping is not ending: `onPlotEnd` is not called.
    void dropPlots() override { isPlaying = false; }

    void checkGameLevelCondition(int) override { tell("guide"); }
    void checkIfHideBtn(int) override {}
    void checkWhenSceneGuideBefore(int) override { tell("guide before"); }
    bool checkIsloadMonster() override { return holdsMonsters; }
    void checkWhenSceneGuide(int) override { tell("guide first"); }
    void checkSecondMonster() override { tell("guide second"); }
    void leaveScene() override { tell("guide leaves"); }
    void endGuideSkillTips(const std::string&) override {}
    void ultimateGuideFunc(int, std::optional<int>) override {}

    std::optional<int> targetSceneId() const override { return goal; }
    bool leadsPast(const DoorRow&) const override { return false; }
    // Notes just the first chapter, so the list must not be empty.
    void doorToTarget(const std::vector<int>& chapters) override { tell("way to", chapters[0]); }
    void autoCheckFindWay() override { tell("way on"); }
    void setOutAgain() override {}
    void changeTask() override {}
    void updateRival(float) override { tell("rival"); }
    void destroy() override { tell("arena ends"); }
};

/// Real maps without screens. The practice server is only the other end of the line here: it holds
/// its tongue about scenes, and the test says what it would.
class OnMap : public Game, public PlayedRole {
protected:
    static constexpr int Town = 18029000;
    static constexpr int Bamboo = 18020001;
    /// A dungeon with a door to `SlopeTop`.
    static constexpr int Slope = 18020003;
    static constexpr int SlopeTop = 18020004;
    static constexpr int SlopeDoor = 18030103;
    static constexpr int Arena = 18029030;
    static constexpr int Wolf = 12001001;
    // The packaged table is not where these two come from: addMonstersWithEntrances() adds them,
    // and the numbers have to match its rows.
    static constexpr int WolfThatWalksIn = 1;
    static constexpr int WolfThatFadesIn = 2;
    static constexpr int Jar = 13060001;
    static constexpr int Carver = 11000001;

    // The order matters. Files and tables come first because the rest reads them, the guests are
    // lent before the scene manager starts, and the extra monsters are in the table before any map
    // is shown. The server is overheard only after the login, so `sent` begins without the login's
    // requests.
    OnMap() {
        using engine::Services;
        Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER, folder / "own"));
        providePackaged();
        Services::provide(std::make_unique<engine::Storage>(folder / "settings.json"));
        Services::provide<engine::AudioPlayer>(std::make_unique<engine::SilentPlayer>());
        tips = &HeardTips::provide();
        screens = &PretendedScreens::provide();
        // Lent and not handed over: the guests remain a member of the fixture, so a test can set
        // their answers and read their list.
        Services::lend<SceneScreens>(guests);
        Services::lend<SceneHud>(guests);
        Services::lend<Plots>(guests);
        Services::lend<FightGuide>(guests);
        Services::lend<WayFinder>(guests);
        Services::lend<ArenaFight>(guests);
        the<CacheFollower>().init();
        the<CopyEnd>().init();
        addMonstersWithEntrances();

        registerStateMessages(the<ProtocolMgr>());
        startServer();
        logIn("小梅");
        the<SceneMgr>().init();
        the<SceneMgr>().registerMsg();
        server->overhear([this](const practice::Request& request) {
            sent.emplace_back(request.message, request.payload);
        });
        server->refuse(protocolno::COMMON_SCENE_CHANGE, msgno::SUCCESS);
    }
    // The fight and the map are ended before the errors are looked at, so that mistakes made while
    // leaving count too. Every test must thus finish without an error, besides its own checks.
    void TearDown() override {
        the<SceneMgr>().endFightManagers();
        the<SceneMgr>().runEmptyScene();
        EXPECT_EQ(errors, std::vector<std::string>());
        server.reset();
        Game::TearDown();
    }

    // The sixth and seventh values are the place in map units, and the last one is the hit points.
    // The same name for everybody is what notices about a player show.
    static Value playerRecord(std::int64_t id, double x = 300, double y = 100, double hp = 500) {
        return Value::list({id, "过客", 1, 5, 0, x, y, 1, hp});
    }
    // The fourth and fifth values are a tile and not a point: column 40, row 5 comes out as (800,
    // 100).
    static Value monsterRecord(int id, int monsterId = Wolf) {
        return Value::list({id, monsterId, 100, 40, 5, 0});
    }

    /// The map is shown at once, with the hero on it.
    MapScene& showMap(int sceneId) {
        // A map that is already shown is left by way of the empty scene first, so a second call
        // for it starts afresh instead of going on with the old one.
        if (the<SceneMgr>().getSceneId() == sceneId) the<SceneMgr>().runEmptyScene();
        the<SceneMgr>().aimSceneId = sceneId;
        the<SceneMgr>().show(Value::table({{"p", playerRecord(playerId)}}));
        steps(1);
        return map();
    }
    static MapScene& map() { return *the<SceneMgr>().getMap(); }
    static Player& hero() { return *the<SceneMgr>().getCurrentPlayer(); }
    static Entity* find(const std::string& entityId) { return the<SceneMgr>().getEntity(entityId); }
    static auto countOf(ENTITYTYPE type) {
        return std::ssize(the<SceneMgr>().getEntitiesByType(type));
    }

    // Moves game and server together, the game first in each turn; steps() alone leaves the server
    // standing. The quotient is rounded, since a division of doubles may end just below the whole
    // number and would lose a step if cut off.
    void pass(double seconds) {
        for (auto left = std::lround(seconds / engine::Director::StepSeconds); left > 0; --left) {
            steps(1);
            server->step(engine::Director::StepSeconds);
        }
    }
    /// The payloads of the requests with this number so far.
    std::vector<Value> sentOf(int message) {
        // A step of no length lets the server take in what is under way without moving its clock.
        server->step(0);
        std::vector<Value> payloads;
        for (const auto& [number, payload] : sent) {
            if (number == message) payloads.push_back(payload);
        }
        return payloads;
    }
    /// From now on these events are among what the guests were told, with their data.
    void listenTo(const std::string& event) {
        the<NotifyMgr>().reg(event, engine::callback<&OnMap::hear>(this));
    }

    // Declared ahead of the other members, so it exists before them and is destroyed after them.
    const TempFolder folder;
    PretendedGuests guests;
    HeardTips* tips;
    PretendedScreens* screens;
    /// Each message by its number, with its payload.
    std::vector<std::pair<int, Value>> sent;

private:
    static void addMonstersWithEntrances() {
        auto& monsters = the<Tables>().TB_monster;
        // The packaged text is read again with two rows behind it, which start on a line of their
        // own thanks to the line break at the head of the literal. Both take over everything from
        // the wolf 12001001 except the way they appear. Any complaint of the reader fails the
        // test.
        const auto mistakes = monsters.read(the<engine::Files>().read(monsters.path()) + R"(
1 like 12001001
    appearAction: walk, (0.5, 200, 0)

2 like 12001001
    appearAction: 2, (0.5, 0, 0)
)");
        EXPECT_EQ(mistakes, std::vector<std::string>());
    }
    // Prefers the "entityId" of the data, then the data's own text, and otherwise notes the bare
    // name. A death of monster1 thus becomes "oneRoleDie monster1".
    void hear(const NotifyEvent& event) {
        const std::string data = event.data["entityId"].text(event.data.text());
        guests.tell(data.empty() ? event.name : event.name + " " + data);
    }
};

}  // namespace game

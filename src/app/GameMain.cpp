/*
 * Starts the game's managers and takes them down again at logout. enterGameMain runs the one-time
 * part and then opens the login screen; the other steps follow later through the LifePoints
 * interface, under which the object lends itself. Interfaces are lent to the service registry
 * here, so that lower code can reach a manager without knowing its class. The sequence of the
 * calls is the start and end order of the whole game, so a new line needs its place chosen with
 * care.
 */
#include "src/app/GameMain.h"

#include "engine/base/Services.h"
#include "engine/draw/ShaderCache.h"
#include "engine/widget/Widget.h"
#include "src/app/ScreenTypes.h"
#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"
#include "src/net/HeartMgr.h"
#include "src/net/ProtocolMgr.h"
#include "src/state/StateMessages.h"
#include "src/tables/Tables.h"
#include "src/ui/arena/ArenaDisplay.h"
#include "src/ui/copies/SweepResults.h"
#include "src/ui/guide/GuideScreens.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/login/LoginQueue.h"
#include "src/ui/login/UILoginEnter.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/notices/TipsMgr.h"
#include "src/ui/quests/TaskMgr.h"
#include "src/ui/stack/ScreenNews.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/arena/PVPMgr.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/resources/SwitchSceneDataMgr.h"
#include "src/world/scene/CacheFollower.h"
#include "src/world/scene/CopyEnd.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/ClickEntityMgr.h"
#include "src/world/story/FindWayMgr.h"
#include "src/world/story/PlotMgr.h"
#include "src/world/story/SceneGuide.h"

namespace game {

using namespace engine;

namespace {

// In this order at every login.
void registerMessages(ProtocolMgr& protocol) {
    // Each entry looks up its manager inside the lambda, so the lookup happens when the entry
    // runs, not when it is added here.
    protocol.add([] { the<SceneMgr>().registerMsg(); });
    registerStateMessages(protocol);
    protocol.add([] { the<PVPMgr>().registerMsg(); });
    protocol.add([] { the<SweepResults>().registerMsg(); });
    protocol.add([] { the<PlotMgr>().registerMsg(); });
    protocol.add([] { the<ClickEntityMgr>().registerMsg(); });
    protocol.add([] { the<SceneGuide>().registerMsg(); });
    protocol.add([] { the<LoginQueue>().registerMsg(); });
    protocol.add([] { the<UIMgr>().registerMsg(); });
}

}  // namespace

void GameMain::enterGameMain() {
    initMgrOnce();
    the<UIMgr>().open<UILoginEnter>();
}

void GameMain::initMgrOnce() {
    // The result is dropped: the call is made only for what asking for the service brings about,
    // ahead of the managers below.
    the<Tables>();
    // What widgets are drawn with when they are dimmed and have no picture for that.
    the<ShaderCache>().add(DimShader, "res/shader/default.vsh", "res/shader/greyScale.fsh");
    Services::lend<LifePoints>(*this);
    // One object is lent under two interfaces, so a caller sees only the side of UIMgr that it
    // needs.
    Services::lend<Screens>(the<UIMgr>());
    Services::lend<SceneScreens>(the<UIMgr>());
    the<TipsMgr>().init();
    the<FightUpEffect>().init();
    Services::lend<Plots>(the<PlotMgr>());
    Services::lend<WayFinder>(the<FindWayMgr>());
    Services::lend<QuestErrands>(the<TaskMgr>());
    Services::lend<ArenaFight>(the<PVPMgr>());
    Services::lend<ArenaHud>(the<ArenaDisplay>());
    Services::lend<Minds>(the<AiMgr>());
    the<CacheFollower>().init();
    the<CopyEnd>().init();
    the<UIMainMgr>().init();
    the<ScreenNews>().init();
    the<GuideScreens>().init();
    addScreenTypes(the<UIMgr>());
    // A fight misses no press.
    the<Touches>().hearsEachTap = [] {
        // Asked anew at each call, so the answer follows the scene: true in a fight with no screen
        // open, false as soon as one opens over it.
        return the<SceneMgr>().isFightType() && !the<UIMgr>().isAnyOpen();
    };
    registerMessages(the<ProtocolMgr>());
    the<SceneMgr>().init();
}

void GameMain::initMgrWithLoginOnce() {
    the<SwitchSceneDataMgr>().init();
    the<GnetMgr>().init();
}

void GameMain::initMgrWithLoginEveryTime() {
    // Way data is cleared here as well as at logout, so a login does not depend on how the last
    // session ended.
    the<ProtocolMgr>().init();
    the<FindWayMgr>().cleanWayData();
}

void GameMain::deallocMgrWithLogin() {
    // HeartMgr stops while GnetMgr is still there; the state is cleaned only after GnetMgr has
    // been taken down.
    the<HeartMgr>().stop();
    the<GnetMgr>().dealloc();
    cleanStateAtLogout();
    the<FindWayMgr>().cleanWayData();
    the<PlotMgr>().breakOffPlots();
    the<SceneMgr>().endFightManagers();
    // The next role does not go on where this one was cut off.
    the<UIMainMgr>().isAutoFight = false;
    the<UIMgr>().clearReadyUI();
    the<SoundMgr>().StopAllSound();
}

}  // namespace game

/*
 * Takes the player from one map to the next, driven by server messages. A scene message runs
 * enter, which ends the old fight, puts up an empty scene with the loading screen and starts
 * loading for the new cast. At 100 percent the server is told, and its first-in-scene message runs
 * show, which builds the map named by `aimSceneId` and adds the hero. The other methods answer
 * questions about the running scene, pass cut-scene events on to the guide and the HUD, and hide
 * other players. Between two maps the running scene is no MapScene, so getMap gives null and its
 * callers fall back to a default.
 */
#include "src/world/scene/SceneMgr.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

#include "engine/base/Log.h"
#include "engine/scene/Actions.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/base/config.h"
#include "src/net/GnetMgr.h"
#include "src/net/htHelper.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/bag/CacheWearEquipTips.h"
#include "src/state/copies/CacheClearanceDesc.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/service/ActiveMgr.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/resources/SwitchSceneDataMgr.h"
#include "src/world/role/FightGuide.h"
#include "src/world/scene/CopyEnd.h"
#include "src/world/scene/DeadEndWatch.h"
#include "src/world/scene/EntityPushes.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/PicturesAhead.h"
#include "src/world/scene/SceneGuests.h"
#include "src/world/scene/SceneScreens.h"
#include "src/world/things/DropItemMgr.h"

namespace game {

using namespace engine;

namespace {

/// For the loading screen to be seen before the work begins.
constexpr double SecondsBeforeSwap = 0.5;
constexpr int BehindLoading = -1;
constexpr int NewPlayerScenes[] = {18029020, 18029021};

/// Those that the table has; each other one costs a line in the log.
template <class Table>
std::vector<int> castIds(const Value& list, const Table& table, const std::string& complaint) {
    std::vector<int> ids;
    for (const auto& [place, id] : list.entries()) {
        if (table.has(whole(id))) {
            ids.push_back(whole(id));
        } else {
            log::complain(complaint + std::to_string(whole(id)));
        }
    }
    return ids;
}

SceneCast castOf(const Value& payload) {
    const Tables& tables = the<Tables>();
    SceneCast cast{.mapId = whole(payload["map_id"]),
                   .npcs = {},
                   .monsters = castIds(payload["monster"], tables.TB_monster, "怪物表找不到id:"),
                   .barriers = castIds(payload["barrier"], tables.TB_barrier, "Unknown barrier "),
                   .skills = castIds(payload["skill"], tables.TB_skill_lev, "Unknown skill ")};
    // Unlike the ids above, an unknown one is logged but still kept in the cast.
    for (const auto& [place, id] : payload["npc"].entries()) {
        if (!tables.TB_npc.has(id.text()))
            log::complain("Unknown NPC " + std::to_string(whole(id)));
        cast.npcs.push_back(id.text());
    }
    // The actors of the opening cut-scene are not in the server's list, so they are added here to
    // be loaded with the rest.
    if (const auto* plots = follower<Plots>()) {
        const auto actors = plots->openingCastOf(cast.mapId);
        cast.npcs.insert(cast.npcs.end(), actors.begin(), actors.end());
    }
    return cast;
}

/// Everywhere else the player has a button to leave by.
void watchForDeadEnds(MapScene& map) {
    // Without a hero nothing can be done on this map, so only another scene can lead on.
    if (map.stage().hero() == nullptr) {
        DeadEndWatch::ofRunningScene().await(DeadEndWatch::NextScene);
    } else if (map.sceneType == SCENE_TYPE_ARENA) {
        DeadEndWatch::ofRunningScene().awaitDuelResult(0);
    } else if (SceneMgr::isNewPlayerScene(map.sceneId)) {
        DeadEndWatch::ofRunningScene().followFight();
    }
}

}  // namespace

void SceneMgr::registerMsg() {
    mHasAskedForTown = false;
    // The same method also takes the answers to switchTo, so it must cope with a change that is
    // announced as well as one that was asked for.
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_CHANGE, callback<&SceneMgr::switchCallback>(this));
    the<GnetMgr>().reg(protocolno::COMMON_ENTER_GAME, callback<&SceneMgr::enter>(this));
    the<GnetMgr>().reg(protocolno::COMMON_FIRST_IN_SCENE, callback<&SceneMgr::show>(this));
    registerEntityPushes();
    the<DropItemMgr>().registerMsg();
}

// Drops what belongs to a single map. enter calls it while the old scene is still the running one,
// before runEmptyScene replaces it.
void SceneMgr::endFightManagers() {
    the<CopyEnd>().forget();
    the<AiMgr>().destroy();
    the<DropItemMgr>().destroy();
    if (auto* arena = follower<ArenaFight>()) arena->destroy();
    if (auto* plots = follower<Plots>()) plots->dropPlots();
    if (auto* guide = follower<FightGuide>()) guide->leaveScene();
}

void SceneMgr::runEmptyScene() {
    const auto scene = make<GameScene>();
    the<SceneScreens>().initTipsLayer(*scene);
    replace(scene);
}

void SceneMgr::replace(const std::shared_ptr<GameScene>& scene) {
    // A load still running for the scene being left must not report progress to the one that
    // follows.
    the<SwitchSceneDataMgr>().cancel();
    // A slow motion ends with its map, before it has set the time right.
    the<Director>().setTimeScale(1);
    the<Director>().show(scene);
    // The layer is added to the scene itself, so each new scene needs its own.
    if (auto* hud = follower<SceneHud>()) hud->addKeyboardLayer(*scene);
}

void SceneMgr::switchTo(int mapId) {
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE, Value::table({{"map_id", mapId}}),
                        callback<&SceneMgr::switchCallback>(this));
}

void SceneMgr::switchCallback(const Value& message) {
    if (!isAllowed(message)) return;
    the<SoundMgr>().StopAllSoundByEffect();
    // The scene may come before the answer.
    if (message["g"].whole() <= mLastIdBefore) return;
    // For the server he may have left this fight, and then asking again does not bring him out.
    if (isFightType() || isEndOfFightShown()) {
        DeadEndWatch::ofRunningScene().await(DeadEndWatch::NextScene);
    }
}

// True if the message reports success. On failure it also tidies up: the map's doors learn of the
// refusal, and a map with a hero stops waiting for the next scene. During loading there is no map,
// so the wait goes on.
bool SceneMgr::isAllowed(const Value& message) const {
    if (isCallbackSuccess(message)) return true;
    // On the way to a map it is about another request, and that map is still awaited.
    if (MapScene* map = getMap()) {
        // One that has come without the hero leads nowhere.
        if (map->stage().hero()) {
            DeadEndWatch::ofRunningScene().stopAwaiting(DeadEndWatch::NextScene);
        }
        map->doors().onChangeRefused();
    }
    return false;
}

void SceneMgr::enter(const Value& message) {
    if (!isAllowed(message)) return;
    // He is on his way, whether or not that was also said in an answer.
    the<GnetMgr>().settle(protocolno::COMMON_SCENE_CHANGE);
    // Lets switchCallback tell late answers apart: if 40 is noted here, an answer whose "g" is 40
    // or less is passed over.
    mLastIdBefore = the<GnetMgr>().lastId();
    const SceneCast cast = castOf(message["p"]);
    // Set before loading starts, as onProgress and show both rely on it.
    aimSceneId = cast.mapId;
    endFightManagers();
    the<SwitchSceneDataMgr>().setCast(cast);
    switchToLoadingScene(cast);
}

void SceneMgr::switchToLoadingScene(const SceneCast& cast) {
    runEmptyScene();
    the<SceneScreens>().openLoading();
    // Runs as an action of the empty scene, thus after the old map has been replaced. What was
    // held is let go before the new pictures are asked for.
    const auto makeRoom = [this, cast] {
        the<SwitchSceneDataMgr>().letGo();
        getScene()->add(make<PicturesAhead>(cast), BehindLoading);
    };
    const auto swap = [this] {
        the<SwitchSceneDataMgr>().startProcess([this](double percent) { onProgress(percent); });
    };
    // The wait lies between the two steps, so PicturesAhead is already in the scene when the main
    // loading begins.
    getScene()->runAction(
        act::sequence(act::call(makeRoom), act::wait(SecondsBeforeSwap), act::call(swap)));
}

void SceneMgr::onProgress(double percent) {
    the<SceneScreens>().setLoadingPercent(percent);
    // Below 100 only the bar moves. What follows tells the server that loading is done, and the
    // loading scene then waits for show to replace it.
    if (percent < 100) return;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_COMPLETE);
    DeadEndWatch::ofRunningScene().await(DeadEndWatch::NextScene);
    the<htHelper>().sendLoginStepLog(ROLEACTION_SUCCESSSCENE);
    the<SoundMgr>().PlayerSoundByMapId(aimSceneId);
}

// Builds the awaited map and fills it. A repeated message for the map already shown is ignored,
// while entering the same map anew still works, since enter has put the loading scene in between.
void SceneMgr::show(const Value& message) {
    // Said a second time, it would empty the map of all who have come since.
    if (getMap() != nullptr && getSceneId() == aimSceneId) return;
    const std::shared_ptr<MapScene> map = MapScene::create(aimSceneId);
    if (!map) return giveUpScene();
    // Has to come before the calls below: isFightType, beginStory and others ask the running
    // scene, which must be the new map by then.
    replace(map);
    mHasAskedForTown = false;
    // What is told from now on is about the fight to come, through all its maps.
    if (!isFightType()) the<CacheClearanceDesc>().forget();

    MapStage& stage = map->stage();
    // The hero is added before watchForDeadEnds, which would otherwise take the map for one
    // without him.
    if (const auto hero = readPlayerRecord(message["p"], stage.getSceneType())) {
        addEntity(stage, *hero);
    }
    watchForDeadEnds(*map);
    stage.applyAutoFight(false);
    map->doors().addDoors();
    map->addLocalBarriers();
    stage.ground().areas().update();
    beginStory();
    the<CopyEnd>().onArrival();
    the<ActiveMgr>().checkWhetherToOpenLevelGift();
    the<CacheWearEquipTips>().offer();
    the<SceneScreens>().openReadyUI();
}

// Whoever names no map is sent to his town. When that is what is missing, asking again would only
// load it again, and nobody would ever be asked whether he wants to go on waiting.
void SceneMgr::giveUpScene() {
    log::complain("Scene " + std::to_string(aimSceneId) + " has no map");
    // The first failure sets the flag and asks for the town; a second one before any map has been
    // shown stops here. show and registerMsg clear the flag.
    if (std::exchange(mHasAskedForTown, true)) return;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
}

void SceneMgr::beginStory() {
    const int sceneId = getSceneId();
    auto* plots = follower<Plots>();
    // If the map opens with a cut-scene, the guide's check is left to plotEndPlayCallback, so that
    // it runs after the scene and not twice.
    const bool opensWithPlot = plots != nullptr && plots->hasOpenPlot(sceneId, Plots::BEGIN);
    if (auto* hud = follower<SceneHud>()) hud->updataBarrageData(sceneId);
    if (auto* guide = follower<FightGuide>()) {
        guide->checkGameLevelCondition(sceneId);
        if (!opensWithPlot) guide->checkWhenSceneGuideBefore(sceneId);
    }
}

GameScene* SceneMgr::getScene() const {
    return dynamic_cast<GameScene*>(the<Director>().scene());
}

MapScene* SceneMgr::getMap() const {
    // Null for the loading scene too, which is a plain GameScene.
    return dynamic_cast<MapScene*>(the<Director>().scene());
}

int SceneMgr::getSceneId() const {
    const MapScene* map = getMap();
    return map ? map->sceneId : -1;
}

std::optional<SceneType> SceneMgr::getSceneType() const {
    MapScene* map = getMap();
    return map ? std::optional(map->stage().getSceneType()) : std::nullopt;
}

bool SceneMgr::isFightType() const {
    // No map counts as a town, so this is false while loading.
    return getSceneType().value_or(SCENE_TYPE_TOWN) != SCENE_TYPE_TOWN;
}

bool SceneMgr::isNewPlayerScene(int mapId) {
    return std::ranges::count(NewPlayerScenes, mapId) > 0;
}

bool SceneMgr::isEndOfFightShown() {
    constexpr std::array Types = {"UILevelClearing", "UIFail", "UIResurgence", "UILabyrinthWin",
                                  "UILabyrinthFail"};
    return std::ranges::any_of(Types, openScreen<Node>);
}

Player* SceneMgr::getCurrentPlayer() const {
    MapScene* map = getMap();
    return map ? map->stage().hero() : nullptr;
}

Entity* SceneMgr::getEntity(const std::string& entityId) const {
    MapScene* map = getMap();
    return map ? map->stage().getEntity(entityId) : nullptr;
}

std::vector<Entity*> SceneMgr::getEntitiesByType(ENTITYTYPE type) const {
    MapScene* map = getMap();
    return map ? map->stage().getEntitiesByType(type) : std::vector<Entity*>();
}

Npc* SceneMgr::getNpcById(int npcId) const {
    for (Entity* entity : getEntitiesByType(ENTITYTYPE::NPC)) {
        // The list holds only entities of type NPC, which is what the cast relies on.
        auto* npc = static_cast<Npc*>(entity);
        if (npc->npcId == npcId) return npc;
    }
    return nullptr;
}

std::optional<Point> SceneMgr::getPointByDoorId(int doorId) const {
    MapScene* map = getMap();
    return map ? map->doors().getPointByDoorId(doorId) : std::nullopt;
}

void SceneMgr::showOrHideOtherPlayers() {
    if (isFightType()) return;
    isShowOtherPlayer = !isShowOtherPlayer;
    // Only hiding acts at once. When they are shown again, PlayerQueue::loadOne brings them back
    // one by one from its list.
    if (!isShowOtherPlayer) removeOtherPlayers(std::numeric_limits<int>::max());
}

void SceneMgr::removeOtherPlayers(int count) {
    if (getCurrentPlayer() == nullptr || !isPlayerCountSetValid(getMap()->sceneType)) return;
    // The list is a copy, so removing entities from the stage does not upset the loop.
    for (const Entity* player : getEntitiesByType(ENTITYTYPE::PLAYER)) {
        // The hero is tested first and does not use up the count: with a count of 2, the first two
        // others go.
        if (!player->isCurrent && count-- > 0) player->stage().removeEntity(player->entityId);
    }
}

void SceneMgr::addUICallback() {
    if (auto* guide = follower<FightGuide>()) guide->checkIfHideBtn(getSceneId());
}

void SceneMgr::plotStartPlayCallback() {
    showHud(false);
}

void SceneMgr::plotEndPlayCallback(const std::string& kind) {
    // Those held back come whichever cut-scene has ended, and before the guide looks at the scene.
    if (MapScene* map = getMap()) map->npcs().checkAddNpcs();
    if (kind == Plots::BEGIN) {
        if (auto* guide = follower<FightGuide>()) guide->checkWhenSceneGuideBefore(getSceneId());
    } else if (kind == Plots::END) {
        // The result of the fight is shown only after its closing cut-scene.
        the<CopyEnd>().showResult();
    }
    showHud(true);
}

void SceneMgr::showHud(bool isShown) {
    // A scene may have no HUD, and then there is nothing to show or hide.
    if (Node* hud = getScene()->uiMain.get()) hud->setVisible(isShown);
}

}  // namespace game

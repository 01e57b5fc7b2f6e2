#include "src/world/scene/SceneMgr.h"

#include "engine/scene/Actions.h"
#include "src/base/NumberHelpers.h"
#include "src/base/config.h"
#include "src/net/GnetMgr.h"
#include "src/net/htHelper.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/resources/SwitchSceneDataMgr.h"

namespace game {

using namespace engine;

namespace {

std::vector<int> wholes(const Value& list) {
    std::vector<int> numbers;
    for (const auto& [key, id] : list.entries()) numbers.push_back(whole(id));
    return numbers;
}

std::vector<std::string> texts(const Value& list) {
    std::vector<std::string> ids;
    for (const auto& [key, id] : list.entries()) ids.push_back(id.text());
    return ids;
}

}  // namespace

void SceneMgr::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_CHANGE, callback<&SceneMgr::switchCallback>(this));
    the<GnetMgr>().reg(protocolno::COMMON_ENTER_GAME, callback<&SceneMgr::enter>(this));
}

GameScene* SceneMgr::getScene() const {
    return dynamic_cast<GameScene*>(the<Director>().scene());
}

void SceneMgr::runEmptyScene() {
    the<SwitchSceneDataMgr>().cancel();
    auto scene = make<GameScene>();
    the<SceneScreens>().initTipsLayer(*scene);
    the<Director>().show(scene);
}

void SceneMgr::switchTo(int mapId) {
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE, Value::table({{"map_id", mapId}}));
}

void SceneMgr::switchCallback(const Value& message) {
    if (isCallbackSuccess(message)) the<SoundMgr>().StopAllSoundByEffect();
}

void SceneMgr::enter(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    const Value& payload = message["p"];
    aimSceneId = whole(payload["map_id"]);
    the<SwitchSceneDataMgr>().setCast({aimSceneId, texts(payload["npc"]),
                                       wholes(payload["monster"]), wholes(payload["barrier"]),
                                       wholes(payload["skill"])});
    switchToLoadingScene();
}

void SceneMgr::switchToLoadingScene() {
    constexpr double RestSeconds = 0.5;
    runEmptyScene();
    the<SceneScreens>().openLoading();
    getScene()->runAction(act::sequence(act::wait(RestSeconds), act::call([this] {
                                            the<SwitchSceneDataMgr>().startProcess(
                                                [this](double percent) { onProgress(percent); });
                                        })));
}

void SceneMgr::onProgress(double percent) {
    the<SceneScreens>().setLoadingPercent(percent);
    if (percent < 100) return;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_COMPLETE);
    the<htHelper>().sendLoginStepLog(ROLEACTION_SUCCESSSCENE);
    the<SoundMgr>().PlayerSoundByMapId(aimSceneId);
}

}  // namespace game

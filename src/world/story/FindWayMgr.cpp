#include "src/world/story/FindWayMgr.h"

#include <algorithm>

#include "src/base/Screens.h"
#include "src/state/followers/MenuFollowers.h"
#include "src/tables/Tables.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/FindWay.h"

namespace game {

using namespace engine;

std::optional<int> FindWayMgr::targetSceneId() const {
    return taskWayData ? std::optional(taskWayData->targetSceneId) : std::nullopt;
}

void FindWayMgr::doorToTarget(const std::vector<int>& chapters) {
    if (!taskWayData || taskWayData->targetType != TaskWayData::Type::Scene ||
        taskWayData->targetSceneId != the<SceneMgr>().getSceneId()) {
        return;
    }
    // The way may lead across the door of other chapters.
    const GamelevelRow* level = the<Tables>().TB_gamelevel.find(taskWayData->targetFubenId);
    if (level == nullptr || std::ranges::count(chapters, level->belongChapterId) == 0) return;
    const Value list = Value::list(std::vector<Value>(chapters.begin(), chapters.end()));
    const int copy = taskWayData->targetFubenId;
    cleanWayData();
    the<Screens>().openByType("UITollgate", Value::table({{"chapters", list}, {"level", copy}}));
}

void FindWayMgr::autoCheckFindWay() {
    if (taskWayData) FindWay::walkWithinScene(*taskWayData);
}

void FindWayMgr::changeTask() {
    if (the<SceneMgr>().getCurrentPlayer() == nullptr) return;
    if (taskWayData) FindWay::stop();
    cleanWayData();
    if (auto* hud = follower<MenuHud>()) hud->showGuidePointer();
}

}  // namespace game

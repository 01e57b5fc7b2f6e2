/*
 * Remembers one goal at a time and answers the scene's questions about it. Setting a goal takes
 * the stick away from the player. It lasts until a door opens on it, the task changes or somebody
 * cleans it, so a walk through several scenes can be resumed. Reaching a fitting chapter door uses
 * the goal up and opens the choice of copies there.
 */
#include "src/world/story/FindWayMgr.h"

#include <algorithm>

#include "engine/input/Touches.h"
#include "engine/scene/Director.h"
#include "src/base/Screens.h"
#include "src/state/followers/MenuHud.h"
#include "src/state/quests/CacheTask.h"
#include "src/tables/Tables.h"
#include "src/world/role/Player.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/scene/SceneScreens.h"
#include "src/world/story/FindWay.h"

namespace game {

using namespace engine;

namespace {

/// Of somebody who taps on and on at what has sent him.
constexpr double TappingPace = 1;

/// One under way in which this person has something to tell; null without any.
const PlotQuestRow* questToTalkTo(int npcId) {
    for (const TaskEntry& task : the<CacheTask>().getTasks()) {
        const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(task.id);
        // Only the last target of a quest counts here, and its person is kept as text: 1203 is
        // compared as "1203".
        if (task.state == QUEST_STATUS_INCOMPLETE && !quest->taskNpc.empty() &&
            !quest->target.empty() && quest->target.back().npcRefId == std::to_string(npcId)) {
            return quest;
        }
    }
    return nullptr;
}

}  // namespace

void FindWayMgr::setFindWayData(const TaskWayData& way) {
    if (auto* hud = follower<SceneHud>()) hud->releaseStick();
    taskWayData = way;
    // doorToTarget measures from this step how long ago the player was sent.
    mSentAtStep = the<Director>().stepCount();
}

std::optional<int> FindWayMgr::targetSceneId() const {
    return taskWayData ? std::optional(taskWayData->targetSceneId) : std::nullopt;
}

// Holds only for a copy, in the present town, whose chapter is on the door's list. A level without
// a row is behind no door.
bool FindWayMgr::isGoalBehindDoorOf(const std::vector<int>& chapters) const {
    if (!taskWayData || taskWayData->targetType != TaskWayData::Type::Scene ||
        taskWayData->targetSceneId != the<SceneMgr>().getSceneId()) {
        return false;
    }
    const GamelevelRow* level = the<Tables>().TB_gamelevel.find(taskWayData->targetFubenId);
    return level != nullptr && std::ranges::count(chapters, level->belongChapterId) > 0;
}

bool FindWayMgr::leadsPast(const DoorRow& door) const {
    const Player* hero = the<SceneMgr>().getCurrentPlayer();
    const bool isSteered = hero != nullptr && hero->moveActionInstance.isActiveMove();
    // Without a goal, or with the player steering, no door is passed by on the goal's account.
    if (!taskWayData || isSteered) return false;
    switch (door.doorType) {
        case DoorRow::DoorTypeIs::chapter: return !isGoalBehindDoorOf(door.charpterList);
        case DoorRow::DoorTypeIs::worldMap:
            // The world map leads out of town, so it is passed exactly when the goal is in this
            // one.
            return taskWayData->targetSceneId == the<SceneMgr>().getSceneId();
        default: return false;
    }
}

void FindWayMgr::doorToTarget(const std::vector<int>& chapters) {
    if (!isGoalBehindDoorOf(chapters)) return;
    const Value list = Value::list(std::vector<Value>(chapters.begin(), chapters.end()));
    // Kept aside, since cleaning the goal on the next line empties the place that it is read from.
    const int copy = taskWayData->targetFubenId;
    cleanWayData();
    the<Screens>().openByType("UITollgate", Value::table({{"chapters", list}, {"level", copy}}));
    // Whoever still taps where he was sent from would choose another copy there.
    const auto stepsSince = static_cast<double>(the<Director>().stepCount() - mSentAtStep);
    // With steps of 0.05 s this would apply to doors reached in fewer than 20 steps.
    if (stepsSince * Director::StepSeconds < TappingPace) the<Touches>().missSecondTap(TappingPace);
}

void FindWayMgr::autoCheckFindWay() {
    // Within the running scene only. setOutAgain also compares towns and may head for the world
    // map.
    if (taskWayData) FindWay::walkWithinScene(*taskWayData);
}

bool FindWayMgr::leadToTalk(int npcId) {
    const PlotQuestRow* quest = questToTalkTo(npcId);
    if (quest == nullptr) return false;
    // The goal lies in the present scene, so the walk that follows goes straight to the person and
    // never to a door.
    setFindWayData({.taskId = quest->refid,
                    .targetType = TaskWayData::Type::Npc,
                    .targetSceneId = the<SceneMgr>().getSceneId(),
                    .npcId = npcId});
    FindWay::toFindTargetAction();
    if (auto* hud = follower<MenuHud>()) hud->showGuidePointer(false);
    // The street moves on below his finger, and a tap on it would steer him away.
    the<Touches>().missSecondTap(TappingPace);
    return true;
}

void FindWayMgr::setOutAgain() {
    FindWay::toFindTargetAction();
}

void FindWayMgr::changeTask() {
    if (the<SceneMgr>().getCurrentPlayer() == nullptr) return;
    // Has to come before the goal is cleaned, which is what tells a led walk from any other.
    if (taskWayData) FindWay::stop();
    cleanWayData();
    if (auto* hud = follower<MenuHud>()) hud->showGuidePointer(true);
}

}  // namespace game

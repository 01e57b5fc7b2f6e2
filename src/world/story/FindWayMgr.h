#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "src/world/scene/SceneGuests.h"

namespace game {

/// Where a quest wants the hero: at the door of a copy, or with somebody.
struct TaskWayData {
    enum class Type { Scene, Npc };

    int taskId = 0;
    Type targetType = Type::Scene;
    /// The town that holds it.
    int targetSceneId = 0;
    int targetFubenId = 0;
    int npcId = 0;
};

/// Keeps the goal of a walk over changes of scene, and takes the walk up again wherever the scene
/// reports: when its people are there, and at a door. `FindWay` does the walking.
class FindWayMgr : public WayFinder {
public:
    /// From now on the hero is led: he hears no more of the stick and keys that are held down.
    void setFindWayData(const TaskWayData& way);
    const std::optional<TaskWayData>& getFindWayData() const { return taskWayData; }
    void cleanWayData() { taskWayData.reset(); }
    /// Where the talk of a quest under way waits for this person, the hero is led there. False for
    /// anybody else.
    bool leadToTalk(int npcId);

    std::optional<int> targetSceneId() const override;
    bool leadsPast(const DoorRow& door) const override;
    void doorToTarget(const std::vector<int>& chapters) override;
    void autoCheckFindWay() override;
    void setOutAgain() override;
    void changeTask() override;

private:
    bool isGoalBehindDoorOf(const std::vector<int>& chapters) const;

    std::optional<TaskWayData> taskWayData;
    std::int64_t mSentAtStep = 0;
};

}  // namespace game

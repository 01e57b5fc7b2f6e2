#pragma once

namespace game {

struct TaskWayData;

/// Walks the hero towards the goal of a quest. Where the door or the person is missing, or no path
/// leads there, he stays where he is.
class FindWay {
public:
    /// To the goal that `FindWayMgr` holds; in another town first to the door of the world map.
    static void toFindTargetAction();
    /// Makes the door of that level the goal and sets out; nothing for an unknown level.
    static void findFuben(int levelId);
    /// To the copy's door or to the person, if the running scene has them. With the person,
    /// "UIFindNpc" opens.
    static void walkWithinScene(const TaskWayData& way);
    /// Ends such a walk. One who is steered runs on.
    static void stop();
};

}  // namespace game

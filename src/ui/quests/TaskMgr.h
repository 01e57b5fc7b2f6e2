#pragma once

#include <optional>

#include "src/net/Requests.h"
#include "src/ui/hud/menu/QuestTracker.h"

namespace game {

struct PlotQuestRow;
struct QuestTarget;

/// Takes quests, hands them in and goes where they lead, for the tracker and the quest screens
/// alike. It outlives them, so an answer counts also when whoever asked has closed.
class TaskMgr : public QuestErrands {
public:
    void sendTaskAccept(int questId) override;
    void sendTaskFinish(int questId) override;
    /// The reward of a quest that comes in rounds; twice as much for ingots.
    void sendTaskClaim(int questId, bool isDouble);
    /// Has another drawn in place of that quest.
    void sendTaskFresh(int questId);
    /// A walk to a door or to somebody, or a screen. A walk that was under way ends.
    void goTask(int questId) override;

    /// The quest that was last asked to be taken or handed in.
    std::optional<int> getMBeforeTaskId() const { return mBeforeTaskId; }

private:
    static void recvTaskAccept(int questId, const engine::Value& message);
    static void recvTaskFinsh(int questId, const engine::Value& message);
    static void recvTaskClaim(const engine::Value& message);
    static void recvTaskFresh(int questId, const engine::Value& message);
    static void DiffTaskTargets(const QuestTarget& target, const PlotQuestRow& quest);

    Requests mRequests;
    std::optional<int> mBeforeTaskId;
};

}  // namespace game

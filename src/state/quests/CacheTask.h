#pragma once

#include <optional>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/rules/quests/QuestRules.h"

namespace game {

/// One quest that the role has or could take.
struct TaskEntry {
    int id = 0;
    int state = QUEST_STATUS_NONE;
    /// How far its target is reached, as the target's kind counts it; or a list that begins with
    /// it.
    engine::Value order;
    /// Of daily and guild quests.
    int star = 0;
    std::optional<int> ring;

    static TaskEntry of(const engine::Key& id, const engine::Value& values);
};

/// The role's quests in the order in which every list shows them, and those among them that the
/// rest of the game follows: the main quest, the one of the day and the guild's. The quest screens
/// send the requests and hand in here what was answered.
class CacheTask : public engine::Owner {
public:
    /// The event after the server has told of quests; its data is one that has taken another's
    /// place.
    static constexpr const char* CHANGED = "onQuestsChanged";

    void registerMsg();
    void init();
    void cleanData() { init(); }

    /// Takes the whole list: quest to its values.
    void setTaskData(const engine::Value& quests);
    /// That one has been handed in. Not every server says so before the next login.
    void noteSubmitted(int questId);
    /// Finds the followed quests anew.
    void setTargetTaskId();
    /// An accepted quest has another state, or another quest in its place: a table of that one.
    void refreshTaskData(int oldId, const engine::Value& successor);

    const std::vector<TaskEntry>& getTasks() const { return mTasks; }
    const std::vector<int>& getTaskIdTable() const { return mIds; }
    bool isTaskInTable(int id) const { return getIndexByTaskId(id).has_value(); }
    /// Place in the list of ids, from 1.
    std::optional<int> getIndexByTaskId(int id) const;
    /// The place where the last replacement happened.
    std::optional<int> getBeforeIndex() const { return mBeforeIndex; }

    std::optional<int> getMainId() const { return mMainId; }
    std::optional<int> getDailyId() const { return mDailyId; }
    /// The guild's, an elite or a team quest.
    std::optional<int> getGuildId() const { return mGuildId; }
    std::optional<int> getLastFinishedMainTaskId() const { return mLastFinishedMainId; }

    std::optional<int> getStateWithId(int id) const;
    /// Whether it needs a higher level to be taken. Designers may raise that of one which somebody has
    /// taken before.
    bool isTooEarly(const PlotQuestRow& quest) const;
    engine::Value getTargetWithId(int id) const;
    int getStarCountById(int id) const;
    std::optional<int> getTaskRing(int id) const;
    std::vector<RewardPair> getTaskRewardTb(int id) const;

    /// The quest that the player is reminded of; the former one while there is none.
    const PlotQuestRow* checkLastTask();
    int getAcceptabilityTaskCount() const;
    /// Those that can be handed in, without the main quest.
    int getCompleteTaskCount() const;

private:
    void recvTaskList(const engine::Value& message);
    void insertGuildTask(const engine::Value& message);
    void deleteGuildTask(const engine::Value& message);
    void recvLastFinishedMainTaskId(const engine::Value& message);

    void remove(int id);
    const TaskEntry* find(int id) const;

    std::vector<TaskEntry> mTasks;
    /// Guild quests that come before the first list belong to it and are not taken.
    bool mHasList = false;
    std::vector<int> mIds;
    std::optional<int> mMainId;
    std::optional<int> mDailyId;
    std::optional<int> mGuildId;
    std::optional<int> mLastFinishedMainId;
    std::optional<int> mBeforeIndex;
    const PlotQuestRow* mLastTracked = nullptr;
};

}  // namespace game

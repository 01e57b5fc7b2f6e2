/*
 * Holds the role's quests as the server tells them and answers questions about them by id. A whole
 * list is filtered by the tables, sorted and stored; guild quests, removals and successors then
 * change it in place without sorting it again. `setTargetTaskId` derives from the list the ids in
 * the same order and the followed main, daily and guild quest. Changes to the list end with the
 * `CHANGED` event, so that listeners read the new state. `registerMsg` empties everything before
 * it takes messages.
 */
#include "src/state/quests/CacheTask.h"

#include <algorithm>
#include <tuple>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

/// 0 for a quest that the tables do not know.
int typeOf(int questId) {
    const PlotQuestRow* row = the<Tables>().TB_plotQuest.find(questId);
    return row ? row->questType : 0;
}

// Lower ranks come first. The three kinds that share rank 5 are told apart only by state and id.
int rankOfType(int type) {
    switch (type) {
        case TASK_TYEP_MAIN: return 1;
        case TASK_TYEP_NEW: return 2;
        case TASK_TYEP_BRANCH: return 3;
        case TASK_TYEP_DAILY: return 4;
        case TASK_TYEP_GUILD:
        case TASK_TYEP_JIYIN:
        case TASK_TYEP_ZHUDUI: return 5;
        default: return 6;
    }
}

// What can be handed in comes first, then what is under way, then what can be taken.
int rankOfState(int state) {
    switch (state) {
        case QUEST_STATUS_COMPLETE: return 1;
        case QUEST_STATUS_INCOMPLETE: return 2;
        case QUEST_STATUS_AVAILABLE: return 3;
        case QUEST_STATUS_UNAVAILABLE: return 4;
        case QUEST_STATUS_NONE: return 5;
        default: return 6;
    }
}

auto rankOf(const TaskEntry& task) {
    // Compared from left to right, so the type outweighs the state: an available main quest (1, 3)
    // stands before a completed branch quest (3, 1). The id at the end gives equal ranks a fixed
    // order.
    return std::tuple(rankOfType(typeOf(task.id)), rankOfState(task.state), task.id);
}

/// Without those that the tables do not know: nobody could read, follow or hand them in.
std::vector<TaskEntry> entriesOf(const Value& quests) {
    std::vector<TaskEntry> entries;
    for (const auto& [id, values] : quests.entries()) {
        if (the<Tables>().TB_plotQuest.has(whole(id))) entries.push_back(TaskEntry::of(id, values));
    }
    return entries;
}

}  // namespace

TaskEntry TaskEntry::of(const engine::Key& id, const Value& values) {
    TaskEntry task{.id = whole(id),
                   .state = whole(values["state"]),
                   .order = values["order"],
                   .star = whole(values["star"]),
                   .ring = {}};
    // Left empty when the server names no ring, so that callers can tell this from ring 0.
    if (!values["ring"].isNothing()) task.ring = whole(values["ring"]);
    return task;
}

void CacheTask::registerMsg() {
    init();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::QUEST_QUERY_LIST, callback<&CacheTask::recvTaskList>(this));
    line.reg(protocolno::QUEST_LAST_MAIN, callback<&CacheTask::recvLastFinishedMainTaskId>(this));
    line.reg(protocolno::QUEST_JOIN_GUILD, callback<&CacheTask::insertGuildTask>(this));
    line.reg(protocolno::QUEST_LEAVE_GUILD, callback<&CacheTask::deleteGuildTask>(this));
}

void CacheTask::init() {
    mTasks.clear();
    mHasList = false;
    mIds.clear();
    mMainId.reset();
    mDailyId.reset();
    mGuildId.reset();
    mLastFinishedMainId.reset();
    mBeforeIndex.reset();
    // Cleared as well, or `checkLastTask` would go on returning a quest from before the reset.
    mLastTracked = nullptr;
}

void CacheTask::recvTaskList(const Value& message) {
    if (!isPushGood(message, "任务请求失败")) return;
    setTaskData(message["p"]);
}

void CacheTask::insertGuildTask(const Value& message) {
    if (!isPushGood(message, "返回公会任务失败") || !mHasList) return;
    for (const TaskEntry& task : entriesOf(message["p"])) {
        // A quest that is already held is dropped first, so that a repeated push renews it instead
        // of listing it twice. It moves to the end.
        std::erase_if(mTasks, [&](const TaskEntry& held) { return held.id == task.id; });
        mTasks.push_back(task);
    }
    setTargetTaskId();
    the<NotifyMgr>().push(CHANGED);
}

void CacheTask::deleteGuildTask(const Value& message) {
    if (!isPushGood(message, "删除公会任务失败失败")) return;
    // An id that is not held removes nothing, yet the event is still pushed.
    remove(whole(message["p"]["id"]));
}

void CacheTask::remove(int id) {
    std::erase_if(mTasks, [id](const TaskEntry& task) { return task.id == id; });
    setTargetTaskId();
    the<NotifyMgr>().push(CHANGED);
}

void CacheTask::recvLastFinishedMainTaskId(const Value& message) {
    if (!isPushGood(message, "最后提交的主线任务ID推送失败")) return;
    const auto id = whole(message["p"]["quest_id"]);
    // The server's 0 means that none is finished. As an empty value it stays below every quest id
    // in comparisons.
    mLastFinishedMainId = id == 0 ? std::optional<int>() : id;
    the<NotifyMgr>().push(CHANGED);
}

void CacheTask::setTaskData(const Value& quests) {
    mTasks = entriesOf(quests);
    // Has to come before `setTargetTaskId`, which copies this order into the ids.
    std::ranges::sort(mTasks, {}, rankOf);
    mHasList = true;
    setTargetTaskId();
    the<NotifyMgr>().push(CHANGED);
}

void CacheTask::noteSubmitted(int questId) {
    // Only main quests count, and no event is pushed from here.
    if (typeOf(questId) == TASK_TYEP_MAIN) mLastFinishedMainId = questId;
}

void CacheTask::setTargetTaskId() {
    // Emptied first, since a kind whose last quest has gone would otherwise keep its old id.
    mMainId.reset();
    mDailyId.reset();
    mGuildId.reset();
    mIds.clear();
    for (const TaskEntry& task : mTasks) {
        mIds.push_back(task.id);
        switch (typeOf(task.id)) {
            // If several quests of one kind are held, the last in the list is the one followed.
            case TASK_TYEP_MAIN: mMainId = task.id; break;
            case TASK_TYEP_DAILY: mDailyId = task.id; break;
            case TASK_TYEP_GUILD:
            case TASK_TYEP_JIYIN:
            case TASK_TYEP_ZHUDUI: mGuildId = task.id; break;
            default: break;
        }
    }
}

void CacheTask::refreshTaskData(int oldId, const Value& successor) {
    // An empty successor changes nothing, and before the first list there is nothing to replace.
    if (!mHasList || successor.size() == 0) return;
    const std::vector<TaskEntry> entries = entriesOf(successor);
    // The server named a successor, but the tables do not know it: the old quest goes without a
    // replacement.
    if (entries.empty()) return remove(oldId);
    const TaskEntry& task = entries.front();
    // The same answer may come twice.
    const int replaced = find(oldId) ? oldId : task.id;
    // Say 13 follows 12: `replaced` is 12, and a 13 that already stands elsewhere is erased so
    // that it won't be there twice. If the answer comes again, 12 is gone, `replaced` is 13 and
    // its entry is kept to be overwritten. `task` points into `entries`, so erasing from `mTasks`
    // does not harm it.
    std::erase_if(mTasks,
                  [&](const TaskEntry& held) { return held.id == task.id && held.id != replaced; });
    setTargetTaskId();
    const std::optional<int> place = getIndexByTaskId(replaced);
    if (place) {
        // Places count from 1, the vector from 0.
        mTasks[*place - 1] = task;
        mIds[*place - 1] = task.id;
    } else {
        mTasks.push_back(task);
    }
    mBeforeIndex = place.value_or(1);
    the<NotifyMgr>().push(CHANGED, task.id);
}

std::optional<int> CacheTask::getIndexByTaskId(int id) const {
    const auto found = std::ranges::find(mIds, id);
    if (found == mIds.end()) return {};
    return static_cast<int>(found - mIds.begin()) + 1;
}

const TaskEntry* CacheTask::find(int id) const {
    // The pointer leads into `mTasks` and holds only until that list is changed.
    const auto found = std::ranges::find(mTasks, id, &TaskEntry::id);
    return found == mTasks.end() ? nullptr : &*found;
}

std::optional<int> CacheTask::getStateWithId(int id) const {
    const TaskEntry* task = find(id);
    return task ? std::optional(task->state) : std::nullopt;
}

bool CacheTask::isTooEarly(const PlotQuestRow& quest) const {
    const auto state = getStateWithId(quest.refid);
    // A quest that is not in the list has no state and equals neither, so it is never too early.
    // With `acceptLevel` 30 at level 28, an available quest is too early, one under way is not.
    return quest.acceptLevel > the<DTRole>().mLevel &&
           (state == QUEST_STATUS_AVAILABLE || state == QUEST_STATUS_UNAVAILABLE);
}

Value CacheTask::getTargetWithId(int id) const {
    const TaskEntry* task = find(id);
    return task ? task->order : Value();
}

int CacheTask::getStarCountById(int id) const {
    const TaskEntry* task = find(id);
    return task ? task->star : 0;
}

std::optional<int> CacheTask::getTaskRing(int id) const {
    const TaskEntry* task = find(id);
    return task ? task->ring : std::nullopt;
}

std::vector<RewardPair> CacheTask::getTaskRewardTb(int id) const {
    const DTRole& role = the<DTRole>();
    // Reckoned with the role's present level. A quest that is not held counts with star 0 and ring
    // 0.
    return questReward(the<Tables>(), id,
                       {.level = role.mLevel,
                        .profession = role.profession,
                        .star = getStarCountById(id),
                        .ring = getTaskRing(id).value_or(0)});
}

const PlotQuestRow* CacheTask::checkLastTask() {
    // The story comes first, and at the side what can be done now. Those of guilds are never
    // followed.
    const auto order = [](const TaskEntry& task) {
        // False sorts before true, so a side quest that can't be taken yet falls behind all
        // others: an unavailable branch quest loses to an available daily one, although branch
        // ranks higher. A main quest is exempt and wins even while unavailable.
        return std::tuple(
            typeOf(task.id) != TASK_TYEP_MAIN && task.state == QUEST_STATUS_UNAVAILABLE,
            rankOf(task));
    };
    const TaskEntry* best = nullptr;
    for (const TaskEntry& task : mTasks) {
        const int type = typeOf(task.id);
        // `TASK_TYEP_NEW` has rank 2 and would pass the rank check, so it is excluded by name. The
        // check itself drops ranks 5 and 6.
        if (type == TASK_TYEP_NEW || rankOfType(type) > rankOfType(TASK_TYEP_DAILY)) continue;
        if (best == nullptr || order(task) < order(*best)) best = &task;
    }
    // Points to the table's row, not to an entry of the list, so it outlives changes to `mTasks`.
    // Without a candidate the former one stays, which is null until a first was found.
    if (best != nullptr) mLastTracked = the<Tables>().TB_plotQuest.find(best->id);
    return mLastTracked;
}

int CacheTask::getAcceptabilityTaskCount() const {
    return static_cast<int>(std::ranges::count_if(
        mIds, [this](int id) { return getStateWithId(id) == QUEST_STATUS_AVAILABLE; }));
}

int CacheTask::getCompleteTaskCount() const {
    return static_cast<int>(std::ranges::count_if(mIds, [this](int id) {
        return getStateWithId(id) == QUEST_STATUS_COMPLETE && typeOf(id) != TASK_TYEP_MAIN;
    }));
}

}  // namespace game

/*
 * Sends the requests about quests and spreads their answers: first to `CacheTask`, then to an open
 * `UITask`, the guide and the tracker. The handlers of answers are static and get the quest's id
 * by value, so they look up screens when the answer arrives and cope with closed ones. `goTask` is
 * the other half: it ends the present walk and turns a quest's `followType` into a new walk, a
 * screen or an elite level.
 */
#include "src/ui/quests/TaskMgr.h"

#include <array>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/NativeCalls.h"
#include "src/state/challenges/EliteMgr.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/menu/UIMainMenu.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/quests/Destinations.h"
#include "src/ui/quests/UITask.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/FindWay.h"
#include "src/world/story/FindWayMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr double SecondsUntilNextHandIn = 1.5;

/// By a quest's `follow`, from 1.
constexpr std::array FollowedScreens = {"UISilverShop", "UISmithy2",  "UIPet",      "UIHeroBook",
                                        "UIPVP",        "UITollgate", "UITollgate", "UISkill",
                                        "UIBag",        "UITeam"};

std::string questNameOf(int questId) {
    const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(questId);
    return quest ? quest->name : "";
}

// The wait runs on the scene and the menu is looked up only when it is over, because the menu may
// be gone or replaced by then.
void freeTrackerIn(double seconds) {
    const auto free = [] {
        if (UIMainMenu* menu = the<UIMainMgr>().getMainMenu()) menu->tracker.setBtnEnabled(true);
    };
    the<SceneMgr>().getScene()->runAction(act::sequence(act::wait(seconds), act::call(free)));
}

// With `UITask` open, it is closed in favour of the town's guide only if this quest meets a
// guide's condition; otherwise the player stays in his list. Without it, the town's guide is tried
// only when no other screen lies over the main one, so a hand-in doesn't disturb whatever else is
// open.
void tellGuideOfHandIn(int questId) {
    NewGuideMgr& guide = the<NewGuideMgr>();
    UIMgr& screens = the<UIMgr>();
    const std::string quest = std::to_string(questId);
    guide.checkGuideCondition(NEW_FINISHTASK, quest);
    if (screens.get<UITask>() != nullptr) {
        guide.checkIfOpenGuide("UITask");
        if (!guide.checkIfInCond(NEW_FINISHTASK, quest)) return;
        screens.closeIfOpen("UITask");
        guide.checkIfOpenGuide(NewGuideMgr::Town);
    } else if (screens.getUIMain() != nullptr && !screens.isExistUI()) {
        guide.checkIfOpenGuide(NewGuideMgr::Town);
    }
}

// `toFindTargetAction` takes no arguments, so the way has to be stored in `FindWayMgr` before it
// is called.
void walkTo(const TaskWayData& way) {
    the<FindWayMgr>().setFindWayData(way);
    the<UIMgr>().closeIfOpen("UITask");
    FindWay::toFindTargetAction();
}

}  // namespace

void TaskMgr::sendTaskAccept(int questId) {
    // Noted before sending, so it names the last attempt even if the request didn't go out or is
    // refused.
    mBeforeTaskId = questId;
    mRequests.send(protocolno::QUEST_ACCEPT, Value::list({questId}),
                   [questId](const Value& message) { recvTaskAccept(questId, message); });
}

void TaskMgr::recvTaskAccept(int questId, const Value& message) {
    printErrorCode(whole(message["r"]));
    // The guide is told to continue even after a refusal, so this stands before the check of the
    // payload.
    the<NotifyMgr>().push(NewGuideMgr::ContinueGuide);
    // An empty payload means that there is no quest data to store, so neither the cache nor the
    // screen is touched.
    if (message["p"].size() == 0) return;
    the<NativeCalls>().setTaskBegin(questNameOf(questId));
    // The cache comes first, because `showAccepted` rebuilds the rows from it.
    the<CacheTask>().refreshTaskData(questId, message["p"]);
    if (auto* screen = the<UIMgr>().get<UITask>()) screen->showAccepted();
}

void TaskMgr::sendTaskFinish(int questId) {
    mBeforeTaskId = questId;
    const bool isSent =
        mRequests.send(protocolno::QUEST_SUBMIT, Value::list({questId}),
                       [questId](const Value& message) { recvTaskFinsh(questId, message); });
    // Without a request there will be no answer to free the tracker's button, so that is done
    // here.
    if (!isSent) freeTrackerIn(SecondsUntilNextHandIn);
}

void TaskMgr::recvTaskFinsh(int questId, const Value& message) {
    printErrorCode(whole(message["r"]));
    // This stands before the check for success, so a refused hand-in gives the button back as
    // well.
    freeTrackerIn(SecondsUntilNextHandIn);
    if (!isCallbackSuccess(message)) return;
    the<NativeCalls>().setTaskComplete(questNameOf(questId));
    the<CacheTask>().noteSubmitted(questId);
    the<OpenIconMgr>().openIconByTask(questId);
    if (the<UIMgr>().getUIMain() != nullptr) UITaskAni::playEffectTaskCompleted(questId);
    tellGuideOfHandIn(questId);
}

void TaskMgr::sendTaskClaim(int questId, bool isDouble) {
    // A second element asks for the double reward: quest 7 is sent as {7} for the single one and
    // as {7, 1} for the double one.
    mRequests.send(protocolno::QUEST_SUBMIT,
                   isDouble ? Value::list({questId, 1}) : Value::list({questId}), recvTaskClaim);
}

void TaskMgr::recvTaskClaim(const Value& message) {
    printErrorCode(whole(message["r"]));
    if (!isCallbackSuccess(message) || !message["p"].isTable()) return;
    // The answer brings the quest list with it, so it counts as news for `QUEST_QUERY_LIST` too,
    // and `setTaskData` takes it over as a whole.
    the<GnetMgr>().noteTold(protocolno::QUEST_QUERY_LIST);
    the<CacheTask>().setTaskData(message["p"]);
}

void TaskMgr::sendTaskFresh(int questId) {
    // An older list that is still on its way would bring back what he has paid to replace.
    if (tellToWaitIf(mRequests.isWaiting(protocolno::QUEST_SUBMIT) ||
                     the<GnetMgr>().isDue(protocolno::QUEST_QUERY_LIST))) {
        // A pending `QUEST_SUBMIT` counts as well, since the answer to a claim also brings a list.
        return;
    }
    mRequests.send(protocolno::QUEST_FRESH, Value::list({questId}),
                   [questId](const Value& message) { recvTaskFresh(questId, message); });
}

void TaskMgr::recvTaskFresh(int questId, const Value& message) {
    if (!isCallbackSuccess(message)) return;
    printErrorCode(whole(message["r"]));
    the<CacheTask>().refreshTaskData(questId, message["p"]);
    // `showReplaced` reads the cache, so the new quest must already be stored there.
    if (auto* screen = the<UIMgr>().get<UITask>()) screen->showReplaced();
}

void TaskMgr::goTask(int questId) {
    const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(questId);
    // The old walk ends first, even if the quest turns out to be unknown or without a target and
    // no new one begins.
    the<FindWayMgr>().changeTask();
    // Each target would take the place of the one before.
    if (quest != nullptr && !quest->target.empty()) DiffTaskTargets(quest->target.back(), *quest);
    the<UIMainMgr>().showGuidePointer(false);
}

// Only the walk to a person reads `target`. The other kinds go by `quest.follow`, whose meaning
// changes with `followType`: a copy, a place in `FollowedScreens` counted from 1, or an elite
// level.
void TaskMgr::DiffTaskTargets(const QuestTarget& target, const PlotQuestRow& quest) {
    using Follow = PlotQuestRow::FollowTypeIs;
    switch (quest.followType) {
        case Follow::scene:
            // The walk leads to the city that the copy belongs to, which only the copy's own row
            // tells; hence the lookup before the walk is set up.
            if (const GamelevelRow* copy = the<Tables>().TB_gamelevel.find(quest.follow)) {
                walkTo({.taskId = quest.refid,
                        .targetType = TaskWayData::Type::Scene,
                        .targetSceneId = copy->belongCityId,
                        .targetFubenId = quest.follow});
            } else {
                log::debug("no copy " + std::to_string(quest.follow));
            }
            break;
        case Follow::npc:
            walkTo({.taskId = quest.refid,
                    .targetType = TaskWayData::Type::Npc,
                    .targetSceneId = target.sceneRefId,
                    .npcId = whole(Value(target.npcRefId))});
            break;
        case Follow::screen:
            the<UIMgr>().closeIfOpen("UITask");
            // A `follow` of 2 gives `UISmithy2` with its tab, while 6 and 7 both give `UITollgate`
            // without arguments, so `openDestination` fills in the town's chapters. A number
            // outside the list opens nothing.
            if (const auto place = indexIn(Value(quest.follow), FollowedScreens)) {
                const std::string screen = FollowedScreens[*place];
                // Who is sent to the smith is to strengthen.
                openDestination(screen,
                                screen == "UISmithy2" ? Value::table({{"tab", 2}}) : Value());
            }
            break;
        case Follow::elite:
            the<UIMgr>().closeIfOpen("UITask");
            the<EliteMgr>().goToEliteLevel(quest.follow);
            break;
    }
}

}  // namespace game

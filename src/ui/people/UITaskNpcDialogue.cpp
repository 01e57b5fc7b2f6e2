/*
 * Offers one quest on behalf of the person who gives it out, in the layout that `UINpcDialogue`
 * uses too. Accepting only sends a request through `TaskMgr`; the dialog then waits for
 * `CacheTask::CHANGED` and closes once the quest has left the available state. A refused request
 * thus leaves it open for another try.
 */
#include "src/ui/people/UITaskNpcDialogue.h"

#include "src/base/NumberHelpers.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/quests/TaskMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

UITaskNpcDialogue::UITaskNpcDialogue(const Value& questId)
    : UIBase("res/ui/NPCDialogue.json"), mTaskId(whole(questId)) {}

void UITaskNpcDialogue::onEnter() {
    UIBase::onEnter();
    const PlotQuestRow* quest = the<Tables>().TB_plotQuest.find(mTaskId);
    // An unknown quest ends here, before buttons and notifications are connected.
    if (quest == nullptr) return close();
    // `UINpcDialogue` leaves these parts of the shared layout alone, so they are switched on here.
    for (const char* part : {"shade", "tastDlg", "OkBtn", "CancleBtn"})
        widget(part)->setVisible(true);
    widget("arrowIcon")->setVisible(false);
    setText(root, "tastTitle", quest->name);
    setText(root, "DlgTest", quest->acceptNpcContent);
    widget<Picture>("halfIcon")->setPicture(PlotMgr::getHalfIconPath(quest->acceptNpc));
    updateItem();
    whenTapped("OkBtn", [this] { the<TaskMgr>().sendTaskAccept(mTaskId); });
    whenTapped("CancleBtn", [this] { close(); });
    the<NotifyMgr>().reg(CacheTask::CHANGED, callback<&UITaskNpcDialogue::onQuestsChanged>(this));
    tellGuide();
}

void UITaskNpcDialogue::onQuestsChanged() {
    // The notification may be about another quest, so the state of this one decides.
    if (the<CacheTask>().getStateWithId(mTaskId) == QUEST_STATUS_AVAILABLE) return;
    close();
    the<NewGuideMgr>().checkIfOpenGuide("UITask");
}

bool UITaskNpcDialogue::onTouch(const Touch& touch) {
    // Each phase after the first comes here, and repeating the switch changes nothing.
    if (touch.phase != TouchPhase::Began) {
        widget("tastDlg")->setVisible(false);
        widget("TaskItem")->setVisible(true);
    }
    return true;
}

/// The coins and ingots of daily quests are not among what is shown here.
void UITaskNpcDialogue::updateItem() {
    // The rewards are copied, so what is erased below stays in the cache's own data.
    std::vector<RewardPair> rewards = the<CacheTask>().getTaskRewardTb(mTaskId);
    std::erase_if(rewards, [](const RewardPair& reward) {
        return reward.kind == "gold1" || reward.kind == "money";
    });
    Widget* cells = widget("rewardCells");
    showRewards(*cells, rewards);
    // The cells would otherwise take taps that are meant for the dialog.
    for (const auto& cell : cells->children()) static_cast<Widget&>(*cell).setTouchEnabled(false);
}

}  // namespace game

/*
 * Shows the player's quests as a list with the details of the selected one beside it.
 * `mSelectedTaskId` is the shared state: the rows set it, the buttons act on it, and `showQuest`
 * redraws the details from it and from `CacheTask`. Most buttons hand their request to `TaskMgr`,
 * which calls `showAccepted` or `showReplaced` once the cache holds the answer, while a
 * notification without data rebuilds the whole list. Sweeping a copy is requested here directly,
 * and `mSweptTaskId` blocks the button until the quests change or the request fails.
 */
#include "src/ui/quests/UITask.h"

#include "src/base/NumberHelpers.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/quests/TaskMgr.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int DailyRounds = 10;
constexpr int StarsToSweep = 3;
constexpr int VipToSweepAll = 3;
constexpr float StarPitch = 48;

const PlotQuestRow* questRow(int questId) {
    return the<Tables>().TB_plotQuest.find(questId);
}

// An unknown quest has type 0, which `showList` reads as having no type to look for.
int questTypeOf(int questId) {
    return questRow(questId) ? questRow(questId)->questType : 0;
}

// The terms depend on the role's level and may be null, so each caller tests them before use.
const DailyQuestRow* dailyTerms() {
    return the<Tables>().TB_dailyQuest.find(the<DTRole>().mLevel);
}

const GuildQuestRow* guildTerms() {
    return the<Tables>().TB_guildQuest.find(the<DTRole>().mLevel);
}

std::string getTaskStateImg(int state) {
    switch (state) {
        case QUEST_STATUS_UNAVAILABLE: return "res/ui/GenericUI/taskUnAccept.png";
        case QUEST_STATUS_AVAILABLE: return "res/ui/GenericUI/taskNotAccept.png";
        case QUEST_STATUS_INCOMPLETE: return "res/ui/GenericUI/taskIng.png";
        case QUEST_STATUS_COMPLETE: return "res/ui/GenericUI/taskFinish.png";
        default: return "";
    }
}

/// "(4/10)" for a quest that comes in rounds.
std::string roundOf(const PlotQuestRow& quest) {
    // The ring counts from 0, so a ring of 3 in ten rounds is shown as 4. Without a ring, or when
    // no guild terms exist for the level, nothing is added to the name.
    const std::optional<int> ring = the<CacheTask>().getTaskRing(quest.refid);
    int rounds = quest.questType == TASK_TYEP_DAILY ? DailyRounds : 0;
    if (quest.questType == TASK_TYEP_GUILD && guildTerms()) rounds = guildTerms()->guildProposeRing;
    if (!ring || rounds == 0) return "";
    return "(" + fractionText(*ring + 1, rounds) + ")";
}

// Other kinds of quests, and levels without a row, cost 1. The tip and the question before drawing
// both take the price from here, so they agree.
int priceOfDrawing(int type) {
    if (type == TASK_TYEP_DAILY && dailyTerms()) return dailyTerms()->fresh_gold;
    if (type == TASK_TYEP_GUILD && guildTerms()) return guildTerms()->freshGold;
    return 1;
}

/// Whether its text ends with how far it has come.
bool saysCount(const TaskTarget& target) {
    // The last character is cut off before the search: for "(3/5)" the text is searched for
    // "(3/5", so it also matches where something else follows the count.
    const std::string& count = target.progress;
    if (count.empty()) return false;
    return target.text.find(count.substr(0, count.size() - 1)) != std::string::npos;
}

enum class Going { Walk, SweepOnce, SweepAll };

// A target without a sweep, or a copy with two stars, means walking. With three stars, a VIP level
// of 2 allows one sweep and a level of 3 all of them at once. Any result but `Walk` guarantees
// that `target.sweep` is set, which `go` relies on.
Going goingFor(const TaskTarget& target) {
    if (!target.sweep || the<CacheFuben>().getFubenStar(target.sweep->fubenId) < StarsToSweep) {
        return Going::Walk;
    }
    return the<DTRole>().vip >= VipToSweepAll ? Going::SweepAll : Going::SweepOnce;
}

const char* wordOf(Going going) {
    switch (going) {
        case Going::SweepAll: return "res/ui/UITask/word_yjsd.png";
        case Going::SweepOnce: return "res/ui/UITask/word_sd.png";
        default: return "res/ui/UITask/word_ljqw.png";
    }
}

}  // namespace

UITask::UITask(const Value& questId) : mGotTaskId(whole(questId)) {}

void UITask::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    whenTapped("Button_Back", [this] { close(); });
    // The buttons read `mSelectedTaskId` when tapped, so they follow the selection without being
    // connected anew.
    whenTapped("Task_AcceptTask_Button",
               [this] { the<TaskMgr>().sendTaskAccept(mSelectedTaskId); });
    whenTapped("Task_Finish_Button", [this] { the<TaskMgr>().sendTaskFinish(mSelectedTaskId); });
    whenTapped("Get_Award", [this] { the<TaskMgr>().sendTaskClaim(mSelectedTaskId, false); });
    whenTapped("Task_Refresh", [this] { askToDrawAgain(mSelectedTaskId); });
    whenTapped("Task_Go_Button", [this] { go(); });
    whenTapped("Get_Award_Two", [this] { askToDouble(mSelectedTaskId); });
    mRows.emplace(*widget<ListView>("Task_ListView_1"), *widget("taskRow"),
                  [this](Widget& row, RowList::Id id, int) { fillRow(row, static_cast<int>(id)); });
    mRows->whenSelected([this](RowList::Id id) { itemBgCallBack(static_cast<int>(id)); });

    // The list needs its rows before the quest that was asked for can be scrolled to. That one
    // then replaces the default selection; if it isn't in the list, the default stays.
    refreshWholeTaskList();
    the<NotifyMgr>().reg(CacheTask::CHANGED, callback<&UITask::onQuestsChanged>(this));
    // Levels open quests and raise rewards.
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&UITask::showQuest>(this));
    if (the<CacheTask>().isTaskInTable(mGotTaskId)) {
        mRows->scrollTo(mGotTaskId);
        // This acts like a tap on the row, so a quest that is accepted by dialog may open that
        // dialog at once.
        itemBgCallBack(mGotTaskId);
    }
    tellGuide();
}

// The list

/// Of a single quest `TaskMgr` tells, who knows why it has changed.
void UITask::onQuestsChanged(const NotifyEvent& one) {
    // On a slow line he may be about to pay for a quest that he has not seen.
    mAsker.emplace();
    // Any change of the quests ends the block on a swept quest; the button shows it at the next
    // `showQuest`.
    mSweptTaskId = 0;
    if (one.data.isNothing()) refreshWholeTaskList();
}

void UITask::refreshWholeTaskList() {
    the<CacheTask>().setTargetTaskId();
    showList(1);
}

void UITask::showReplaced() {
    // The new quest is looked for at the place of the old one, counted from 1, so the selection
    // doesn't jump to the top.
    showList(the<CacheTask>().getBeforeIndex().value_or(1));
}

void UITask::showAccepted() {
    showReplaced();
    // The list may have no row for this quest, and then there is nothing to fade in.
    if (Widget* row = mRows->rowOf(mSelectedTaskId)) {
        Widget* mark = partOf(row, "stateMark");
        mark->setOpacity(0);
        mark->runAction(act::fadeIn(1));
    }
}

// A quest that is still listed stays selected. Otherwise the loop runs to the end and the last
// match wins, be it the given place or a quest of the type chosen before. With `place` 1 and a
// quest of that type third in the list, the third is selected; with none, the first. An empty list
// leaves 0.
void UITask::showList(int place) {
    const std::vector<int>& ids = the<CacheTask>().getTaskIdTable();
    if (!the<CacheTask>().isTaskInTable(mSelectedTaskId)) {
        mSelectedTaskId = 0;
        for (int index = 0; index < std::ssize(ids); ++index) {
            const bool isOfType =
                currentSelectType != 0 && questTypeOf(ids[index]) == currentSelectType;
            if (index + 1 == place || isOfType) mSelectedTaskId = ids[index];
        }
    }
    // The rows must exist before one can be revealed, and before `showQuest` marks the selected
    // one.
    mRows->show({ids.begin(), ids.end()});
    mRows->reveal(mSelectedTaskId);
    showQuest();
}

void UITask::fillRow(Widget& row, int questId) const {
    const PlotQuestRow* quest = questRow(questId);
    const int type = questTypeOf(questId);
    row.setName(std::to_string(questId));
    setText(&row, "typeWord", "【" + GetTastTypeString(type) + "】", GetTastTypeColor(type));
    setText(&row, "taskName", quest ? quest->name + roundOf(*quest) : "");
    partOf<Picture>(&row, "stateMark")
        ->setPicture(getTaskStateImg(the<CacheTask>().getStateWithId(questId).value_or(0)));
}

void UITask::itemBgCallBack(int questId) {
    mSelectedTaskId = questId;
    // The type is kept so that `showList` can pick a similar quest once this one has gone.
    currentSelectType = questTypeOf(questId);
    showQuest();
    // The details are already drawn at this point, so they are up to date under the dialog that
    // may now open.
    const PlotQuestRow* quest = questRow(questId);
    if (quest != nullptr && quest->acceptType == PlotQuestRow::AcceptTypeIs::dialog &&
        the<CacheTask>().getStateWithId(questId) == QUEST_STATUS_AVAILABLE) {
        the<UIMgr>().openByType("UITaskNpcDialogue", questId);
    }
}

// Gives a point inside the row of a daily quest in world coordinates. With several such rows the
// last one counts; for other types, or without a row, the default point is returned.
Point UITask::getTaskPosByType(int type) const {
    Point place;
    for (const int id : the<CacheTask>().getTaskIdTable()) {
        const Widget* row = mRows->rowOf(id);
        if (type == TASK_TYEP_DAILY && questTypeOf(id) == type && row != nullptr) {
            place = row->toWorld({4, 13});
        }
    }
    return place;
}

// The selected quest

void UITask::showQuest() {
    // This also runs whenever the role changes, so it has to work without a selected quest: the
    // details then give way to `noQuest` and nothing further is read.
    mRows->select(mSelectedTaskId);
    const PlotQuestRow* quest = questRow(mSelectedTaskId);
    widget("details")->setVisible(quest != nullptr);
    widget("noQuest")->setVisible(quest == nullptr);
    if (quest == nullptr) return;
    setText(root, "title", quest->name);
    setText(root, "desc", quest->description);
    updateTargetInfo(*quest);
    showButtontWithStateAndType(quest->questType,
                                the<CacheTask>().getStateWithId(quest->refid).value_or(0));
    showTaskLevel();
    showRewardGoods(*quest);
    setXiaohaoTip(quest->questType);
}

void UITask::updateTargetInfo(const PlotQuestRow& quest) {
    const TaskTarget target = Task_GetTargetByOrderType(quest.refid);
    // The text is set first, because the count is placed after it and depends on where it ends.
    // The count stays empty if the text already contains it.
    const Text* text = setText(root, "target", "任务目标:" + target.text);
    placeAfter(*setText(root, "lb_targetNum", saysCount(target) ? "" : target.progress), *text);
    const bool isTooEarly = the<CacheTask>().isTooEarly(quest);
    setText(root, "limit_text",
            isTooEarly ? "注:需" + std::to_string(quest.acceptLevel) + "级可接" : "...")
        ->setVisible(isTooEarly);
    setPicture(root, "goWord", wordOf(goingFor(target)));
}

void UITask::showButtontWithStateAndType(int type, int state) {
    // This relies on the order of the quest types: daily and each type after it come in rounds.
    // When complete, these show the layer with the single and double reward instead of the button
    // to hand in.
    const bool comesInRounds = type >= TASK_TYEP_DAILY;
    const bool isComplete = state == QUEST_STATUS_COMPLETE;
    widget("Task_AcceptTask_Button")->setVisible(state == QUEST_STATUS_AVAILABLE);
    widget("Task_Go_Button")->setVisible(state == QUEST_STATUS_INCOMPLETE);
    setBtnState(widget("Task_Go_Button"), mSelectedTaskId != mSweptTaskId);
    widget("Task_Finish_Button")->setVisible(isComplete && !comesInRounds);
    widget("GetAward_Layer")->setVisible(isComplete && comesInRounds);
    widget("Refresh_Layer")->setVisible(comesInRounds);
    const int stars = the<CacheTask>().getStarCountById(mSelectedTaskId);
    // Drawing again is blocked only for a complete quest that already has the most stars. One with
    // the most stars that isn't complete may still be replaced, after the warning in
    // `askToDrawAgain`.
    setBtnState(widget("Task_Refresh"), !isComplete || stars < MostQuestStars);
}

void UITask::showTaskLevel() {
    Widget* stars = widget("stars");
    // The old stars are removed first, since this runs at each redraw and they would pile up.
    stars->removeAllChildren();
    const int count = std::min(the<CacheTask>().getStarCountById(mSelectedTaskId), MostQuestStars);
    // The first star lies on `level_bg1` and each further one 48 to the right, so the third is 96
    // away from it.
    Point place = widget("level_bg1")->position();
    for (int star = 0; star < count; ++star, place.x += StarPitch) {
        stars->add(createImage("res/ui/GenericUI/star.png"))->setPosition(place);
    }
}

void UITask::showRewardGoods(const PlotQuestRow& quest) {
    const CacheTask& quests = the<CacheTask>();
    // The cache holds the plain rewards; what the stars add is worked out for display each time,
    // so a quest with new stars shows new amounts.
    showRewards(*widget("rewardGoods_Layer"),
                withStarBonus(quest, quests.getStarCountById(quest.refid),
                              quests.getTaskRewardTb(quest.refid)));
}

void UITask::setXiaohaoTip(int type) {
    setText(root, "freshTip", "刷新任务级别会扣取" + std::to_string(priceOfDrawing(type)) + "元宝");
}

// Requests

void UITask::go() {
    // What to do is worked out anew at the tap, since stars and VIP level may have changed after
    // the button was drawn.
    const TaskTarget target = Task_GetTargetByOrderType(mSelectedTaskId);
    const Going going = goingFor(target);
    if (going == Going::Walk) return the<TaskMgr>().goTask(mSelectedTaskId);
    // With a `swapNum` of 5, sweeping all asks for 5 runs in one request, and sweeping once asks
    // for 1.
    const int runs = going == Going::SweepAll ? target.sweep->swapNum : 1;
    const bool isSent = ask(protocolno::COMMON_SCENE_MOPUP,
                            Value::table({{"chapter_id", target.sweep->fubenId}, {"num", runs}}),
                            [this](const Value& answer) {
                                // After a success the button stays blocked, because the quest's
                                // progress is still to come; `onQuestsChanged` releases it. Only a
                                // failure releases it here.
                                if (isCallbackSuccess(answer)) return;
                                mSweptTaskId = 0;
                                showQuest();
                            });
    // If nothing was sent there will be no answer to end the block, so it isn't begun.
    if (!isSent) return;
    mSweptTaskId = mSelectedTaskId;
    setBtnState(widget("Task_Go_Button"), false);
}

// The id is taken by value, so the confirmed request concerns the quest that was asked about, even
// if another one is selected by then.
void UITask::askToDrawAgain(int questId) {
    const std::string price = std::to_string(priceOfDrawing(questTypeOf(questId)));
    const CacheTask& quests = the<CacheTask>();
    const std::string progress = Task_GetTargetByOrderType(questId).progress;
    // Whoever taps on and on for the best is asked all the same before he loses something.
    std::string loss;
    if (quests.getStarCountById(questId) >= MostQuestStars) loss = "已是五星，";
    // Progress counts as a loss only once there is some: "(3/5)" is named in the question, "(0/5)"
    // isn't. Both warnings can apply together and are joined.
    if (quests.getStateWithId(questId) == QUEST_STATUS_INCOMPLETE && !progress.empty() &&
        !progress.starts_with("(0/")) {
        loss += "会换成别的任务，进度" + progress + "作废，";
    }
    // The key is given only when nothing is lost. It contains the price, so a price of 20 gives
    // "UITask20" and a changed price has a key of its own.
    askThen(
        &*mAsker, ConfirmContent{.textContent = loss + "是否花费" + price + "元宝刷新任务"},
        [questId] { the<TaskMgr>().sendTaskFresh(questId); }, loss.empty() ? "UITask" + price : "");
}

void UITask::askToDouble(int questId) {
    // The server alone knows how many.
    askThen(&*mAsker, "是否花费元宝领取双倍奖励",
            [questId] { the<TaskMgr>().sendTaskClaim(questId, true); });
}

}  // namespace game

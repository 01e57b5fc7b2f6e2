/*
 * Runs the daily goals screen on answers from the server. Entering asks for the day; the first
 * good answer builds the widgets, and each good answer replaces `mDay` and redraws the list, the
 * boxes and the bar from it. A successful claim is marked in `mDay` on the spot instead of
 * fetching the day again. Because answers come later, a claim remembers `mTimesTold` and asks for
 * the day anew if `mDay` has been replaced in the meantime.
 */
#include "src/ui/goals/UIEveryDayTask.h"

#include "engine/base/Log.h"
#include "engine/widget/ListView.h"
#include "engine/widget/LoadingBar.h"
#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/stack/Taps.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

struct GoalPay {
    Currency currency;
    const char* word;
};

// A goal whose reward type is not among these gets no picture in its cell and no message about
// this part when it is claimed.
std::optional<GoalPay> payOf(const TodaytargetRow& goal) {
    using Kind = TodaytargetRow::Reward_typeIs;
    switch (goal.reward_type) {
        case Kind::exp: return GoalPay{Currency::Experience, "经验"};
        case Kind::money: return GoalPay{Currency::Coins, "金钱"};
        case Kind::boundGold: return GoalPay{Currency::BoundIngots, "绑定元宝"};
        case Kind::stamina: return GoalPay{Currency::Stamina, "体力"};
        default: return std::nullopt;
    }
}

/// What a goal's cell and its panel have in common.
void showProgressAndPay(const Widget& view, const DailyGoals::Goal& goal) {
    const TodaytargetRow& row = *goal.localData;
    setText(&view, "CompleteText", fractionText(goal.finish, row.amount));
    setText(&view, "ActiveReward", row.active_point);
    partOf(&view, "OtherRewardLayer")->setVisible(row.reward > 0);
    setText(&view, "OtherReward", row.reward);
    if (const auto pay = payOf(row)) setPicture(&view, "RewardIcon", signOf(pay->currency));
}

// 3725 seconds give 1, 2 and 5: one full hour, 62 full minutes less the 60 of that hour, and the 5
// seconds left over.
std::string remainingText(std::int64_t seconds) {
    return std::to_string(seconds / 3600) + "小时" + std::to_string(seconds / 60 % 60) + "分" +
           std::to_string(seconds % 60) + "秒";
}

/// Who sees but one goal wants to know whether more will come.
std::string nextGoalsText() {
    // 0 stands for none found. For a player of level 10 and goals that open at 8, 15 and 12, the
    // result is 12; the text is empty once no goal lies above his level.
    int next = 0;
    for (const TodaytargetRow& goal : the<Tables>().TB_todaytarget) {
        const bool isYetToCome = goal.openlevel > the<DTRole>().mLevel;
        if (isYetToCome && (next == 0 || goal.openlevel < next)) next = goal.openlevel;
    }
    return next == 0 ? "" : std::to_string(next) + "级添新目标";
}

void tellGain(const std::string& text) {
    the<Tips>().showRoleTips({{text, colors::Green}});
}

}  // namespace

void UIEveryDayTask::onEnter() {
    UIBase::onEnter();
    // If the request can't be made, no answer would ever build the screen, so it closes at once.
    if (!askForGoals()) close();
}

bool UIEveryDayTask::askForGoals() {
    return ask(protocolno::GOAL_GET_DATA, {},
               [this](const Value& answer) { recvEveryDayTaskData(answer); });
}

void UIEveryDayTask::recvEveryDayTaskData(const Value& message) {
    if (!isCallbackSuccess(message)) {
        log::debug("fail: recvEveryDayTaskData");
        // Without a root nothing has been shown yet, so there is nothing to keep open. A later
        // failure leaves the last good day on the screen.
        if (root == nullptr) close();
        return;
    }
    mDay = DailyGoals::of(message["p"]);
    // Counts the replacements of `mDay`, so that a claim still under way can tell that its places
    // and states are out of date.
    ++mTimesTold;
    // The widgets have to exist before the countdown starts and the list is filled, since both
    // write into them.
    if (root == nullptr) initUI();
    // The check of `mDay.time` in the callback keeps a day that was told with no seconds left from
    // asking again at once, and so on with each such answer.
    mCountdown.start(mDay.time, [this](std::int64_t left) {
        setText(root, "RemainingTimeText", remainingText(left));
        // The day has turned under the open screen.
        if (left == 0 && mDay.time > 0) askForGoals();
    });
    taskList->showCount(mDay.goals.size());
    setText(root, "NextGoalsText", nextGoalsText());
    // The layers are placed and wired first; showVitality then chooses which picture of each box
    // is seen.
    initRewardBox();
    showVitality();
}

void UIEveryDayTask::initUI() {
    constexpr int Columns = 2;
    root = add(loadPart("res/ui/UIEveryDayTask.json"));
    the<UIMgr>().layVeils();
    taskDetailPanel = addPanel("res/ui/UIEveryDayTaskDetailPanel.json");
    taskRewardPanel = addPanel("res/ui/UIEveryDayTaskRewardPanel.json");
    taskList.emplace(
        *widget<ListView>("EveryDayTaskList"), *loadPart("res/ui/UIEveryDayTaskCell.json"),
        [this](Widget& cell, RowList::Id, int index) { fillGoal(cell, index); }, Columns);
    taskList->whenSelected([this](RowList::Id goal) { showTaskDetailPanel(goal); }, "");
    whenTapped("btnClose", [this] { close(); });
}

Widget* UIEveryDayTask::addPanel(const std::string& layout) {
    Widget* panel = add(loadPart(layout));
    panel->setVisible(false);
    // The panel is captured by pointer, as both panels share this code and each button hides its
    // own.
    whenTappedIn(panel, "ConfirmBtn", [panel] { panel->setVisible(false); });
    return panel;
}

// The goals

void UIEveryDayTask::fillGoal(Widget& cell, std::size_t index) {
    using enum DailyGoals::State;
    constexpr Color ClaimedInk{85, 85, 85};
    const DailyGoals::Goal& goal = mDay.goals[index];
    Text* name = setText(&cell, "TaskName", goal.localData->name);
    if (goal.seat == Claimed) name->setTextColor(ClaimedInk);
    showProgressAndPay(cell, goal);
    // Each part is set to shown or hidden, never left alone, so a cell that is filled again keeps
    // nothing from its former state.
    const std::pair<const char*, bool> parts[] = {
        {"BG_Normal", goal.seat == NotYet},     {"BG_Select", goal.seat == Claimable},
        {"BG_complete", goal.seat == Claimed},  {"GetRewardBtn", goal.seat == Claimable},
        {"StatusBody", goal.seat != Claimable}, {"img_going", goal.seat == NotYet},
        {"img_complete", goal.seat == Claimed}, {"CompleteText", goal.seat != Claimed},
        {"RewardLayer", goal.seat != Claimed},
    };
    for (const auto& [part, isShown] : parts) partOf(&cell, part)->setVisible(isShown);
    // The table row is captured, not the place in the list: the row stays the same when `mDay` is
    // replaced.
    whenTappedIn(&cell, "GetRewardBtn", [this, &row = *goal.localData] { claimGoal(row); });
}

void UIEveryDayTask::claimGoal(const TodaytargetRow& row) {
    const auto claimed = [this, &row, told = mTimesTold](const Value& message) {
        // Without an answer it is unknown whether the claim went through, so the server is asked
        // how the day stands.
        if (isUnanswered(message)) askForGoals();
        if (!isCallbackSuccess(message)) return;
        // Told before the check below, because the reward was given even if `mDay` has been
        // replaced since.
        tellGain("获得活跃点奖励x" + std::to_string(row.active_point));
        if (const auto pay = payOf(row)) {
            tellGain(std::string("获得") + pay->word + "奖励x" + std::to_string(row.reward));
        }
        if (told != mTimesTold) {
            askForGoals();
            return;
        }
        // Looked up by its row. The goal keeps its place in the list although claimed goals belong
        // last, since sorting happens only when the day is told.
        const auto goal = std::ranges::find(mDay.goals, &row, &DailyGoals::Goal::localData);
        if (goal != mDay.goals.end()) goal->seat = DailyGoals::State::Claimed;
        taskList->refresh();
        // The answer carries the new total, not the gain. It may free boxes, so they are redrawn
        // together with the bar.
        mDay.setVitality(countOf(message["p"]["num"]));
        showVitality();
    };
    ask(protocolno::GOAL_GET_GOAL_REWARD, Value::table({{"goal_type", row.target_type}}), claimed);
}

void UIEveryDayTask::showTaskDetailPanel(std::size_t index) {
    const DailyGoals::Goal& goal = mDay.goals[index];
    setText(taskDetailPanel, "TaskTitle", goal.localData->name);
    setText(taskDetailPanel, "TaskDescribe", goal.localData->content);
    showProgressAndPay(*taskDetailPanel, goal);
    taskDetailPanel->setVisible(true);
}

// The boxes

Widget* UIEveryDayTask::boxLayer(std::size_t box) const {
    // Places count from 0 and the layers in the layout from 1: box 0 is BoxLayer1.
    return widget("BoxLayer" + std::to_string(box + 1));
}

/// Each stands where the bar reaches its threshold.
void UIEveryDayTask::initRewardBox() {
    // All are hidden first, as the day may have fewer boxes than the layout, or fewer than the day
    // before.
    for (std::size_t box = 0; box < DailyGoals::MostBoxes; ++box) boxLayer(box)->setVisible(false);
    const Rect bar = getWidgetBoundingBox(widget("BoxProgressBar"));
    for (std::size_t box = 0; box < mDay.boxes.size(); ++box) {
        const int threshold = mDay.boxes[box].localData->active_point;
        Widget* layer = boxLayer(box);
        layer->setVisible(true);
        // With thresholds 30, 60 and 120 and a bar 400 wide, the first is at 25 percent, 100 from
        // the bar's left end, and the last at its right end. Half the layer's width is then taken
        // off to bring its middle there.
        const float reached = bar.x + bar.width * percentOf(threshold, mDay.maxActive()) / 100;
        layer->setX(reached - layer->contentSize().width / 2);
        setText(layer, "OpenBoxActiveText", threshold);
        whenTappedIn(layer, "BoxGrey", [this, box] { showTaskRewardPanel(box); });
        whenTappedIn(layer, "BoxClose", [this, box] { openBox(box); });
    }
}

void UIEveryDayTask::showVitality() {
    using enum DailyGoals::State;
    setText(root, "CurrentActiveText", mDay.vitality);
    widget<LoadingBar>("BoxProgressBar")->setPercent(percentOf(mDay.vitality, mDay.maxActive()));
    for (std::size_t box = 0; box < mDay.boxes.size(); ++box) {
        const DailyGoals::State status = mDay.boxes[box].status;
        // A state shows just one of the three pictures, and with it what a tap does: the grey box
        // lists its contents, the closed one is claimed.
        partOf(boxLayer(box), "BoxGrey")->setVisible(status == NotYet);
        partOf(boxLayer(box), "BoxClose")->setVisible(status == Claimable);
        partOf(boxLayer(box), "BoxOpen")->setVisible(status == Claimed);
    }
}

void UIEveryDayTask::openBox(std::size_t box) {
    const TodaytargetarRow& row = *mDay.boxes[box].localData;
    // The place `box` is used only after the check of `told`, for in a replaced `mDay` it could
    // mean another box or none. The row belongs to the tables and can be read before that.
    const auto opened = [this, box, &row, told = mTimesTold](const Value& message) {
        if (isUnanswered(message)) askForGoals();
        if (!isCallbackSuccess(message)) return;
        ring();
        for (const ItemCount& item : row.reward) {
            tellGain("获得物品奖励: " + the<DTBag>().getName(item.id) + "x" +
                     std::to_string(item.count));
        }
        if (told != mTimesTold) {
            askForGoals();
            return;
        }
        // Opening a box costs no vitality, so only its state changes and the bar stays where it
        // is.
        mDay.boxes[box].status = DailyGoals::State::Claimed;
        showVitality();
        Flourish{.figure = "26000022"}.playOn(*partOf(boxLayer(box), "pointOpenBoxEffect"));
    };
    ask(protocolno::GOAL_GET_VITALITY_REWARD, Value::table({{"vit_id", row.active_point}}), opened);
}

void UIEveryDayTask::showTaskRewardPanel(std::size_t box) {
    ListView* list = partOf<ListView>(taskRewardPanel, "RewardList");
    // One panel serves all the boxes, so what the last one listed has to go first.
    list->removeAllItems();
    for (const ItemCount& item : mDay.boxes[box].localData->reward) {
        list->append(getRewardsGrid(item.id, item.count));
    }
    taskRewardPanel->setVisible(true);
}

}  // namespace game

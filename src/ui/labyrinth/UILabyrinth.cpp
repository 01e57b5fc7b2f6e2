/*
 * Shows the floors as a strip of cells, with the details of the chosen one, from the state that
 * UILabyrinthMgr holds. Entry draws what is already there and asks for new data if there is none
 * or its reward time has passed; each change notice then rebuilds everything through setData. Two
 * numbers move apart from each other: currentDataLev is the choice, currentLev the strip's
 * position. fillStrip has to run before a floor is chosen or scrolled to, because it sets lev, the
 * bound for both.
 */
#include "src/ui/labyrinth/UILabyrinth.h"

#include <algorithm>

#include "engine/widget/Widgets.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/labyrinth/Floors.h"
#include "src/ui/labyrinth/UILabyrinthAuto.h"
#include "src/ui/labyrinth/UILabyrinthAward.h"
#include "src/ui/labyrinth/UILabyrinthExplain.h"
#include "src/ui/labyrinth/UILabyrinthRank.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int FloorsInView = 5;

void showFeatsOn(const Node& holder, const MazeState& state, int floor) {
    const auto found = state.maze.find(floor);
    const MazeFloorState done = found == state.maze.end() ? MazeFloorState() : found->second;
    showFeats(holder, done.wasQuick, done.wasUnhurt);
}

// With today_lev 3 and history_lev 6, floors 1 to 3 show today's best, 4 is the next to fight, 5
// and 6 were cleared but not today, and 7 never was. An entry in the map is not enough: the floor
// must also lie within today's.
std::string resultOn(const MazeState& state, int floor) {
    if (floor <= state.today_lev && state.maze.contains(floor)) {
        return std::to_string(state.maze.at(floor).bestToday);
    }
    if (floor == state.today_lev + 1) return "将要挑战";
    return floor <= state.history_lev ? "今天未通关" : "从未通关";
}

std::string timeUntil(Time moment) {
    // A moment that has passed counts as 0, so no negative time is shown.
    const Duration left = formatTime(std::max<Time>(moment - getSystemTime(), 0));
    return std::to_string(left.days) + "天" + std::to_string(left.hours) + "小时" +
           std::to_string(left.minutes) + "分钟";
}

}  // namespace

void UILabyrinth::onEnter() {
    UIBase::onEnter();
    mStrip = widget<ListView>("lv_labyrinth");
    whenTapped("btn_back", [this] { close(); });
    whenTapped("btn_left", [this] { stepLeft(); });
    whenTapped("btn_right", [this] { stepRight(); });
    whenTapped("btn_challenge", [this] { challenge(); });
    whenTapped("btn_automate", [this] { sendAuto(); });
    whenTapped("btn_award", [] { the<UIMgr>().open<UILabyrinthAward>(); });
    whenTapped("btn_explain", [] { the<UIMgr>().open<UILabyrinthExplain>(); });
    whenTapped("btn_ranking", [] { the<UIMgr>().open<UILabyrinthRank>(); });

    // Registered before the request below, so that a change it brings finds its handler.
    the<NotifyMgr>().reg(UILabyrinthMgr::CHANGED, callback<&UILabyrinth::onChanged>(this));
    the<NotifyMgr>().reg(DTRole::POWER_CHANGED, callback<&UILabyrinth::showPower>(this));
    const auto& state = the<UILabyrinthMgr>().MazeData;
    if (state) setData(*state);
    // When the ranking has been paid, only the server knows of the next time.
    if (!state || state->rewardAt <= getSystemTime()) the<UILabyrinthMgr>().sendGetData();
}

void UILabyrinth::onChanged() {
    setData(*the<UILabyrinthMgr>().MazeData);
}

void UILabyrinth::setData(const MazeState& state) {
    setText(root, "lb_total", state.total_point);
    setText(root, "lb_nextTime", timeUntil(state.rewardAt));
    setText(root, "lb_nextNb", UILabyrinthMgr::floorsToReward(state.today_lev));
    fillStrip(state);
    // The next floor to clear is chosen, or the last one listed if that is nearer. The strip
    // stands one floor earlier, so with today_lev 3 floor 4 is chosen and 3 stays in view.
    refreshItem(std::min(state.today_lev + 1, lev));
    jumpToListViewItem(state.today_lev);
}

void UILabyrinth::fillStrip(const MazeState& state) {
    constexpr int FloorsAhead = 4;
    // A new role gets 5 floors, one who has reached 12 gets 16, unless the table ends sooner.
    const int wanted = std::max(state.history_lev + FloorsAhead, FloorsInView);
    mStrip->removeAllItems();
    // The member itself is the counter, so it ends as the number of floors listed, also when a
    // missing row breaks the loop.
    for (lev = 0; lev < wanted; ++lev) {
        const MazeRow* row = UILabyrinthMgr::floorRow(lev + 1);
        if (row == nullptr) break;
        const auto cell = loadPart("res/ui/UILabyrinthItem.json");
        cell->setTag(row->lev);
        setText(cell.get(), "lb_tier", floorName(row->lev));
        setPicture(cell.get(), "bg_img", row->fubenBg);
        setPicture(cell.get(), "img_icon", row->icon)->setVisible(!row->icon.empty());
        // Only floors beyond the next one are shaded: with today_lev 3, from 5 on.
        partOf(cell.get(), "p_shade")->setVisible(row->lev > state.today_lev + 1);
        showFeatsOn(*cell, state, row->lev);
        addCallBackToGUIButton(cell.get(), [this, floor = row->lev](Widget&) {
            refreshItem(floor);
            currentLev = floor;
        });
        mStrip->append(cell);
    }
}

// A floor outside the list, or a call before there is data, leaves the previous choice as it was.
void UILabyrinth::refreshItem(int floor) {
    const auto& state = the<UILabyrinthMgr>().MazeData;
    if (floor < 1 || floor > lev || !state) return;
    currentDataLev = floor;
    setBtnState(widget("btn_left"), floor > 1);
    setBtnState(widget("btn_right"), floor < lev);
    for (const auto& cell : mStrip->items()) {
        // The tag is the floor number that fillStrip gave the cell.
        partOf(cell.get(), "img_selected")->setVisible(cell->tag() == floor);
    }
    setText(root, "lb_fighting", UILabyrinthMgr::floorRow(floor)->recommend_fight);
    showPower();
    setText(root, "lb_maxGrade", resultOn(*state, floor));
    showFeatsOn(*widget("details"), *state, floor);
}

void UILabyrinth::showPower() {
    // The role's power can change before a floor is chosen, and then there is no row to compare it
    // with.
    if (currentDataLev == 0) return;
    const auto power = the<DTRole>().mFight;
    const bool isEnough = power >= UILabyrinthMgr::floorRow(currentDataLev)->recommend_fight;
    setText(root, "lb_myFighting", power, isEnough ? colors::Green : colors::Red);
}

// With 16 floors listed, 11 lie beyond the view, so floor 4 scrolls to 3 of 11, about 27 percent.
// Five floors or fewer need no scrolling.
void UILabyrinth::jumpToListViewItem(int floor) {
    currentLev = floor;
    const int beyondView = lev - FloorsInView;
    mStrip->jumpToPercent(beyondView > 0 ? percentOf(floor - 1, beyondView) : 0);
}

void UILabyrinth::stepLeft() {
    if (currentDataLev <= 1) return;
    refreshItem(currentDataLev - 1);
    // The strip follows only when the choice slips out on the left: standing at 4, a step from 4
    // to 3 moves it to 3, while a step from 6 to 5 leaves it.
    jumpToListViewItem(currentLev - currentDataLev == 1 ? currentLev - 1 : currentLev);
}

void UILabyrinth::stepRight() {
    if (currentDataLev >= lev) return;
    refreshItem(currentDataLev + 1);
    // Standing at 4 the strip shows 4 to 8. A step to 9 is 5 away, so it moves on to 5.
    const bool hasLeftView = std::abs(currentDataLev - currentLev) >= FloorsInView;
    jumpToListViewItem(hasLeftView ? currentLev + 1 : currentLev);
}

void UILabyrinth::challenge() {
    const UILabyrinthMgr& labyrinth = the<UILabyrinthMgr>();
    if (currentDataLev == 0 || !labyrinth.MazeData) return;
    // Floors cleared today pass and can be fought again; one beyond the next is refused here
    // without a request.
    if (currentDataLev > labyrinth.MazeData->today_lev + 1) return tellInLabyrinth("请通关上一层");
    sendMazeLoginInLev(currentDataLev);
}

void UILabyrinth::sendAuto() {
    // The handler captures nothing of this screen; it opens the list of swept floors, or tells the
    // refusal.
    ask(protocolno::MAZE_AUTO, {}, [](const Value& answer) {
        const int code = whole(answer["r"]);
        if (code != msgno::SUCCESS) return tellInLabyrinth(msgno::get_content(code));
        the<UIMgr>().open<UILabyrinthAuto>(answer["p"]);
    });
}

}  // namespace game

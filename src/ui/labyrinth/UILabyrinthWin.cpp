/*
 * Shows a cleared floor's number, points and rewards, with buttons to repeat it, go on to the next
 * or leave. All that is shown comes from data and is filled in once on entry. After that, change
 * notices from UILabyrinthMgr only switch buttons off.
 */
#include "src/ui/labyrinth/UILabyrinthWin.h"

#include "engine/widget/Widgets.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/protocolno.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/ui/labyrinth/Floors.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

void UILabyrinthWin::onEnter() {
    UIBase::onEnter();
    ring();
    const int floor = countOf(data["maze_lev"]);
    whenTapped("btn_back", [this] { leave(); });
    whenTapped("btn_anew", [floor] { sendMazeLoginInLev(floor); });
    whenTapped("btn_next", [floor] { sendMazeLoginInLev(floor + 1); });
    // After the last floor there is no row, and nothing to go on to.
    setBtnState(widget("btn_next"), UILabyrinthMgr::floorRow(floor + 1) != nullptr);
    widget<DigitLabel>("atlasLb_tierNo")->setText(std::to_string(floor));
    showPoints();
    showRewards();
    the<NotifyMgr>().reg(UILabyrinthMgr::CHANGED, callback<&UILabyrinthWin::onChanged>(this));
}

/// With the day on which this floor was begun, those below the first close again.
void UILabyrinthWin::onChanged() {
    const int floor = countOf(data["maze_lev"]);
    // Just after clearing floor 5, today_lev is 5 and 6 is open, so both buttons stay. Once
    // today_lev is back at 0, only floor 1 is open: floor 5 loses both buttons, while floor 1 can
    // be repeated but not passed.
    const int deepestOpen = the<UILabyrinthMgr>().MazeData->today_lev + 1;
    if (floor > deepestOpen) setBtnState(widget("btn_anew"), false);
    if (floor >= deepestOpen) setBtnState(widget("btn_next"), false);
}

void UILabyrinthWin::showPoints() {
    // The values are the indices in data["point"], which count from 1, so their order must not
    // change.
    enum Points { All = 1, ForFloor, ForTime, ForUnhurt, ForQuick };
    const auto points = [this](Points kind) { return amountOf(data["point"][int{kind}]); };
    const auto bonus = [&](Points feat) { return "+ " + std::to_string(points(feat)) + "分"; };
    setText(root, "lb_point", points(All));
    setText(root, "lb_max_point", points(All));
    setText(root, "lb_level_point", points(ForFloor));
    setText(root, "lb_time_point", points(ForTime));
    setText(root, "lb_dodge_point", bonus(ForUnhurt));
    setText(root, "lb_dirbble_point", bonus(ForQuick));
    // A feat counts as done when it brought points.
    showFeats(*root, points(ForQuick) > 0, points(ForUnhurt) > 0);
}

void UILabyrinthWin::showRewards() {
    constexpr float AboveRewards = 286;
    constexpr std::size_t MostRewards = 100;
    // Without rewards both panels stay as the layout has them.
    if (data["reward"].size() == 0) return;
    widget("panel_reward")->setVisible(true);
    widget("panel_star")->setY(AboveRewards);
    // One cell of the layout serves as the pattern; each reward gets its own clone, made visible
    // whatever the pattern's state.
    const Widget* const model = widget("panel_item");
    auto* const list = widget<ListView>("listView_reward");
    for (const auto& [place, reward] : data["reward"].entries()) {
        if (list->items().size() == MostRewards) break;
        const auto holder = model->clone();
        holder->setVisible(true);
        addCentred(*holder, getRewardsGrid(whole(reward[1]), countOf(reward[2])));
        list->append(holder);
    }
}

void UILabyrinthWin::leave() {
    // Outside a fight there is no scene to leave, so the dialog just closes.
    if (!the<SceneMgr>().isFightType()) return close();
    // Taking the name out first keeps it from being entered twice if the button is tapped again
    // before the scene changes.
    the<UIMgr>().removeReadyUI("UILabyrinth");
    the<UIMgr>().addReadyUI("UILabyrinth");
    send(protocolno::COMMON_SCENE_CHANGE);
}

}  // namespace game

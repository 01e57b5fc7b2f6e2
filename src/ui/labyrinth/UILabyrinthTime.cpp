/*
 * Asks the player to give up or go on once a floor's time is over. Both buttons send the same
 * message, with ret 0 or 1, and recvsendMazeTimeOutResponse closes the dialog on success.
 * Meanwhile a timer counts down every second, and mQuiet keeps its hold on the AiMgr as a member
 * of the dialog.
 */
#include "src/ui/labyrinth/UILabyrinthTime.h"

#include <algorithm>

#include "engine/scene/Actions.h"
#include "engine/widget/LoadingBar.h"
#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/fight/UIFightPremise.h"
#include "src/ui/labyrinth/Floors.h"

namespace game {

using namespace engine;

void UILabyrinthTime::onEnter() {
    UIBase::onEnter();
    whenTapped("btn_back", [this] { sendMazeTimeOutResponse(false); });
    whenTapped("btn_anew", [this] { sendMazeTimeOutResponse(true); });
    for (const MazeRow& floor : the<Tables>().TB_maze) {
        // A floor can have several scenes; the price comes from the row that lists this one, and
        // stays unset if none does.
        if (std::ranges::count(floor.levelID, whole(mSceneId)) == 0) continue;
        showPrice(root, "labCost", Currency::Ingots, floor.cost_gold);
        widget("labCost")->parent()->setVisible(true);
    }
    // The same handler is also passed with each request; registered here, it hears the message
    // when no button was tapped too.
    the<GnetMgr>().reg(protocolno::MAZE_TIME_OUT_RESPONSE,
                       callback<&UILabyrinthTime::recvsendMazeTimeOutResponse>(this));
    mCountdown.start([this](double) { count(); }, 1);
    mQuiet = the<AiMgr>().hold();
}

void UILabyrinthTime::count() {
    setText(root, "lb_time", mCount);
    // The count starts at 10, so each second is worth 10 percent: 3 left gives 30.
    widget<LoadingBar>("pb_time")->setPercent(static_cast<float>(mCount) * 10);
    // Lowered only after it is shown, so the player still sees 0 before the timer stops.
    if (--mCount < 0) mCountdown.stop();
}

void UILabyrinthTime::sendMazeTimeOutResponse(bool goesOn) {
    const bool isSent = send(protocolno::MAZE_TIME_OUT_RESPONSE,
                             Value::table({{"ret", goesOn ? 1 : 0}, {"scene_id", mSceneId}}),
                             callback<&UILabyrinthTime::recvsendMazeTimeOutResponse>(this));
    // A request that did not go out leaves the earlier answer standing.
    if (isSent) mGoesOn = goesOn;
    if (goesOn) return;
    // If the floor's result never comes, this dialog must not cover the fight's way out for good.
    constexpr double SecondsOfPatience = 15;
    runAction(act::sequence(act::wait(SecondsOfPatience), act::call([this] { close(); })));
}

void UILabyrinthTime::recvsendMazeTimeOutResponse(const Value& answer) {
    // Without an answer the dialog and its countdown go on, and the player can tap again.
    if (isUnanswered(answer)) return;
    mCountdown.stop();
    const int code = whole(answer["r"]);
    if (code == msgno::SUCCESS) {
        close();
        if (UIFightPremise* const condition = the<UIMainMgr>().getFightDesc()) {
            condition->updateFightPremiseData(countOf(answer["p"]["add_time"]));
        }
    } else if (mGoesOn || code != msgno::FAILED) {
        // Plain FAILED after giving up is passed over in silence; going on has every refusal told.
        tellInLabyrinth(msgno::get_content(code));
    }
}

}  // namespace game

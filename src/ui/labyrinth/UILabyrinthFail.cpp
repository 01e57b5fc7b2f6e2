/*
 * Offers a lost floor again or the way out, and tells how far the next reward is. The floor number
 * from the result serves the heading, the distance and the new request alike.
 */
#include "src/ui/labyrinth/UILabyrinthFail.h"

#include "src/base/NumberHelpers.h"
#include "src/net/protocolno.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/labyrinth/Floors.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

UILabyrinthFail::UILabyrinthFail(const Value& result) : mFloor(countOf(result["maze_lev"])) {}

void UILabyrinthFail::onEnter() {
    UIBase::onEnter();
    whenTapped("btn_back", [this] { leave(); });
    whenTapped("btn_anew", [this] { sendMazeLoginInLev(mFloor); });
    setText(root, "lb_tier", floorName(mFloor));
    setText(root, "lb_tips",
            "距离下一奖励关卡还有" + std::to_string(UILabyrinthMgr::floorsToReward(mFloor)) + "层");
    mQuiet = the<AiMgr>().hold();
}

void UILabyrinthFail::leave() {
    // Within a fight the way out is a scene change asked of the server; elsewhere closing is
    // enough.
    if (!the<SceneMgr>().isFightType()) return close();
    send(protocolno::COMMON_SCENE_CHANGE);
}

}  // namespace game

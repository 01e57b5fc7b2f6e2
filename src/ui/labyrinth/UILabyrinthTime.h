#pragma once

#include "engine/scene/Scheduler.h"
#include "src/ui/stack/UIBase.h"
#include "src/world/ai/AiMgr.h"

namespace game {

/// A floor's time has run out: give up, or go on with more? Nobody fights meanwhile. The countdown
/// only shows how long the server will wait; it is the server that ends the floor.
class UILabyrinthTime : public UIBase {
public:
    /// {scene_id}
    explicit UILabyrinthTime(const engine::Value& timeOut) : mSceneId(timeOut["scene_id"]) {}

protected:
    void onEnter() override;

private:
    void count();
    void sendMazeTimeOutResponse(bool goesOn);
    void recvsendMazeTimeOutResponse(const engine::Value& answer);

    const engine::Value mSceneId;
    engine::Timer mCountdown;
    int mCount = 10;
    /// What the player has answered last.
    bool mGoesOn = false;
    Minds::Hold mQuiet;
};

}  // namespace game

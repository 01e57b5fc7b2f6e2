#pragma once

#include "src/ui/stack/UIBase.h"
#include "src/world/ai/AiMgr.h"

namespace game {

/// A floor is lost, and its monsters leave off: the same floor again, or back to town.
class UILabyrinthFail : public UIBase {
public:
    /// {maze_lev}
    explicit UILabyrinthFail(const engine::Value& result);

protected:
    void onEnter() override;

private:
    void leave();

    const int mFloor;
    Minds::Hold mQuiet;
};

}  // namespace game

#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// A floor is cleared: its points, feats and rewards, and from here the same floor again, the next
/// one, or the labyrinth's screen in town.
class UILabyrinthWin : public UIBase {
public:
    /// {maze_lev, point: [all, for the floor, for the time, unhurt, quick], reward}
    explicit UILabyrinthWin(const engine::Value& result) : data(result) {}

protected:
    void onEnter() override;

private:
    void onChanged();
    void showPoints();
    void showRewards();
    void leave();

    const engine::Value data;
};

}  // namespace game

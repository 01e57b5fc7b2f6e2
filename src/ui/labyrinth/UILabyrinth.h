#pragma once

#include "src/ui/stack/UIBase.h"

namespace engine {
class ListView;
}

namespace game {

struct MazeState;

/// The labyrinth as it is seen from town: a strip of its floors, five at a time, and what the role
/// has done on the one that is chosen. Floors are cleared in order, anew every day, or swept down
/// to the deepest that he ever cleared.
class UILabyrinth : public UIBase {
public:
    UILabyrinth() : UIBase("res/ui/UILabyrinthMian.json") {}

protected:
    void onEnter() override;

private:
    void onChanged();
    void setData(const MazeState& state);
    void fillStrip(const MazeState& state);
    /// Chooses that floor.
    void refreshItem(int floor);
    /// The own one, by the colour enough for that floor or not.
    void showPower();
    /// Scrolls that floor to the left edge, or as near as it gets.
    void jumpToListViewItem(int floor);
    void stepLeft();
    void stepRight();

    void challenge();
    void sendAuto();

    engine::ListView* mStrip = nullptr;
    /// How many floors are listed.
    int lev = 0;
    /// The floor that the strip is scrolled to.
    int currentLev = 0;
    /// The floor that is chosen; 0 for none.
    int currentDataLev = 0;
};

}  // namespace game

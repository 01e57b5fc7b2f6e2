#pragma once

#include <optional>

#include "src/ui/common/motion/FigurePreview.h"
#include "src/ui/stack/UIPanel.h"
#include "src/ui/team/SeatRequest.h"
#include "src/ui/team/TeamCopies.h"

namespace game {

/// The hall's tab in which a room is made: for which dungeon, and from which level on.
class UIcreateTeam : public UIPanel {
public:
    UIcreateTeam() : UIPanel("res/ui/createTeam.json") {}

protected:
    void onEnter() override;
    void onExit() override;

private:
    void itemTouch(const TeamdataRow& copy);
    /// Leaves a level in the box that lies between the dungeon's and the player's own.
    void checkLevel();
    void createRoom();

    std::optional<TeamCopies> mCopies;
    std::optional<FigurePreview> mMonster;
    engine::EditBox* InputLv = nullptr;
    const TeamdataRow* mCopy = nullptr;
    SeatRequest mSeat;
};

}  // namespace game

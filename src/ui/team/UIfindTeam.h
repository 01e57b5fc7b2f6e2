#pragma once

#include "src/ui/stack/UIBase.h"
#include "src/ui/team/SeatRequest.h"

namespace game {

/// Joins a room by its number. The room takes the place of this dialog and of the hall.
class UIfindTeam : public UIBase {
public:
    UIfindTeam() : UIBase("res/ui/quiteJoinUI.json") {}

protected:
    void onEnter() override;
    void onExit() override;

private:
    void find();

    SeatRequest mSeat;
};

}  // namespace game

#pragma once

#include "engine/widget/Text.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The player's place in the login queue, above the login screen.
class UILoginListSeat : public UIBase {
public:
    explicit UILoginListSeat(int seat) : UIBase("res/ui/UILoginListSeat.json"), mFirstSeat(seat) {}

    void updateListSeatView(int seat);

protected:
    void onEnter() override;

private:
    void onCancel();

    const int mFirstSeat;
    engine::Text* labelNum = nullptr;
};

}  // namespace game

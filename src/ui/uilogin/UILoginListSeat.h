#pragma once

#include "engine/widget/Text.h"
#include "src/ui/UIBase.h"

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

/// Hears the server's words on the queue, whether a queue screen is open or not.
class LoginQueue : public engine::Owner {
public:
    void registerMsg();
    void listSeatCallback(const engine::Value& message);
    void admitCallback(const engine::Value& message);
};

}  // namespace game

#pragma once

#include "src/state/challenges/DTPVP.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Six goods for the arena's points, each to be had once. `DTPVP` opens it and sends its
/// requests; it follows what came of them.
class UIPVPShop : public UIBase {
protected:
    void onEnter() override;
    bool onTouch(const engine::Touch&) override { return false; }

private:
    void onBought(const NotifyEvent& seat);
    void onRenewed();
    void updateLabPoint();
    void initListView();
    engine::Widget* seatButton(int seat) const;
    void showGoods(int seat);
    void onBtnBuy(int seat, const DTPVP::Seat& goods, UIBase& popup);
    void askForNewGoods();

    Countdown mUntilNewGoods;
};

}  // namespace game

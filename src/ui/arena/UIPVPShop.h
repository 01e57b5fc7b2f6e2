#pragma once

#include "src/state/challenges/DTPVP.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Six goods for the arena's points, each to be had once. `DTPVP` opens it, sends its requests and
/// tells it what came of them.
class UIPVPShop : public UIBase, public ArenaShopScreen {
public:
    void updateImgOcc(int seat) override;
    void initListView() override;

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch&) override { return false; }
    void dealloc() override { mUntilNewGoods.stop(); }

private:
    void updateLabPoint();
    void onPointsSpent(const NotifyEvent&) { updateLabPoint(); }
    engine::Widget* seatButton(int seat) const;
    void showGoods(int seat);
    void onBtnBuy(int seat, const DTPVP::Seat& goods, UIBase& popup);
    void askForNewGoods();

    Countdown mUntilNewGoods;
};

}  // namespace game

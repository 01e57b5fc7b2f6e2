#pragma once

#include <optional>

#include "src/state/challenges/DTPVP.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The arena in town: the own standing, five rivals to choose from, the last fights and the time
/// until the evening's pay. It shows what `DTPVP` has fetched last, which also opens it.
class UIPVP : public UIBase {
protected:
    void onEnter() override;
    void dealloc() override;

private:
    void updateLabPoint();
    void onRenewed();
    void countToPay();
    void showPower();
    void showStanding();
    void showRivals();
    void choose(engine::Widget& cell, const DTPVP::Rival& rival);
    void showFoe(bool isChosen);
    void start();
    void showRecords();

    Countdown mUntilPay;
    Countdown mNewDay;
    engine::Weak<engine::Widget> mChosenCell;
    std::optional<int> mChosenRanking;
};

}  // namespace game

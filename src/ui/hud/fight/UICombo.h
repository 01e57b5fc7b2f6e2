#pragma once

#include "src/ui/hud/HudPanel.h"

namespace game {

/// Counts the hero's hits for as long as they follow each other within three seconds, and lets
/// skills spend them. The count itself is the role's `mHitCombo`; every fight begins it at 0.
class UICombo : public HudPanel {
public:
    UICombo();

    void onPlayerHit();
    /// Nothing happens when there are fewer.
    void useComboCount(int count);

private:
    void showCount(int count);
    void showSpent(int count);

    engine::DigitLabel* const comboNum;
    engine::Widget* const comboChinese;
    engine::Widget* const blackBase;
    const engine::Point comboNumPos;
    const engine::Point comboChinesePos;
    const engine::Point blackBasePos;
    engine::DigitLabel* const useComboNum;
};

}  // namespace game

#pragma once

#include "src/ui/slotSmithy/SlotPanel.h"

namespace game {

/// The panel that gives a slot its stars, one a tap and never in vain.
class Refine : public SlotPanel {
protected:
    void onEnter() override;
    void updateDetailPanel() override;

private:
    void showStars(int stars);
};

}  // namespace game

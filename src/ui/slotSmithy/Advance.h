#pragma once

#include "src/ui/bag/BagActions.h"
#include "src/ui/slotSmithy/SlotPanel.h"

namespace game {

/// The panel that exchanges a worn piece for the next of its line, and shows both side by side.
class Advance : public SlotPanel {
protected:
    void onEnter() override;
    void updateDetailPanel() override;

private:
    void initEquipPanel(const engine::Node& panel, int itemId, bool isNext);
    void sendAdvanceEquip();

    /// What was advanced last. Until the next piece has been told in its place, the price on view
    /// is not that of another step.
    PointedItem mAdvanced;
};

}  // namespace game

#pragma once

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
};

}  // namespace game

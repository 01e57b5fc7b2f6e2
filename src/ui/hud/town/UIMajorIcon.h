#pragma once

#include "engine/data/Value.h"
#include "src/ui/hud/HudPanel.h"

namespace game {

/// The head panel of the town: who the hero is and what he has, with the ways to his sheet, to the
/// VIP screen and to more stamina and ingots.
class UIMajorIcon : public HudPanel {
public:
    UIMajorIcon();

private:
    // From the role's record
    void updatePortrait();
    void updateLevel();
    void updateMoney();
    void updateEnergy();
    void updateVIP();
    void updatePower();

    void onRoleChanged();
    void askBuyEnergy();
    void sendBuyEnergy();
    void recvBuyEnergy(const engine::Value& message);
};

}  // namespace game

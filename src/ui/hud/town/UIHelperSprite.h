#pragma once

#include "src/ui/hud/HudPanel.h"

namespace engine {
class Armature;
}

namespace game {

/// The little helper who keeps the daily goals. She waves, and shows their number, while some can
/// be claimed.
class UIHelperSprite : public HudPanel {
public:
    UIHelperSprite();

private:
    void showNumber();

    /// None when her figure is missing.
    engine::Armature* helperArmature = nullptr;
};

}  // namespace game

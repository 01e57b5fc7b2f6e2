#pragma once

#include "src/ui/stack/UIPanel.h"

namespace game {

/// A piece of the heads-up display. It is whole once it is made, so it can be filled before it is
/// shown, and takes only the touches that fall on its buttons.
class HudPanel : public UIPanel {
public:
    explicit HudPanel(const std::string& layout) : UIPanel("") { root = add(loadPart(layout)); }

protected:
    /// A scene may be replaced before it has entered, and then nothing exits.
    void onCleanup() override { onExit(); }
};

}  // namespace game

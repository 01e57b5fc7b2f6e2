#pragma once

#include "src/ui/hud/HudPanel.h"

namespace game {

/// The town's way to the chat. A mark on it tells of guild and private lines that wait there.
class UIChatShow : public HudPanel {
public:
    UIChatShow();

    /// Slides into the corner to make way for the open menu, or back.
    void moveChatMsgLayer(bool isAside);

private:
    void showUnread();
};

}  // namespace game

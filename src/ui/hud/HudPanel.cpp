/*
 * Loads a layout as its root and on exit withdraws its registrations for network messages and
 * notifications.
 */
#include "src/ui/hud/HudPanel.h"

#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"

namespace game {

using namespace engine;

HudPanel::HudPanel(const std::string& layout) : root(add(loadPart(layout))) {}

void HudPanel::onExit() {
    the<GnetMgr>().unregWithObj(this);
    the<NotifyMgr>().unregWithObj(this);
}

}  // namespace game

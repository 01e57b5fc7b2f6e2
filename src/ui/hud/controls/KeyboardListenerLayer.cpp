#include "src/ui/hud/controls/KeyboardListenerLayer.h"

#include <optional>
#include <string_view>

#include "engine/input/Keys.h"
#include "src/base/Screens.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/controls/UIController.h"
#include "src/world/story/FindWayMgr.h"

namespace game {

using namespace engine;

namespace {

std::optional<int> fightButtonOf(char key) {
    switch (key) {
        case 'j': return OPTIONTYPE::SKILL_A;
        case 'k': return OPTIONTYPE::SKILL_B;
        case 'l': return OPTIONTYPE::SKILL_C;
        default: return std::nullopt;
    }
}

/// On the way to a quest's goal, and nobody steers.
bool isLed(const ControllerStick& stick) {
    return the<FindWayMgr>().getFindWayData() && stick.getFormatMoveOffset() == Point{};
}

/// Whoever walks off has heard enough, and no door would open to him while he is spoken to.
void endTalk() {
    for (const char* talk : {"UIFindNpc", "UINpcDialogue"}) the<Screens>().closeIfOpen(talk);
}

void onKey(char key, bool isPressed) {
    UIController* controller = the<UIMainMgr>().getUIController();
    if (controller == nullptr || !controller->takesKeys()) return;
    constexpr std::string_view Steering = "wasd", BesideTheButtons = "uio";
    if (const auto tag = fightButtonOf(key); tag && isPressed) {
        if (controller->button) controller->button->buttonCallback(*tag);
    } else if (!isPressed || BesideTheButtons.find(key) == std::string_view::npos) {
        const bool isSteering = isPressed && Steering.find(key) != std::string_view::npos;
        if (isSteering) endTalk();
        // The keys that he held when he set out may be let go one after the other.
        if (isSteering || !isLed(controller->stick)) controller->stick.followKeys();
    }
}

}  // namespace

KeyboardListenerLayer::KeyboardListenerLayer() {
    the<Keys>().listen(this, onKey);
}

}  // namespace game

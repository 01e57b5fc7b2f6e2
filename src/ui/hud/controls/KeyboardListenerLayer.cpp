#include "src/ui/hud/controls/KeyboardListenerLayer.h"

#include <optional>
#include <string_view>

#include "engine/input/Keys.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/controls/UIController.h"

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

void onKey(char key, bool isPressed) {
    UIController* controller = the<UIMainMgr>().getUIController();
    if (controller == nullptr || !controller->takesKeys()) return;
    constexpr std::string_view BesideTheButtons = "uio";
    if (const auto tag = fightButtonOf(key); tag && isPressed) {
        if (controller->button) controller->button->buttonCallback(*tag);
    } else if (!isPressed || BesideTheButtons.find(key) == std::string_view::npos) {
        controller->stick.followKeys();
    }
}

}  // namespace

KeyboardListenerLayer::KeyboardListenerLayer() {
    the<Keys>().listen(this, onKey);
}

}  // namespace game

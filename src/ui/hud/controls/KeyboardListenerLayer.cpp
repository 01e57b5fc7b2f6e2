#include "src/ui/hud/controls/KeyboardListenerLayer.h"

#include <optional>
#include <string_view>

#include "engine/input/Keys.h"
#include "src/base/Screens.h"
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
        if (isPressed && Steering.find(key) != std::string_view::npos) endTalk();
        controller->stick.followKeys();
    }
}

}  // namespace

KeyboardListenerLayer::KeyboardListenerLayer() {
    the<Keys>().listen(this, onKey);
}

}  // namespace game

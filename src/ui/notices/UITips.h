#pragma once

#include <string>

#include "src/ui/notices/UIRoleTips.h"

namespace game {

/// The layer above everything else of a scene that holds its floating notices. Each kind has a
/// place of its own, which the layout marks, where nothing is tapped and nobody fights: what a
/// screen or the game answers near the upper edge, in a fight below the boss's bar or beside the
/// result; what was picked up at the left; why a press did nothing beside the buttons.
class UITips : public engine::Node {
public:
    explicit UITips(int type) : sceneType(type) {}

    /// Puts the notices where they belong while these screens are open.
    void place();
    /// One at a time: a press that is tried again says it no second time.
    void showPressTip(const std::string& reason);

    const int sceneType;
    /// None before the layer has entered its scene.
    UIRoleTips* roleTips = nullptr;
    UIRoleTips* obtainItemTips = nullptr;
    UIRoleTips* pressTips = nullptr;

protected:
    void onEnter() override;

private:
    engine::Node* mLayout = nullptr;
};

}  // namespace game

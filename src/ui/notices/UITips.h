#pragma once

#include "src/ui/notices/UIRoleTips.h"

namespace game {

/// The layer above everything else of a scene that holds its floating notices.
class UITips : public engine::Node {
public:
    explicit UITips(int type) : sceneType(type) {}

    const int sceneType;
    /// None before the layer has entered its scene.
    UIRoleTips* roleTips = nullptr;
    UIRoleTips* obtainItemTips = nullptr;

protected:
    void onEnter() override;
};

}  // namespace game

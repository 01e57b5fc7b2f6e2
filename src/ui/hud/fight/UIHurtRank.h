#pragma once

#include "src/base/global.h"
#include "src/ui/hud/HudPanel.h"

namespace game {

/// Who hurts a world boss or the other guild most, and what the player's own share is. Hidden until
/// the server first tells, and for good in all other fights.
class UIHurtRank : public HudPanel {
public:
    explicit UIHurtRank(SceneType type);

protected:
    void onEnter() override;

private:
    void updateHurtNum();

    const SceneType sceneType;
};

}  // namespace game

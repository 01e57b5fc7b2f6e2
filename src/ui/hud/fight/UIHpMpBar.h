#pragma once

#include <string>

#include "engine/draw/ProgressPicture.h"
#include "src/ui/hud/HudPanel.h"

namespace game {

class Entity;

/// Portrait, level, life and energy of one hero: the own one and, mirrored into the other corner,
/// the arena's rival. It follows his id, so it is still his after a revival.
class UIHpMpBar : public HudPanel {
public:
    explicit UIHpMpBar(std::string entityId);

    /// Into the upper right corner.
    void flipX();
    /// On the screen.
    engine::Rect getRoleIconBox() const;

protected:
    void onEnter() override;

private:
    const Entity* hero() const;
    float hpPercent() const;
    float mpPercent() const;
    void initUI();
    void updateLevel();
    void onHpUpdate();
    void onMpUpdate();

    const std::string playerEntityId;
    engine::ProgressPicture* const hpBar;
    engine::ProgressPicture* const mpBar;
};

}  // namespace game

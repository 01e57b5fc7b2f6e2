#pragma once

#include "engine/draw/ColorBox.h"

namespace game {

/// Takes every touch for as long as it is on a scene, before anybody else is asked. With an opacity
/// it darkens what lies below.
class UIScreenLock : public engine::ColorBox {
public:
    static constexpr int TOUCH_PRIORITY = -299;

    explicit UIScreenLock(engine::Color color = {0, 0, 0}, int opacity = 0);
};

}  // namespace game

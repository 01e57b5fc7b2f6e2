#pragma once

#include <string>

#include "src/base/Follower.h"

namespace game {

/// The menu of the running scene, as far as it shows new buttons.
class MenuHud {
public:
    virtual ~MenuHud() = default;
    /// Only towns have one.
    virtual bool hasMenu() const = 0;
    /// Celebrates that button; nothing without a menu.
    virtual void openIcon(const std::string& key) = 0;
    /// True until the button that is celebrated has reached its place.
    virtual bool isUnlocking() const = 0;
    /// The hand that points new players to the tracker. It rests while the hero is led.
    virtual void showGuidePointer(bool isShown) = 0;
};

}  // namespace game

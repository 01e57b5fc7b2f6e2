#pragma once

#include <string>

namespace game {

/// What the guide for new players wants to hear of the screens. While nobody provides it, there is
/// no guide and nobody is told.
class ScreenGuide {
public:
    /// The kind of condition that a newly opened screen can meet.
    static constexpr int NEW_OPEN_UI = 7;

    virtual ~ScreenGuide() = default;
    /// A condition may have been met; `target` is a screen's type for `NEW_OPEN_UI`.
    virtual void checkGuideCondition(int kind, const std::string& target) = 0;
    /// A screen has entered the scene: a step waiting for it can be shown.
    virtual void checkIfOpenGuide(const std::string& screenType) = 0;
};

}  // namespace game

#pragma once

#include <string>

namespace game {

/// What the guide for new players wants to hear of the screens. While nobody provides it, there is
/// no guide and nobody is told.
class ScreenGuide {
public:
    // Kinds of conditions: a guide that was broken off, a new button, a quest handed in, a newly
    // opened screen.
    static constexpr int NEW_REGUIDE = 0;
    static constexpr int NEW_ICONOPEN = 3;
    static constexpr int NEW_FINISHTASK = 5;
    static constexpr int NEW_OPEN_UI = 7;

    virtual ~ScreenGuide() = default;
    /// A condition may have been met; `target` is its id, the menu key, the quest or the screen's
    /// type.
    virtual void checkGuideCondition(int kind, const std::string& target) = 0;
    /// Whether the guide that waits is the one of exactly this condition.
    virtual bool checkIfInCond(int kind, const std::string& target) const = 0;
    /// A screen has entered the scene: a step waiting for it can be shown.
    virtual void checkIfOpenGuide(const std::string& screenType) = 0;
    /// What the running guide leads to can't be done: it is broken off.
    virtual void breakGuideAndSend() = 0;
};

}  // namespace game

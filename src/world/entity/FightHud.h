#pragma once

#include <optional>
#include <string>

#include "engine/base/Geometry.h"
#include "src/base/Follower.h"

namespace game {

/// The heads-up display as the fight sees it. Asked with `follower<FightHud>()`; without it, and
/// while the part that an operation speaks for is not there, the stick is idle, nothing is pressed
/// and the combo is 0.
class FightHud {
public:
    virtual ~FightHud() = default;

    /// Where the stick points, one unit long; zero while it is idle.
    virtual engine::Point getFormatMoveOffset() const = 0;

    /// The fight button that was pressed last, no longer ago than so many seconds, and has not
    /// started a skill yet, see OPTIONTYPE.
    virtual std::optional<int> getOptions(double seconds) const = 0;
    virtual void removeOptions() = 0;
    virtual void showSkillButtonCD(const std::string& skillId, double left) = 0;

    /// Something keeps the hero from using any skill, or does so no more.
    virtual void showSkillsBarred(bool areBarred) = 0;

    virtual int hitCombo() const = 0;
    /// The hero or a clone of his has dealt damage.
    virtual void onPlayerHit() = 0;
    virtual void useComboCount(int count) = 0;

    /// All of it.
    virtual void setHudVisible(bool isVisible) = 0;
    /// Where the hero's portrait is on the screen.
    virtual std::optional<engine::Rect> getRoleIconBox() const = 0;
};

}  // namespace game

#pragma once

#include <functional>
#include <string>

#include "engine/scene/Node.h"

namespace game {

/// Above all else in a scene: what is celebrated for a moment.
constexpr int CelebrationZ = 1000;

/// An effect that plays once over a screen before a result is shown: the anvil's spark, the light
/// around a potion. The result never depends on the figure: one that is missing, loops or lacks its
/// event tells both moments all the same, so no screen waits for ever.
struct Flourish {
    /// A figure of res/ui/effect, such as "26000016".
    std::string figure;
    /// The figure's first one when empty.
    std::string movement{};
    engine::Point place{};
    int z = CelebrationZ;
    /// The frame event at which `atEvent` is called; at the end, if it has not come by then.
    std::string event{};
    std::function<void()> atEvent{};
    /// After `atEvent`; the figure has left.
    std::function<void()> atEnd{};

    /// Neither is called once `parent` has left. Both are called before this returns when there is
    /// nothing to play.
    void playOn(engine::Node& parent) const;
};

/// The sound of whatever is achieved: a quest, a copy, a better piece.
void ring();

}  // namespace game

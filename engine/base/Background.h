#pragma once

#include <memory>

namespace engine {

/// Knows whether other threads still work for the game: on a figure, a request, an update. The game
/// never waits for them, unless its steps are made faster than time passes: then what they find has
/// to come with the same step on any machine.
class Background {
public:
    /// The work counts as under way until the last copy of this has gone.
    using Ticket = std::shared_ptr<void>;

    Background();

    Ticket begin();
    /// Returns when no work is under way. What it has posted to the director runs in the next step.
    void finish();

    /// Whether each step waits for the work that was begun before it.
    bool holdsUpSteps = false;

private:
    struct Count;
    /// Shared with the tickets, which may outlive this.
    std::shared_ptr<Count> mCount;
};

}  // namespace engine

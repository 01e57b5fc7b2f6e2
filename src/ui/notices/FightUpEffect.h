#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Node.h"
#include "engine/scene/Scheduler.h"

namespace game {

/// Counts up, in the middle of the screen, by how much the fighting power has risen or fallen since
/// it was told last. What a fight has brought is told in the town after it. A newer change takes the
/// place of one that still shows. Who has just come or begun has no power to compare.
class FightUpEffect : public engine::Owner {
public:
    /// For as long as one is kept, a new number waits. One that shows by then leaves at its end.
    using Hold = std::shared_ptr<void>;

    /// Follows the role from now on.
    void init();
    void playFightUpEffect(std::int64_t before, std::int64_t now);
    /// For a screen that still plays what brings the change, such as the fall of a hammer.
    [[nodiscard]] Hold hold();
    /// Whether something is held, or a number shows or is about to.
    bool isBusy() const;
    /// Takes the number away, where it would be read with something else. One that waits still comes.
    void clear();

    /// A notice would lie on the words of a cut-scene, or on a blow that deserves slow motion.
    static bool isInTheWay();

private:
    void tellChange();

    engine::Timer mWatch;
    /// The power that he knows of; 0 before there is one.
    std::int64_t mTold = 0;
    engine::Weak<engine::Node> mLayer;
    std::weak_ptr<void> mHold;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Node.h"

namespace game {

struct NotifyEvent;

/// Counts up, in the middle of the screen, by how much the fighting power has risen or fallen. A
/// newer change takes the place of one that still shows. Who has just begun has no power to
/// compare.
class FightUpEffect : public engine::Owner {
public:
    /// For as long as one is kept, the number waits.
    using Hold = std::shared_ptr<void>;

    /// Follows the role from now on.
    void init();
    void playFightUpEffect(std::int64_t before, std::int64_t now);
    /// For a screen that still plays what brings the change, such as the fall of a hammer.
    [[nodiscard]] Hold hold();

    /// A notice would lie on the words of a cut-scene, or on a blow that deserves slow motion.
    static bool isInTheWay();

private:
    void onPowerChanged(const NotifyEvent& event);

    engine::Weak<engine::Node> mLayer;
    std::weak_ptr<void> mHold;
};

}  // namespace game

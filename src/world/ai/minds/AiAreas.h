#pragma once

#include <vector>

#include "src/tables/Tables.h"

namespace game {

/// The ground around a target as a mind divides it: a wide rectangle in which it roams, and within
/// that a small one from which it strikes, both with the target in their middle.
///
///     +-----------------------------+
///     |        |    up     |        |
///     |  left  |--+-----+--| right  |    ## is where it comes close to,
///     |        |##|  T  |##|        |       when it strikes from beside
///     |        |--+-----+--|        |
///     |        |   down    |        |
///     +-----------------------------+
struct AiAreas {
    engine::Size wanderArea;
    engine::Size attackArea;
    /// The band across the target that it keeps out of when it comes close.
    AttackDistance attackDistance;

    /// All of the wide rectangle but the small one.
    std::vector<engine::Rect> getstrollRects() const;
    std::vector<engine::Rect> getCloseForAttackRects() const;
    engine::Rect getLeftEscapeRect() const;
    engine::Rect getRightEscapeRect() const;
    /// These two are as wide as the wide rectangle.
    engine::Rect getUpEscapeRect() const;
    engine::Rect getDownEscapeRect() const;
    /// The small rectangle as a range around the role itself.
    engine::Rect getAttackRect() const { return {0, 0, attackArea.width, attackArea.height}; }
};

}  // namespace game

#pragma once

#include "engine/scene/Node.h"

namespace game {

/// The names that a layout gives to the parts of its `vipProgress` piece.
struct VipProgressParts {
    const char* level;
    const char* digits;
    const char* bar;
    const char* counter;
};

/// The role's VIP level and how far it is to the next. Any progress at all fills at least
/// `leastPercent` of the bar.
void showVipProgress(const engine::Node* root, const VipProgressParts& parts,
                     float leastPercent = 0);

}  // namespace game

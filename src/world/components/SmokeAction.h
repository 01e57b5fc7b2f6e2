#pragma once

#include "engine/scene/Node.h"

namespace game {

/// A few puffs of red and black smoke, each tilted, stretched and flipped by chance. It leaves by
/// itself as soon as one of them has played.
class SmokeAction : public engine::Node {
public:
    enum Style { BlackPuff = 1, FewRed = 2, Mixed = 3, ManyRed = 4, BigBlackPuff = 5 };

    /// Its figure has the movements "action1" to "action8": first the red puffs, then the black.
    static constexpr int REDSMOKE_NUM = 3;
    static constexpr int BLACKSMOKE_NUM = 5;

    explicit SmokeAction(Style style);
};

}  // namespace game

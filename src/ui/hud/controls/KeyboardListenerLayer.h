#pragma once

#include "engine/scene/Node.h"

namespace game {

/// Lets a keyboard do what the thumbs do: w a s d lean on the stick, j k l press the fight buttons
/// A, B and C. Every scene has one; without a HUD it does nothing.
class KeyboardListenerLayer : public engine::Node {
public:
    KeyboardListenerLayer();
};

}  // namespace game

#pragma once

#include "engine/data/Value.h"

namespace game {

/// The forge and the hero book tell the result of an answer in white, good or bad, where its code
/// has a text.
void tellResult(const engine::Value& message);

}  // namespace game

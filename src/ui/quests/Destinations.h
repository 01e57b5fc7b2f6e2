#pragma once

#include <string>

#include "engine/data/Value.h"

namespace game {

/// Opens a screen that a quest or somebody in town sends the player to. They name it without
/// knowing what it needs, so that is seen to here: the arena is asked for first, the copies are
/// those of the town unless `arguments` names chapters, a team begins in the hall, and what the
/// game does not have is a notice.
void openDestination(const std::string& type, const engine::Value& arguments = {});

}  // namespace game

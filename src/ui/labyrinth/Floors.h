#pragma once

#include <optional>
#include <string>

#include "engine/scene/Node.h"

namespace game {

// What the labyrinth's screens have in common.

/// "第5层"
std::string floorName(int floor);

/// Lights the marks of a floor's two feats that `holder` has, or leaves them dim.
void showFeats(const engine::Node& holder, bool wasQuick, bool wasUnhurt);

/// The first three places of a ranking have colours of their own; all others none.
std::optional<engine::Color> colourOfPlace(int place);

/// Asks for the fight on that floor, if there is such a floor. The server answers with the scene.
void sendMazeLoginInLev(int floor);

/// Its refusals are told in white.
void tellInLabyrinth(const std::string& text);

}  // namespace game

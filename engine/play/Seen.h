#pragma once

#include <string>
#include <vector>

#include "engine/scene/Node.h"

namespace engine {

/// What somebody in front of the screen knows of the game: for those who play in a player's place.

/// Everything a player can see, from the bottom to the top.
std::vector<const Node*> allShown();
/// The same of one node and what it holds.
std::vector<const Node*> allShown(const Node& within);
Point middleOf(const Node& node);
/// Whether a finger can reach the middle: on the screen and not scrolled out of a list.
bool isWithinReach(const Node& node);
/// The words on it; empty for what has none.
std::string textOf(const Node& node);
/// Open screens, what can be tapped and which texts stand there, for a person to read.
std::string whatIsShown();

}  // namespace engine

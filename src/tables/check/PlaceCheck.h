#pragma once

#include <string>
#include <vector>

namespace engine {
class Files;
}

namespace game {

class Tables;

/// Whether every scene fits its ground and its map, a line for each mistake: maps that show missing
/// pictures or end before the ground does; doors, monsters and barriers where nobody can walk; more
/// monsters to beat than will ever come; people outside their town.
std::vector<std::string> placeMistakes(const Tables& tables, const engine::Files& files);

}  // namespace game

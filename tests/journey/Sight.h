#pragma once

#include <string>
#include <vector>

#include "src/state/role/DTRole.h"
#include "src/world/role/Player.h"

namespace game {
class UINewGuide;
}

/// What the player knows. Most of it he sees; of his role, his quests and his bag he asks the
/// client's caches rather than reading the letters. He changes nothing this way.
namespace journey {

using namespace game;
using engine::the;

/// The widgets of that name that a finger can reach: of the screen on top, or else of the HUD.
std::vector<const engine::Node*> allInFront(const std::string& name);
/// The first of them, or none.
const engine::Node* inFront(const std::string& name);
/// Whether something of that name or class is shown anywhere.
bool sees(const std::string& name);
/// Whether no line of this price is red.
bool canAfford(const std::string& price);

/// The type of the screen on top; empty when none is open.
std::string topScreen();
/// The guide's overlay, while it can be seen.
const UINewGuide* guideInSight();

const DTRole& role();
/// None between two maps.
const Player* hero();
bool isInTown();
/// The hero and the monsters, for a person to read.
std::string whoStandsWhere();

}  // namespace journey

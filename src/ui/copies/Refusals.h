#pragma once

namespace game {

// What the client itself holds against a challenge. Each tells the player when it says no; all else
// is the server's to refuse.

bool hasLevelFor(int needed);
bool hasEnergyFor(int needed);
bool hasTriesLeft(int left);

}  // namespace game

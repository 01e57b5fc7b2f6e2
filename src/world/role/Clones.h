#pragma once

#include <optional>
#include <string>
#include <vector>

namespace game {

class Entity;
class Player;

struct CloneOrder {
    /// Seconds until it dies.
    double lifetime = 0;
    double hurtRatio = 1;
    /// Left out, the active skills of its maker.
    std::optional<std::vector<std::string>> skillIds{};
    int difficulty = 2;
};

/// Puts a dark copy of a player where he stands. It has his attributes, fights on his side by
/// itself, and dies when its time is up or he leaves. None for anybody but a player, without a
/// lifetime, in the preview, and where too many are already.
Player* createClonedPlayer(Entity& source, const CloneOrder& order);

}  // namespace game

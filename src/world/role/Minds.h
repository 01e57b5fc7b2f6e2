#pragma once

#include <memory>
#include <string>
#include <vector>

#include "src/base/Follower.h"

namespace game {

class Entity;
class Monster;
class Player;

/// Those who think for the roles that nobody steers. Asked with `follower<Minds>()`: where nobody
/// provides it, monsters and clones stand still.
class Minds {
public:
    /// Nobody thinks while any hold lives, so whoever lets go of his ends no other's pause.
    using Hold = std::shared_ptr<void>;

    virtual ~Minds() = default;
    /// Gives it the mind that its row names.
    virtual void bindMonster(Monster& monster) = 0;
    /// Lets a copy of a hero fight by itself with these skills.
    virtual void bindClone(Player& clone, std::vector<std::string> skillIds, int difficulty) = 0;
    /// Whether somebody's own mind has him fight.
    virtual bool isFighting(const Entity& role) const = 0;
    [[nodiscard]] virtual Hold hold() = 0;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <string>

#include "engine/data/Value.h"

namespace game {
class Tables;
}

namespace practice {

class Server;

// How roles come into the world: as newcomers, or ready-made, for whoever wants to see a later part
// of the game without playing up to it.

constexpr int Professions = 2;

/// Who a new role is.
struct Hero {
    std::string account;
    std::string name;
    int profession = 1;
    int level = 1;
};

/// The record of a role of that level that has nothing else yet. It is not added to the world.
engine::Value plainRole(const game::Tables& tables, std::int64_t id, const Hero& hero);

/// Adds a role to the world that has done nothing yet, whatever `level` says. Gives its id.
std::int64_t addNewcomer(Server& server, const Hero& hero);

/// Adds a role that looks as if it had been played up to its level: every feature fits it out, see
/// `Features::atOutfit`. Gives its id.
std::int64_t addReadyMade(Server& server, const Hero& hero);

/// An account called "hero" and a level, such as "hero20", is given a ready-made role of every
/// profession the first time it is used. Other accounts stay as they are.
void provideReadyMade(Server& server, const std::string& account);

}  // namespace practice

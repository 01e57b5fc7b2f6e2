#pragma once

#include <string>

namespace practice {

class Role;
class Server;

/// A line of the system for everybody who plays; it passes through their marquees.
void announce(Server& server, const std::string& words);
/// The same for one player alone.
void tellAsSystem(Role& role, const std::string& words);
/// The same a little later and in a town, since nobody reads a marquee under a fight's result.
void tellInTown(Role& role, const std::string& words);
/// Tells a role its new level, and everybody when it has passed a round one.
void announceRise(Role& role, int levelBefore);

}  // namespace practice

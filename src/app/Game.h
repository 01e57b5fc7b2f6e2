#pragma once

#include <filesystem>
#include <string>

namespace game {

// The two steps of starting, which the entry point takes in this order.

/// How the program was told to start.
struct StartSettings {
    /// The resources that came with the program.
    std::filesystem::path package;
    /// Where it may keep what it downloads and stores.
    std::filesystem::path writable;
    /// Scheme, host and port of a back office to try the game with; empty for the real one.
    std::string testBackOffice{};
    bool skipUpdate = false;
    bool debug = false;
    /// No sound, whatever the player has set.
    bool silent = false;
    /// Whoever makes the steps has provided a clock that they move.
    bool hasOwnClock = false;
};

/// Provides everything that has no default: files, storage, clock, sound, HTTP and who implements
/// what the lower floors ask for.
void prepareGame(const StartSettings& settings);

/// The start of it all: the first report, then the logo.
void enterGame();

/// Ends the game where it stands, and all process-wide objects.
void leaveGame();

}  // namespace game

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "practice/server/Server.h"
#include "tests/play/GameWords.h"
#include "tests/support/TempFolder.h"

/// The whole game and a practice server of its own in one process, both moved by the same steps.
/// The game keeps its files in a folder that ends with this object, so that it can be closed and
/// opened again in between as players do.
class PracticeGame {
public:
    /// With a queue before the login and two updates to fetch.
    PracticeGame();
    explicit PracticeGame(const practice::Settings& settings);
    ~PracticeGame();

    practice::Server& server() { return *mServer; }
    /// Ends the game where it stands and starts it anew.
    void restart();
    /// One step of both. It waits for what works in the background.
    void step();
    /// The server's and the clock's part of a step that somebody else makes.
    void stepServer();
    /// Sets both clocks.
    void setTime(game::Time time);

    /// What a player script may ask of the server, by the first word of a line; see
    /// docs/player-scripts.md.
    GameWords::Commands commands();

    /// Programming errors that were trapped so far, each with its call path.
    const std::vector<std::string>& errors() const { return mErrors; }

private:
    void start();

    const TempFolder mFolder;
    std::unique_ptr<practice::Server> mServer;
    engine::ManualClock mClock;
    GameWords mWords;
    std::vector<std::string> mErrors;
};

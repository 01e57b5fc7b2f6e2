#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Clock.h"
#include "practice/role/Role.h"

/// The words of player scripts that reach behind the glass: orders to the practice server, screens
/// opened by their type, and questions about what was sent. docs/player-scripts.md lists them.
class GameWords {
public:
    /// Each gives what went wrong, or an empty text.
    using Commands = std::map<std::string, std::function<std::string(const std::string& rest)>>;

    /// Listens to all that `server` is sent from now on. `clock` is the game's.
    GameWords(practice::Server& server, engine::ManualClock& clock);
    ~GameWords();

    Commands commands();
    /// Tests meet cut-scenes and the guide only when they ask for them.
    static void leaveOutStory();
    /// Those that need no server.
    static Commands screenCommands();
    /// The script with what a row says in place of `{TB_npc 11000001 npcname}`, so that designers
    /// may change it. A field of several parts is told by a number behind it, else by its first.
    static std::string readOut(const std::string& script, const game::Tables& tables);

private:
    std::string order(const std::string& rest);
    std::string answer(const std::string& rest);
    std::string hold(const std::string& rest);
    std::string setTime(const std::string& rest);
    std::string push(const std::string& rest);
    std::string give(const std::string& rest);
    std::string set(const std::string& rest);
    std::string expectSent(const std::string& rest, bool isWanted);
    /// Does that to every role in play.
    std::string toPlayers(const std::function<void(practice::Role&)>& deed);

    practice::Server& mServer;
    engine::ManualClock& mClock;
    struct Sent {
        int message;
        engine::Value payload;
    };
    /// What no script has counted yet.
    std::vector<Sent> mSent;
    /// Messages that leave so many seconds late.
    std::map<int, double> mHeld;
};

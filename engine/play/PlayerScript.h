#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/base/Geometry.h"

namespace engine {

class Node;

/// Follows a text of what a player does, one command a line, such as
///
///     wait for UILogin
///     tap btnStart
///     expect text 公告
///
/// docs/player-scripts.md describes them all. The script acts through touches and keys alone and
/// sees only what is shown, as a player would; so it tests the game from outside and survives
/// changes inside it. It makes the game's steps itself.
class PlayerScript {
public:
    /// What the program around the script does for it. Both may be missing.
    struct Helpers {
        /// Called after every step: to draw it, or to give a server time for its answer.
        std::function<void()> afterStep{};
        /// Takes a picture under this name; false when that fails.
        std::function<bool(const std::string& name)> takePicture{};
        /// Further commands by their first word or their first two. Each hears the rest of its line
        /// and gives what went wrong, or an empty text.
        std::map<std::string, std::function<std::string(const std::string& rest)>> commands{};
        /// For how many seconds of the game a wait goes on unless the script says otherwise.
        double patience = 10;
    };

    PlayerScript() = default;
    explicit PlayerScript(Helpers helpers)
        : mHelpers(std::move(helpers)), mPatience(mHelpers.patience) {}

    /// Empty when the script was followed to its end; otherwise what went wrong, in which line, and
    /// what was shown at that moment.
    std::string follow(const std::string& script);

private:
    /// Gives what went wrong, or an empty text.
    using Command = std::function<std::string(const std::string& rest)>;
    /// The command of a line, and the rest of the line.
    std::pair<Command, std::string> commandFor(const std::string& line);

    std::string tap(const std::string& rest);
    std::string drag(const std::string& rest);
    std::string finger(const std::string& rest);
    std::string wheel(const std::string& rest);
    std::string type(const std::string& rest);
    std::string press(const std::string& rest);
    std::string hold(const std::string& rest);
    std::string mash(const std::string& rest);
    std::string wait(const std::string& rest);
    std::string expect(const std::string& rest);
    std::string patience(const std::string& rest);
    std::string picture(const std::string& rest);

    void step();
    void steps(double seconds);
    bool waitUntil(const std::function<bool()>& holds);
    /// Two numbers, or the middle of a widget, once it is there.
    std::optional<Point> placeOf(const std::string& description);

    Helpers mHelpers;
    double mPatience = 10;
    /// Where the fingers are that are down.
    std::map<int, Point> mFingers;
};

}  // namespace engine

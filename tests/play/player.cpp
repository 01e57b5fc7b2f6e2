// Plays the game as a script says, against a practice server of its own.

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <string>

#include "engine/base/Random.h"
#include "engine/file/Files.h"
#include "engine/platform/Window.h"
#include "engine/play/PlayerScript.h"
#include "engine/scene/Director.h"
#include "tests/play/GameWords.h"
#include "tests/play/PracticeGame.h"
#include "tests/support/Packaged.h"

namespace {

constexpr const char* Usage = R"(player [options] SCRIPT     does what the script says a player does
  --seed N                  other luck; 1 unless told
  --pictures FOLDER         takes the script's pictures
  --size WxH                of the pictures
)";

// An empty `script` means that none was named, and an empty `pictures` that none are wanted.
struct Options {
    std::string script;
    std::string pictures;
    engine::Window::Settings look{.title = "", .offscreen = true};
    std::uint64_t seed = 1;
};

// An option takes the word behind it, which the `++i` at the end skips; any other word is the
// script, and the last such word counts. In "--seed 7 walk.txt" the 7 is thus never taken for a
// script.
Options read(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        // An option at the very end gets an empty text, so a bare "--seed" gives the seed 0.
        const char* const value = i + 1 < count ? words[i + 1] : "";
        if (word == "--seed") {
            options.seed = std::strtoull(value, nullptr, 10);
        } else if (word == "--pictures") {
            options.pictures = value;
        } else if (word == "--size") {
            // "800x600" sets both; a text that doesn't begin with a number leaves the size as it
            // was.
            std::sscanf(value, "%dx%d", &options.look.width, &options.look.height);
        } else {
            options.script = word;
            continue;
        }
        ++i;
    }
    return options;
}

/// What went wrong, or an empty text.
std::string follow(PracticeGame& game, const std::string& script, engine::Window* window = nullptr,
                   const std::filesystem::path& pictures = {}) {
    // The script's player makes the game's part of each step itself, so only the server and the
    // clock are moved here. Calling `step` instead would move the game twice.
    engine::PlayerScript::Helpers helpers{.afterStep = [&game] { game.stepServer(); },
                                          .takePicture = {},
                                          .commands = game.commands(),
                                          .patience = 100};
    if (window != nullptr) {
        helpers.takePicture = [window, pictures](const std::string& name) {
            std::filesystem::create_directories(pictures);
            window->draw(*engine::the<engine::Director>().scene());
            return window->capture(pictures / name);
        };
    }
    return engine::PlayerScript(helpers).follow(GameWords::readOut(script, *packagedTables()));
}

std::string followFile(PracticeGame& game, const Options& options) {
    const std::string script = engine::readWhole(options.script);
    // An empty file is treated like one that can't be read.
    if (script.empty()) return "can't read " + options.script;
    if (options.pictures.empty()) return follow(game, script);
    // Opened only when pictures are asked for, so other scripts also run where nothing can be
    // drawn.
    const auto window = engine::Window::open(options.look);
    return window ? follow(game, script, window.get(), options.pictures)
                  : "there is nothing to draw with";
}

}  // namespace

int main(int count, char** words) {
    const Options options = read(count, words);
    if (options.script.empty()) {
        std::cerr << Usage;
        return 2;
    }
    PracticeGame game;
    // The game and the server draw their luck separately, so both need the seed for a run to be
    // repeatable. This comes after the game has started, and what was drawn during the start is
    // not covered.
    engine::the<engine::Random>().seed(options.seed);
    game.server().chance().seed(options.seed);
    std::string fault = followFile(game, options);
    // A trapped error fails the run even if the script got to its end.
    for (const std::string& error : game.errors()) fault += "\nan error was trapped: " + error;
    if (!fault.empty()) std::cerr << fault << '\n';
    return fault.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

// Plays the game as a script says or without any sense, against a practice server of its own.

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <set>
#include <string>

#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "engine/file/Files.h"
#include "engine/platform/Window.h"
#include "engine/play/PlayerScript.h"
#include "engine/play/RestlessPlayer.h"
#include "engine/play/Seen.h"
#include "engine/scene/Director.h"
#include "tests/play/PracticeGame.h"

namespace {

constexpr const char* Usage = R"(player [options] SCRIPT     does what the script says a player does
player --restless SECONDS   plays without sense, while the line breaks at any moment
  --seed N                  other luck and other nonsense; 1 unless told
  --pictures FOLDER         takes the script's pictures
  --size WxH                of the pictures
)";

struct Options {
    std::string script;
    std::string pictures;
    engine::Window::Settings look{.title = "", .offscreen = true};
    double restlessSeconds = 0;
    std::uint64_t seed = 1;
};

Options read(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        const char* const value = i + 1 < count ? words[i + 1] : "";
        if (word == "--restless") {
            options.restlessSeconds = std::atof(value);
        } else if (word == "--seed") {
            options.seed = std::strtoull(value, nullptr, 10);
        } else if (word == "--pictures") {
            options.pictures = value;
        } else if (word == "--size") {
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
    return engine::PlayerScript(helpers).follow(script);
}

std::string followFile(PracticeGame& game, const Options& options) {
    const std::string script = engine::readWhole(options.script);
    if (script.empty()) return "can't read " + options.script;
    if (options.pictures.empty()) return follow(game, script);
    const auto window = engine::Window::open(options.look);
    return window ? follow(game, script, window.get(), options.pictures)
                  : "there is nothing to draw with";
}

bool isOpen(const std::string& screen) {
    for (const engine::Node* node : engine::allShown()) {
        if (node->className() == screen) return true;
    }
    return false;
}

/// After all the nonsense, whoever looks for it must find the way into the game again.
std::string findTheWay(PracticeGame& game) {
    const auto pass = [&game](double seconds) {
        for (double passed = 0; passed < seconds; passed += engine::Director::StepSeconds)
            game.step();
    };
    const auto obey = [&game](const char* line) { return follow(game, line); };
    // What hung on the old line has to notice by itself that it is dead.
    obey("server good");
    obey("server cuts");
    pass(45);
    for (int tries = 0; tries < 10; ++tries) {
        std::string fault;
        if (isOpen("UIConfirm")) {
            fault = obey("tap BtnConfirm");
        } else if (isOpen("UIUpdateNotice")) {
            fault = obey("tap Button1");
        } else if (isOpen("UIServerList") || isOpen("UILoginListSeat")) {
            fault = obey("tap BtnCancel");
        } else if (isOpen("UIAccountRolesSelect") || isOpen("UICreateRole")) {
            fault = obey("tap returnBtn");
        } else if (isOpen("UILoginEnter")) {
            return follow(game, R"(
                wait for TextServer
                tap TextServer
                wait for UIServerList
                tap btn 1
                tap BtnStart
                wait until gone UIServerList
                tap EditAccount
                type 归来
                press enter
                tap BtnStart
                wait until gone UILoginListSeat
                wait for returnBtn)");
        }
        if (!fault.empty()) return fault;
        pass(2);
    }
    return "there is no way back to the login" + engine::whatIsShown();
}

std::string playRestlessly(PracticeGame& game, const Options& options) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(options.restlessSeconds);
    std::cout << "seed " << options.seed << std::endl;
    engine::RestlessPlayer player(options.seed);
    engine::Random chance;
    chance.seed(options.seed + 1);
    const auto order = [&game](const char* words) { return game.commands().at("server")(words); };
    std::set<std::string> seen;
    while (Clock::now() < end) {
        engine::the<engine::ErrorTrap>().run("touch", [&player] { player.act(); });
        for (auto steps = chance.whole(1, 12); steps > 0; --steps) game.step();
        for (const engine::Node* node : engine::allShown()) {
            if (node->className().starts_with("UI")) seen.insert(node->className());
        }
        const auto luck = chance.whole(1, 1000);
        if (luck <= 4) order("cuts");
        if (luck == 5) order("gone");
        if (luck == 6) order("silent");
        if (luck == 7) order("wrong");
        if (luck == 8) order("slow");
        if (luck > 980) order("good");
        if (luck == 9) game.restart();
    }
    std::cout << "came across";
    for (const std::string& screen : seen) std::cout << ' ' << screen;
    std::cout << std::endl;
    // A widget hears one finger at a time: one that was left there would keep all others away.
    engine::the<engine::ErrorTrap>().run("touch", [&player] { player.letGo(); });
    // A start that is still under way would only test patience.
    if (!isOpen("GameScene") && !isOpen("MapScene")) {
        order("good");
        game.restart();
    }
    return findTheWay(game);
}

}  // namespace

int main(int count, char** words) {
    const Options options = read(count, words);
    if (options.script.empty() == (options.restlessSeconds == 0)) {
        std::cerr << Usage;
        return 2;
    }
    PracticeGame game;
    engine::the<engine::Random>().seed(options.seed);
    game.server().chance().seed(options.seed);
    std::string fault =
        options.script.empty() ? playRestlessly(game, options) : followFile(game, options);
    for (const std::string& error : game.errors()) fault += "\nan error was trapped: " + error;
    if (!fault.empty()) std::cerr << fault << '\n';
    return fault.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

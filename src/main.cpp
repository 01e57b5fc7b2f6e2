/*
 * Turns the command line into start settings, opens the window and runs the game, either by hand
 * or by a script, until it ends. The options are read first, because the window's look and icon
 * depend on them. The clock, the random seed and on phones the native bridge are put in place
 * before the game is prepared, so that its start already finds them. The window and the script's
 * clock belong to `main` and are still there when the game is left. The exit code tells whether
 * the start or the script failed.
 */
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <random>
#include <string>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "engine/file/Files.h"
#include "engine/platform/Window.h"
#include "engine/play/PlayerScript.h"
#include "engine/scene/Director.h"
#include "src/app/Game.h"
#include "src/base/config.h"

#ifdef __ANDROID__
// Gives `main` the name by which the phone's Java side calls it.
#include <SDL2/SDL_main.h>
#include <SDL2/SDL_system.h>

#include "engine/platform/JavaBridge.h"
#endif

namespace {

constexpr const char* Usage = R"(moya [options]
  --back-office URL   play against a test back office, such as http://127.0.0.1:8080
  --package FOLDER    the resources; the ones that were built unless told otherwise
  --keep FOLDER       where settings and downloads are kept
  --skip-update       do not look for newer resources
  --size WxH          how large the window is, such as 2400x1080
  --follow SCRIPT     without a window: do what the text says a player does, see docs/player-scripts.md
  --pictures FOLDER   where pictures taken by a script go; the folder "pictures" unless told otherwise
  --silent            no sound
  --boxes             show the attack and body boxes in fights
  --debug             say more on the console
)";

// An empty XDG_DATA_HOME counts as unset. With /data in it the folder is /data/moya; without it
// the usual place below HOME is taken, and without HOME a folder in the working directory.
std::filesystem::path homeFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data != nullptr && *data != '\0') return std::filesystem::path(data) / "moya";
    if (const char* home = std::getenv("HOME"))
        return std::filesystem::path(home) / ".local/share/moya";
    return "moya-data";
}

/// Whether `text` says a size like 1920x1080.
bool readSize(const std::string& text, engine::Window::Settings& window) {
    // "2400x1080" fills both numbers; "2400" fills only the width and is refused, as is "2400x0".
    // A refused text may thus have changed `window` already, which does no harm as `main` then
    // stops.
    return std::sscanf(text.c_str(), "%dx%d", &window.width, &window.height) == 2 &&
           window.width > 0 && window.height > 0;
}

/// Plays the game by a script; what went wrong is said on the console.
int follow(engine::Window& window, engine::ManualClock& clock, const std::filesystem::path& script,
           const std::filesystem::path& pictures) {
    const std::string text = engine::readWhole(script);
    // An empty script can't be told from an unreadable one here, so both end as a failure.
    if (text.empty()) {
        std::cerr << "can't read " << script << '\n';
        return EXIT_FAILURE;
    }
    engine::PlayerScript player({
        // Servers answer in real time, and the script's clock must not run away from them.
        .afterStep =
            [&clock] {
                // Game time moves by one fixed step however long the step really took; the pause
                // gives servers at least 5 ms of real time for each.
                clock.advance(engine::Director::StepSeconds);
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            },
        .takePicture =
            [&](const std::string& name) {
                // A folder that can't be made is not reported here: whether the picture counts as
                // taken hangs on `capture` alone.
                std::error_code ignored;
                std::filesystem::create_directories(pictures, ignored);
                window.draw(*engine::the<engine::Director>().scene());
                const std::filesystem::path file = pictures / name;
                if (!window.capture(file)) return false;
                std::cout << file.string() << std::endl;
                return true;
            },
    });
    const std::string fault = player.follow(text);
    if (fault.empty()) return EXIT_SUCCESS;
    std::cerr << fault << '\n';
    return EXIT_FAILURE;
}

}  // namespace

int main(int count, char** arguments) {
    engine::tellOfCrashes();
    engine::the<game::Config>().packageKey = UPDATE_KEY;
    game::StartSettings settings{PACKAGE_FOLDER, homeFolder()};
    engine::Window::Settings look{.title = "墨崖"};
    std::filesystem::path script;
    std::filesystem::path pictures = "pictures";
    for (int i = 1; i < count; ++i) {
        const std::string option = arguments[i];
        // An option that lacks its value matches no branch and ends in the error at the bottom.
        // The next argument is taken as it stands: "--keep --silent" names a folder "--silent".
        const bool hasValue = i + 1 < count;
        if (option == "--back-office" && hasValue) {
            std::string& address = settings.testBackOffice = arguments[++i];
            // Browsers put a slash at its end, and paths begin with one.
            while (address.ends_with('/')) address.pop_back();
        } else if (option == "--package" && hasValue) {
            settings.package = arguments[++i];
        } else if (option == "--keep" && hasValue) {
            settings.writable = arguments[++i];
        } else if (option == "--size" && hasValue && readSize(arguments[i + 1], look)) {
            // `readSize` only looked ahead. The index moves once the size is accepted, so a bad
            // one falls through to the error.
            ++i;
        } else if (option == "--follow" && hasValue) {
            script = arguments[++i];
            // A script brings its own silence and clock, whether or not --silent is given.
            settings.silent = true;
            settings.hasOwnClock = true;
        } else if (option == "--pictures" && hasValue) {
            pictures = arguments[++i];
        } else if (option == "--skip-update") {
            settings.skipUpdate = true;
        } else if (option == "--silent") {
            settings.silent = true;
        } else if (option == "--boxes") {
            engine::the<game::Config>().IS_BOXSHOW = true;
        } else if (option == "--debug") {
            settings.debug = true;
        } else if (option == "--help") {
            std::cout << Usage;
            return EXIT_SUCCESS;
        } else {
            std::cerr << option << " is no option, or lacks its value; --help names them all\n";
            return EXIT_FAILURE;
        }
    }

    look.offscreen = !script.empty();
    look.icon = settings.package / "res/icon/window.png";
    const auto window = engine::Window::open(look);
    // Nothing has been prepared yet, so there is nothing for `leaveGame` to undo.
    if (!window) return EXIT_FAILURE;
    window->showStatistics(settings.debug);
    // Starts at the real time of day, so that dates in a scripted run are today's; from there only
    // the script's steps move it.
    engine::ManualClock scriptClock(engine::SystemClock().wallClock());
    if (settings.hasOwnClock) engine::Services::lend<engine::Clock>(scriptClock);
    engine::the<engine::Random>().seed(std::random_device()());
#ifdef __ANDROID__
    JavaVM* machine = nullptr;
    // A JNIEnv holds for its own thread only, whereas the JavaVM holds for the whole process, so
    // the bridge is given the latter.
    static_cast<JNIEnv*>(SDL_AndroidGetJNIEnv())->GetJavaVM(&machine);
    engine::Services::provide<engine::NativeBridge>(std::make_unique<engine::JavaBridge>(*machine));
#endif
    game::prepareGame(settings);
    engine::the<engine::ErrorTrap>().run("start", [] { game::enterGame(); });
    // A run by hand counts as a success once the window's loop returns; a scripted one returns
    // what `follow` found. Either way `leaveGame` still follows.
    const int result = script.empty() ? (window->run(), EXIT_SUCCESS)
                                      : follow(*window, scriptClock, script, pictures);
    game::leaveGame();
    return result;
}

/*
 * Moves the game, the test's clock and the practice server in equal steps: `passSeconds` and
 * played scripts both end each step in `afterStep`. The constructor provides the services before
 * it initialises the managers. A server exists only from the first `connect` on, and with it the
 * script words that need one. `TearDown` first looks for errors, late timers and unflushed
 * storage, and then takes the server, the window and the base down.
 */
#include "tests/play/ScreenTest.h"

#include <cstdlib>
#include <filesystem>
#include <optional>

#include "engine/armature/ArmatureCache.h"
#include "engine/platform/Window.h"
#include "engine/play/PlayerScript.h"
#include "engine/play/Seen.h"
#include "engine/sound/AudioPlayer.h"
#include "src/app/GameMain.h"
#include "src/base/config.h"
#include "src/ui/stack/LoginFlags.h"
#include "tests/play/GameWords.h"
#include "tests/support/HeldHttp.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TempFolder.h"

namespace game {

using engine::Director;
using engine::Services;

constexpr const char* SettingsFile = "settings.json";

struct ScreenTest::Means {
    TempFolder folder;
    std::optional<GameWords> words;
    std::unique_ptr<engine::Window> window;
    /// Kept, so that a finger stays down from one script to the next.
    std::optional<engine::PlayerScript> player;
};

ScreenTest::ScreenTest() : mMeans(std::make_unique<Means>()) {
    Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER, mMeans->folder));
    providePackaged();
    // The file lies in this test's own folder, so no test finds what another has stored.
    Services::provide(std::make_unique<engine::Storage>(mMeans->folder / SettingsFile));
    Services::provide<engine::AudioPlayer>(std::make_unique<engine::SilentPlayer>());
    http = &HeldHttp::provide();
    // A release may bring one; a test that wants one names it.
    the<Config>().backOfficeRoot.clear();
    the<GameMain>().initMgrOnce();
    GameWords::leaveOutStory();
    passSeconds(Director::StepSeconds);
}

ScreenTest::~ScreenTest() = default;

void ScreenTest::TearDown() {
    showEmptyScene();
    EXPECT_EQ(errors, std::vector<std::string>());
    // Cleared so that the second check below speaks only of what the timers did.
    errors.clear();
    constexpr double LongestWait = 3600;
    // With all screens gone, one step of an hour sets off the timers still waiting within it, and
    // those that miss their screen show up as errors.
    the<engine::Scheduler>().step(LongestWait);
    EXPECT_EQ(errors, std::vector<std::string>())
        << "a timer has outlived its screen; it needs whileAlive(this, ...) or a Timer as a member";
    // Read before the flush and compared after it: a difference means that the flush had something
    // left to write.
    const std::string stored = engine::readWhole(mMeans->folder / SettingsFile);
    the<engine::Storage>().flush();
    EXPECT_EQ(stored, engine::readWhole(mMeans->folder / SettingsFile))
        << "something was stored without a flush, and a killed game would have lost it";
    endServer();
    mMeans->window.reset();
    Game::TearDown();
}

void ScreenTest::endServer() {
    // The words go first, because their destructor still calls the server.
    mMeans->words.reset();
    server.reset();
}

void ScreenTest::showEmptyScene() {
    the<UIMgr>().removeAll();
    the<SceneMgr>().runEmptyScene();
    // `scene` is renewed in `afterStep`, so without this step it would still point to the former
    // scene.
    passSeconds(Director::StepSeconds);
}

void ScreenTest::addRows(AnyTable& table, const std::string& rows) {
    EXPECT_EQ(table.read(the<engine::Files>().read(table.path()) + "\n" + rows),
              std::vector<std::string>());
    // The copy is made after the rows were read, so it holds them too.
    mServerTables = std::make_shared<const Tables>(the<Tables>());
}

void ScreenTest::connect() {
    // A further login keeps the server, the words and the script player, and renews only what
    // belongs to a single login.
    if (server) {
        the<GameMain>().deallocMgrWithLogin();
        showEmptyScene();
        the<GameMain>().initMgrWithLoginEveryTime();
        the<GnetMgr>().init();
        return;
    }
    startServer(clock->wallClock());
    // A player made earlier has the commands of that time, perhaps those without a server.
    // Dropping it lets `attempt` make one with the new words.
    mMeans->player.reset();
    mMeans->words.emplace(*server, *clock);
    the<GnetMgr>().setIPAndPort("127.0.0.1", server->gamePort());
    the<GameMain>().initMgrWithLoginOnce();
    the<GameMain>().initMgrWithLoginEveryTime();
    the<LoginFlags>().loginFrist = false;
}

void ScreenTest::enterAs(std::int64_t id) {
    PlayedRole::enterAs(id);
    // With late news the role needs half a second more on both sides of the loading: 0.5 before
    // and 0.75 after, against 0 and 0.25 otherwise.
    const bool isLate = server->settings().manner.news == practice::Manner::News::Late;
    const double newsSeconds = isLate ? 0.5 : 0;
    passSeconds(newsSeconds);
    // Figures load on other threads, and no game time passes for the server while they do.
    stepUntil([this] {
        server->step(0);
        // An error ends the wait as well, since the role might then never be shown.
        return role().where.isShown || !errors.empty();
    });
    passSeconds(newsSeconds + 0.25);
}

void ScreenTest::play(const std::string& script) {
    const std::string fault = attempt(script);
    // Marks the test as failed but lets it run on, so later lines must bear that the script
    // stopped early.
    if (!fault.empty()) ADD_FAILURE() << fault;
}

ScreenTest::Texts ScreenTest::textsNamed(const std::string& name) {
    Texts texts;
    for (const engine::Node* node : engine::allShown()) {
        if (node->name() == name) texts.push_back(engine::textOf(*node));
    }
    return texts;
}

int ScreenTest::countOf(const std::string& name) {
    return static_cast<int>(textsNamed(name).size());
}

std::string ScreenTest::attempt(const std::string& script) {
    // Made once and kept, so its commands are chosen at the first script after a `connect`. Table
    // places are read out anew for each script.
    if (!mMeans->player) {
        mMeans->player.emplace(engine::PlayerScript::Helpers{
            .afterStep = [this] { afterStep(); },
            .takePicture = [this](const std::string& name) { return takePicture(name); },
            .commands = mMeans->words ? mMeans->words->commands() : GameWords::screenCommands()});
    }
    return mMeans->player->follow(GameWords::readOut(script, the<Tables>()));
}

void ScreenTest::download(const std::string& path, const std::string& content) {
    mMeans->folder.write("download/" + path, content);
}

void ScreenTest::passSeconds(double seconds) {
    // Rounds to whole steps: a span of 2.4 steps makes 2, and less than half a step makes none.
    for (auto left = std::lround(seconds / Director::StepSeconds); left > 0; --left) {
        the<Director>().step();
        afterStep();
    }
}

void ScreenTest::afterStep() {
    clock->advance(Director::StepSeconds);
    if (server) server->step(Director::StepSeconds);
    scene = the<Director>().scene();
}

bool ScreenTest::takePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    // Without the variable a picture counts as taken, so the same script passes where nobody wants
    // pictures.
    if (folder == nullptr) return true;
    stepUntil([] { return !the<engine::ArmatureCache>().isLoading(); });
    auto& window = mMeans->window;
    // Opened for the first picture only and reused for later ones. If it can't be opened, the
    // picture fails and the next one tries again.
    if (!window) window = engine::Window::open({.title = "test", .offscreen = true});
    if (!window) return false;
    std::filesystem::create_directories(folder);
    window->draw(*the<Director>().scene());
    return window->capture(std::filesystem::path(folder) / name);
}

}  // namespace game

/*
 * Runs the game and a practice server in one process on one manual clock, which begins at the time
 * of the server's calendar. Starting the game points it at the server's back office and lends it
 * that clock before entering. From then on each step moves the game first, then the clock and the
 * server.
 */
#include "tests/play/PracticeGame.h"

#include "engine/base/Background.h"
#include "engine/base/Errors.h"
#include "engine/scene/Director.h"
#include "src/app/ErrorReporter.h"
#include "src/app/Game.h"
#include "tests/play/SlowDownloads.h"
#include "tests/support/Packaged.h"

using engine::the;
using practice::Server;

namespace {

/// The server packs the updates as it begins, after which `folder` may go.
practice::Settings serverSettings(const TempFolder& folder) {
    practice::Settings settings;
    settings.tables = packagedTables();
    settings.queue = 2;
    // No release is called so.
    for (const std::string version : {"new", "newer"}) {
        folder.write(version + "/res/hello.txt", "hello");
        settings.backOffice.updates.push_back(folder / version);
    }
    return settings;
}

}  // namespace

// The temporary folder lives until the other constructor has returned, and so through the making
// of the server that needs it.
PracticeGame::PracticeGame() : PracticeGame(serverSettings(TempFolder())) {}

PracticeGame::PracticeGame(const practice::Settings& settings)
    : mServer(std::make_unique<Server>(settings)),
      mClock(mServer->calendar().now()),
      mWords(*mServer, mClock) {
    start();
}

PracticeGame::~PracticeGame() {
    // The game must be left while the clock it was lent and the error list its report writes to
    // still exist.
    game::leaveGame();
}

// Also runs on every restart, so it sets up again all that the game needs from here. Cut-scenes
// and the guide are off again afterwards, even if a script had asked for them.
void PracticeGame::start() {
    the<engine::Background>().holdsUpSteps = true;
    engine::Services::lend<engine::Clock>(mClock);
    game::prepareGame(
        {.package = PACKAGE_FOLDER,
         .writable = mFolder,
         .testBackOffice = "http://127.0.0.1:" + std::to_string(mServer->backOffice().port()),
         .silent = true,
         .hasOwnClock = true});
    engine::Services::provide<engine::HttpClient>(std::make_unique<SlowDownloads>());
    the<engine::ErrorTrap>().setReport([this](const std::string& text, const std::string& trace) {
        // What the server has garbled is reported too, but is no fault of the game's.
        if (!text.starts_with("message pack")) mErrors.push_back(text + "\n" + trace);
        the<game::ErrorReporter>().errorTrap(text, trace);
    });
    GameWords::leaveOutStory();
    the<engine::ErrorTrap>().run("start", [] { game::enterGame(); });
}

// Only the game begins anew. The server with its mood and held messages, the clock and the trapped
// errors all carry over.
void PracticeGame::restart() {
    game::leaveGame();
    start();
}

void PracticeGame::step() {
    the<engine::Director>().step();
    stepServer();
}

void PracticeGame::stepServer() {
    // The back office has answered before the server or its mood can change.
    the<engine::Background>().finish();
    mClock.advance(engine::Director::StepSeconds);
    mServer->step(engine::Director::StepSeconds);
}

void PracticeGame::setTime(game::Time time) {
    mServer->setTime(time);
    mClock.setWallClock(time);
}

GameWords::Commands PracticeGame::commands() {
    GameWords::Commands commands = mWords.commands();
    commands["restart"] = [this](const std::string&) {
        restart();
        return std::string();
    };
    return commands;
}

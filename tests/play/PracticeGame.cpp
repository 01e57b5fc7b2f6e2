#include "tests/play/PracticeGame.h"

#include <sstream>
#include <thread>

#include "engine/base/Errors.h"
#include "engine/scene/Director.h"
#include "src/app/ErrorReporter.h"
#include "src/app/Game.h"

using engine::the;
using practice::Server;

namespace {

practice::Settings serverSettings() {
    practice::Settings settings;
    settings.package = PACKAGE_FOLDER;
    settings.queue = 2;
    settings.backOffice.updateSeconds = 0.3;
    for (const char* version : {"1.3.36200", "1.3.36201"}) {
        settings.backOffice.updates.push_back(std::filesystem::path(UPDATES_FOLDER) / version);
    }
    return settings;
}

/// -1 when no message has this name.
int messageNamed(const std::string& name) {
    constexpr int Highest = 999;
    for (int number = 0; number <= Highest; ++number) {
        if (game::protocolno::nameOf(number) == name) return number;
    }
    return -1;
}

}  // namespace

PracticeGame::PracticeGame() : mServer(std::make_unique<Server>(serverSettings())) {
    start();
}

PracticeGame::~PracticeGame() {
    engine::Services::clear();
}

void PracticeGame::start() {
    game::prepareGame(
        {.package = PACKAGE_FOLDER,
         .writable = mFolder,
         .testBackOffice = "http://127.0.0.1:" + std::to_string(mServer->backOffice().port()),
         .silent = true});
    the<engine::ErrorTrap>().setReport([this](const std::string& text, const std::string& trace) {
        // What the server has garbled is reported too, but is no fault of the game's.
        if (!text.starts_with("message pack")) mErrors.push_back(text + "\n" + trace);
        the<game::ErrorReporter>().errorTrap(text, trace);
    });
    the<engine::ErrorTrap>().run("start", [] { game::enterGame(); });
}

void PracticeGame::restart() {
    engine::Services::clear();
    start();
}

void PracticeGame::step() {
    the<engine::Director>().step();
    stepServer();
}

void PracticeGame::stepServer() {
    mServer->step(engine::Director::StepSeconds);
    // The back office and figures that load have threads of their own.
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
}

std::map<std::string, std::function<std::string(const std::string&)>> PracticeGame::commands() {
    return {{"server", [this](const std::string& words) { return order(words); }},
            {"restart", [this](const std::string&) {
                 restart();
                 return std::string();
             }}};
}

std::string PracticeGame::order(const std::string& words) {
    static const std::map<std::string, Server::Mood> Moods = {{"good", Server::Mood::Good},
                                                              {"slow", Server::Mood::Slow},
                                                              {"silent", Server::Mood::Silent},
                                                              {"wrong", Server::Mood::Wrong},
                                                              {"gone", Server::Mood::Gone}};
    std::istringstream stream(words);
    std::string word, message;
    int code = 0;
    stream >> word;
    if (const auto mood = Moods.find(word); mood != Moods.end()) {
        mServer->setMood(mood->second);
    } else if (word == "cuts") {
        mServer->between([this] {
            for (const auto& session : mServer->sessions()) session->line().end();
        });
    } else if (word == "answers" && stream >> message >> code && messageNamed(message) >= 0) {
        mServer->refuse(messageNamed(message), code);
    } else {
        return "write it like \"server silent\", \"server cuts\" or \"server answers AUTH_LOGIN "
               "2\"";
    }
    return {};
}

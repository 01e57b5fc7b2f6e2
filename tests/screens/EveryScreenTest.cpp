#include <filesystem>
#include <map>
#include <sstream>

#include "engine/file/Files.h"
#include "practice/service/Codes.h"
#include "src/app/ScreenTypes.h"
#include "src/base/config.h"
#include "tests/HeldHttp.h"
#include "tests/ui/ScreenTest.h"

// Opens every screen there is and takes its picture; `./look screen` and `./look screens` run this.
// A screen is opened by its type for the ready-made hero of level 60, unless one of the files
// beside this one tells another way; docs/screens.md shows how.

namespace game {
namespace {

constexpr const char* ListOfServers = R"({
    "10002": {"id": 10002, "name": "云梦泽", "ip": "127.0.0.1", "port": 1},
    "10003": {"id": 10003, "name": "琅琊台", "ip": "127.0.0.1", "port": 1},
    "10004": {"id": 10004, "name": "桃花坞", "ip": "127.0.0.1", "port": 1}})";

struct WayToScreen {
    /// The screen's type, or that, "_" and which of its faces this is.
    std::string name;
    /// "hero" and a level, "newcomer" or "nobody".
    std::string player = "hero60";
    std::string script{};

    std::string type() const { return name.substr(0, name.find('_')); }
};

void PrintTo(const WayToScreen& way, std::ostream* out) {
    *out << way.name;
}

void readWays(const std::filesystem::path& file, std::map<std::string, WayToScreen>& ways) {
    std::istringstream lines(engine::readWhole(file));
    WayToScreen* way = nullptr;
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with("screen ")) {
            std::istringstream words(line);
            std::string word, name;
            words >> word >> name;
            way = &(ways[name] = {name});
            if (words >> word && word == "as") words >> way->player;
        } else if (way != nullptr && line.starts_with(' ')) {
            way->script += line + '\n';
        }
    }
}

std::vector<WayToScreen> allWays() {
    std::map<std::string, WayToScreen> ways;
    UIMgr screens;
    addScreenTypes(screens);
    for (const std::string& type : screens.screenTypes()) ways[type] = {type};
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_FOLDER "/tests/screens")) {
        if (file.path().extension() == ".screens") readWays(file.path(), ways);
    }
    std::vector<WayToScreen> all;
    for (const auto& [name, way] : ways) all.push_back(way);
    return all;
}

class ScreenLongTest : public ScreenTest, public testing::WithParamInterface<WayToScreen> {};

TEST_P(ScreenLongTest, Opens) {
    const WayToScreen& way = GetParam();
    if (way.player.starts_with("hero")) {
        logInAsHero(std::stoi(way.player.substr(4)));
    } else if (way.player == "newcomer") {
        logIn("小梅");
    } else {
        ASSERT_EQ(way.player, "nobody");
    }
    the<Config>().backOfficeRoot = "https://office.example";
    std::istringstream lines(way.script.empty() ? "open " + way.type() : way.script);
    for (std::string line; !HasFailure() && std::getline(lines, line);) {
        play(line);
        http->answer("serverlist", {200, ListOfServers});
        http->answer("getGameActivityList", {200, practice::activityList()});
    }
    play("wait for " + way.type() + "\nwait 0.6\npicture " + way.name + ".png");
}

INSTANTIATE_TEST_SUITE_P(Every, ScreenLongTest, testing::ValuesIn(allWays()),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game

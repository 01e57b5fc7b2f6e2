#include <filesystem>
#include <map>
#include <sstream>

#include "engine/file/Files.h"
#include "engine/play/Seen.h"
#include "engine/widget/Button.h"
#include "practice/service/Codes.h"
#include "src/app/ScreenTypes.h"
#include "src/base/config.h"
#include "tests/play/ScreenTest.h"
#include "tests/screens/Blemishes.h"
#include "tests/screens/Extremes.h"
#include "tests/screens/Forgotten.h"
#include "tests/support/HeardLog.h"
#include "tests/support/HeldHttp.h"

// Opens every screen there is, searches it for blemishes and for what its code has forgotten, takes
// its picture and closes it; `./look screen` and `./look screens` run this.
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
    /// Whether it takes belongings, money or other players to go it.
    bool needsMeans = false;
    std::string script{};

    std::string type() const { return name.substr(0, name.find('_')); }
    /// 0 for who is no ready-made hero.
    int heroLevel() const { return player.starts_with("hero") ? std::stoi(player.substr(4)) : 0; }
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
            way->needsMeans = line.ends_with(" with means");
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

/// The ways of a ready-made hero, for others to go.
std::vector<WayToScreen> waysOfHeroes() {
    std::vector<WayToScreen> ways = allWays();
    std::erase_if(ways, [](const WayToScreen& way) { return way.heroLevel() == 0; });
    return ways;
}

std::vector<WayToScreen> waysWithoutMeans() {
    std::vector<WayToScreen> ways = waysOfHeroes();
    std::erase_if(ways, [](const WayToScreen& way) { return way.needsMeans; });
    return ways;
}

class ScreenLongTest : public ScreenTest, public testing::WithParamInterface<WayToScreen> {
protected:
    /// Goes the way as far as it leads; gives what ended it early, or nothing.
    std::string follow() {
        const WayToScreen& way = GetParam();
        the<Config>().backOfficeRoot = "https://office.example";
        std::istringstream lines(way.script.empty() ? "open " + way.type() : way.script);
        for (std::string line; std::getline(lines, line);) {
            if (std::string fault = attempt(line); !fault.empty()) return fault;
            http->answer("serverlist", {200, ListOfServers});
            http->answer("getGameActivityList", {200, practice::activityList()});
        }
        return attempt("wait for " + way.type());
    }

    /// The screen that the way is about; none while it is not shown.
    const engine::Node* screen() const {
        const auto shown = engine::allShown();
        const auto found = std::ranges::find(shown, GetParam().type(), &engine::Node::className);
        return found == shown.end() ? nullptr : *found;
    }

    void lookAtIt(const std::string& ending = "") {
        play("wait 0.6\npicture " + GetParam().name + ending + ".png");
        ASSERT_NE(screen(), nullptr) << "the screen is gone";
        for (const std::string& blemish : blemishesOf(*screen())) ADD_FAILURE() << blemish;
        for (const std::string& button : coveredByNotice(*screen())) ADD_FAILURE() << button;
    }

    /// The round one on a window's corner; none when the screen has no such window.
    const engine::Node* closeButton() const {
        const engine::Size size = engine::Button("res/pieces/close_N.png").contentSize();
        const engine::Node* topmost = nullptr;
        for (const engine::Node* node : engine::allShown(*screen())) {
            const auto* button = dynamic_cast<const engine::Button*>(node);
            if (button == nullptr || button->contentSize() != size) continue;
            const engine::Size window = button->parent()->contentSize();
            if (button->y() + size.height / 2 > window.height) topmost = button;
        }
        return topmost;
    }

    void TearDown() override {
        std::istringstream lines(mLog.text());
        for (std::string line; std::getline(lines, line);) {
            if (line.find(" picture: ") != std::string::npos) ADD_FAILURE() << line;
        }
        ScreenTest::TearDown();
    }

private:
    HeardLog mLog;
};

TEST_P(ScreenLongTest, Opens) {
    for (const auto& [path, layout] : layoutsWithPlaceholders()) download(path, layout);
    const WayToScreen& way = GetParam();
    if (way.heroLevel() > 0) {
        logInAsHero(way.heroLevel());
    } else if (way.player == "newcomer") {
        logIn("小梅");
    } else {
        ASSERT_EQ(way.player, "nobody");
    }
    ASSERT_EQ(follow(), "");
    lookAtIt();
    // A newcomer's other faces show what it is like to have nothing.
    if (way.player != "newcomer" || way.name == way.type()) {
        for (const std::string& part : forgottenOn(*screen()))
            ADD_FAILURE() << part << "; what may stay so is named in tests/screens/Forgotten.cpp";
    }
    // Its other faces may have a dialog over them.
    if (way.name != way.type()) return;
    // A panel of the screen may have a button of its own.
    for (int taps = 0; screen() != nullptr && closeButton() != nullptr; ++taps) {
        ASSERT_LT(taps, 2) << "it does not close";
        play("tap " + closeButton()->name() + "\nwait 1");
    }
}

class ExtremeScreenLongTest : public ScreenLongTest {};

TEST_P(ExtremeScreenLongTest, HoldsTheLongestNamesAndLargestNumbers) {
    connect();
    lengthenWhatIsTold(*server);
    logInAsHero(GetParam().heroLevel());
    makeRich(role());
    addDuels(role());
    settle();
    ASSERT_EQ(follow(), "");
    lookAtIt(".most");
}

/// The hero has his level, but owns nothing and is alone in the world.
class EmptyScreenLongTest : public ScreenLongTest {
protected:
    void enterAs(std::int64_t id) override {
        Value& record = server->world().player(id);
        record = destitute(record);
        depopulateWhatIsTold(*server);
        ScreenLongTest::enterAs(id);
    }
};

TEST_P(EmptyScreenLongTest, DoesWithNothing) {
    logInAsHero(GetParam().heroLevel());
    ASSERT_EQ(follow(), "");
    lookAtIt(".least");
}

INSTANTIATE_TEST_SUITE_P(Every, ScreenLongTest, testing::ValuesIn(allWays()),
                         testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Every, ExtremeScreenLongTest, testing::ValuesIn(waysOfHeroes()),
                         testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Every, EmptyScreenLongTest, testing::ValuesIn(waysWithoutMeans()),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game

#include <set>
#include <sstream>

#include "engine/file/Files.h"
#include "engine/input/Touches.h"
#include "engine/play/Seen.h"
#include "engine/widget/Picture.h"
#include "practice/guild/Guilds.h"
#include "practice/quests/Goals.h"
#include "practice/service/Codes.h"
#include "src/app/GameMain.h"
#include "src/base/config.h"
#include "src/state/service/ReportCoolDown.h"
#include "src/state/social/ChatHistory.h"
#include "src/ui/stack/UIConfirm.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/Agreement.h"
#include "tests/support/HeldHttp.h"

// For every request that a screen sends: its answer comes when the screen has long been closed and
// the player is in a fight, comes twice, refuses, or never comes. Whatever happens, nothing opens
// over the fight, the player is told and reads nothing untrue, and he can do the same again or sees
// that it has been done.
// Whatever manner the server has, it ends the same.
// The file "answers.requests" tells how players send them.

namespace game {
namespace {

struct Errand {
    /// The request, and "_" and which of its kind this is.
    std::string name;
    std::string player = "hero60";
    bool isPresident = false;
    /// Its success is a change of scene.
    bool leadsAway = false;
    std::string way{};
    /// Sends the request, as often as it is followed.
    std::string asks{};
    /// Comes after its answer or in place of one; mostly nothing does.
    std::string push{};

    std::string message() const {
        const auto end = std::ranges::find_if(name, [](char c) { return std::islower(c); });
        return {name.begin(), end == name.end() ? end : end - 1};
    }
};

void PrintTo(const Errand& errand, std::ostream* out) {
    *out << errand.name;
}

std::vector<Errand> allErrands() {
    std::vector<Errand> errands;
    bool isAsking = false;
    std::istringstream lines(engine::readWhole(PROJECT_FOLDER "/tests/screens/answers.requests"));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string word;
        words >> word;
        if (word == "request") {
            Errand& errand = errands.emplace_back();
            words >> errand.name >> word >> errand.player;
            for (std::string before; words >> word; before = word) {
                errand.isPresident = errand.isPresident || word == "presiding";
                errand.leadsAway = errand.leadsAway || word == "to";
                if (before == "by") errand.push = word;
            }
            isAsking = false;
        } else if (word == "asks") {
            isAsking = true;
        } else if (line.starts_with(' ')) {
            (isAsking ? errands.back().asks : errands.back().way) += line + '\n';
        }
    }
    return errands;
}

class EveryAnswerLongTest : public ScreenTest, public testing::WithParamInterface<Errand> {
protected:
    using Deliveries = std::vector<practice::Server::Delivery>;

    /// A hero to whom nothing has happened yet has gone the way to where the request is sent.
    void begin(const std::string& mishap) {
        mTrace.emplace(__FILE__, __LINE__, mishap);
        const Errand& errand = GetParam();
        the<Config>().backOfficeRoot = "https://office.example";
        const int number = mBegun++;
        if (errand.player == "newcomer") {
            logIn("小梅" + std::to_string(number));
        } else {
            logInAsHero(std::stoi(errand.player.substr(4)) + number);
        }
        if (errand.isPresident) {
            auto& guilds = server->shared<practice::Guilds>();
            guilds.found("问剑阁" + std::to_string(number), playerId);
            // The days of the contest come again.
            server->world().common("contest") = {};
            guilds.tellStanding(playerId);
            guilds.admit(*guilds.of(playerId), 1009 + 10 * number);
            // Some apply after a while.
            for (int minute = 0; minute < 4; ++minute) server->step(20);
            settle();
        }
        for (const int goal : {4, 6}) {
            const TodaytargetRow& row = *the<Tables>().TB_todaytarget.find(goal);
            const auto deed = static_cast<practice::Goal>(row.target_type);
            for (int time = 0; time < row.amount; ++time) noteGoal(role(), deed);
        }
        EXPECT_EQ(follow(errand.way), "");
        mOpen = the<UIMgr>().getUICount();
    }

    /// Gives what was in the way, or nothing.
    std::string follow(const std::string& script) {
        std::istringstream lines(script);
        for (std::string line; std::getline(lines, line);) {
            if (std::string fault = attempt(line); !fault.empty()) return line + fault;
            http->answer("getGameActivityList", {200, practice::activityList()});
        }
        return {};
    }

    /// From where the request was sent first. Gives what was in the way, or nothing.
    std::string tryToAsk() {
        the<UIMgr>().closeConfirm();
        while (the<UIMgr>().getUICount() > mOpen) the<UIMgr>().close();
        passSeconds(0.1);
        if (the<UIMgr>().getUICount() < mOpen) follow(GetParam().way);
        return follow(GetParam().asks + "expect sent " + GetParam().message());
    }
    void ask() { EXPECT_EQ(tryToAsk(), ""); }

    /// The same hero on the same day of a new world.
    void beginAnew(const std::string& name, const practice::Manner& manner) {
        if (server) {
            the<GameMain>().deallocMgrWithLogin();
            showEmptyScene();
            endServer();
            // What he said in the former world.
            engine::Services::end<ChatHistory>();
            engine::Services::end<ReportCoolDown>();
        }
        clock->setWallClock(mFirstDay);
        the<engine::Random>().seed(1);
        mBegun = 0;
        mManner = manner;
        begin(name);
    }
    void connect() override {
        ScreenTest::connect();
        server->setManner(mManner);
    }

    static void closeEverything() {
        the<UIMgr>().closeConfirm();
        the<UIMgr>().closeAll();
    }

    bool isAnswer(const Value& message) const {
        const std::string name = protocolno::nameOf(whole(message["m"]));
        return name == GetParam().push ||
               (name == GetParam().message() && message["g"].whole() > 0);
    }

    /// Keeps the answer back until `arrive`.
    void hold() {
        server->setCourier([this](const Value& message) -> Deliveries {
            if (!isAnswer(message)) return {{message}};
            mHeld.push_back(message);
            return {};
        });
    }
    void arrive() {
        server->setCourier({});
        EXPECT_FALSE(mHeld.empty()) << "it has no answer";
        server->between([this] {
            for (const Value& message : std::exchange(mHeld, {}))
                server->send(*role().player(), message);
        });
        passSeconds(1.5);
    }

    void enterFight() {
        constexpr int BambooLevel = 18010001;
        the<GnetMgr>().send(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
                            Value::table({{"id", BambooLevel}}));
        play("wait for btnAutoFight");
    }

    static std::string opened() {
        std::string types;
        for (const engine::Node* node : engine::allShown()) {
            if (dynamic_cast<const UIBase*>(node) != nullptr) types += node->className() + " ";
        }
        return types;
    }

    /// What stands on the screens, without clocks and notices.
    static std::multiset<std::string> words() {
        std::multiset<std::string> all;
        for (const engine::Node* node : engine::allShown()) {
            const std::string text = engine::textOf(*node);
            bool isOnScreen = false;
            for (const engine::Node* at = node; at != nullptr; at = at->parent()) {
                isOnScreen = isOnScreen || dynamic_cast<const UIBase*>(at) != nullptr;
            }
            const bool isClock = text.find(':') != std::string::npos ||
                                 text.find("秒") != std::string::npos || text.ends_with(")");
            if (isOnScreen && !text.empty() && !isClock) all.insert(text);
        }
        return all;
    }

    /// With pictures too.
    static std::multiset<std::string> sight() {
        std::multiset<std::string> all = words();
        for (const engine::Node* node : engine::allShown()) {
            if (const auto* picture = dynamic_cast<const engine::Picture*>(node))
                all.insert(node->name() + " " + picture->picture());
        }
        return all;
    }

    static std::set<std::string> notices() {
        std::set<std::string> texts;
        for (const engine::Node* node : engine::allShown()) {
            const bool isHolder =
                node->className() == "UIRoleTips" || node->className() == "UIConfirm";
            if (!isHolder) continue;
            for (const engine::Node* part : engine::allShown(*node)) {
                texts.insert(engine::textOf(*part));
            }
        }
        texts.erase("");
        return texts;
    }

private:
    std::optional<testing::ScopedTrace> mTrace;
    practice::Manner mManner{};
    const Time mFirstDay = clock->wallClock();
    int mBegun = 0;
    int mOpen = 0;
    std::vector<Value> mHeld;
};

TEST_P(EveryAnswerLongTest, OpensNothingOverAFightThatHasBegunSince) {
    if (GetParam().leadsAway) return;
    begin("a fight");
    hold();
    ask();
    closeEverything();
    enterFight();
    passSeconds(0.5);
    const std::string before = opened();
    arrive();
    EXPECT_EQ(opened(), before);
}

TEST_P(EveryAnswerLongTest, CountsOnce) {
    if (GetParam().leadsAway) return;
    begin("twice");
    server->setCourier([this](const Value& message) -> Deliveries {
        if (!isAnswer(message)) return {{message}};
        return {{message}, {message, 4}};
    });
    ask();
    passSeconds(3.5);
    const auto once = words();
    passSeconds(1.5);
    EXPECT_EQ(words(), once);
    EXPECT_EQ(Agreement(*this).difference(), "");
    server->setCourier({});
}

TEST_P(EveryAnswerLongTest, IsAskedOnceByWhoeverTapsTwiceOutOfHabit) {
    const std::set<std::string> tappedQuicklyOnPurpose = {"MERGE_ITEM", "MOUNT_LEV_UP"};
    begin("tapped twice");
    engine::Point place;
    const auto watch = [&place](const engine::Touch& touch) {
        place = touch.place;
        return false;
    };
    const auto watcher = the<engine::Touches>().add(scene, watch, -1000, false);
    ask();
    passSeconds(0.12);
    the<engine::Touches>().remove(watcher);
    the<engine::Touches>().tap(place);
    const bool isAskedAgain = attempt("expect sent " + GetParam().message()).empty();
    EXPECT_EQ(isAskedAgain, tappedQuicklyOnPurpose.contains(GetParam().name));
}

TEST_P(EveryAnswerLongTest, IsToldWhenItRefusesOrNeverComesAndLeavesAWayOn) {
    begin("refused");
    play("server answers " + GetParam().message() + " 2\nwait 4");
    const auto former = notices();
    std::multiset<std::string> read;
    server->setCourier([&](const Value& message) -> Deliveries {
        if (isAnswer(message)) read = words();
        return {{message}};
    });
    ask();
    server->setCourier({});
    passSeconds(0.3);
    EXPECT_FALSE(std::ranges::includes(former, notices())) << "he is not told";
    for (const std::string& notice : notices()) {
        for (const char* success : {"成功", "获得"})
            EXPECT_EQ(notice.find(success), std::string::npos) << notice;
    }
    // A labyrinth without floors does not open, and other rivals come in the place of these.
    const std::set<std::string> takingAway = {"MAZE_GET_DATA", "ARENA_FIGHT_PEOPLE"};
    if (!takingAway.contains(GetParam().name)) {
        EXPECT_TRUE(std::ranges::includes(words(), read)) << "he has lost something";
    }
    EXPECT_EQ(Agreement(*this).difference(), "");
    play("server answers " + GetParam().message() + " 0");
    ask();

    begin("never");
    // From its answer on the server says nothing at all for a moment.
    bool isSilent = GetParam().leadsAway;
    server->setCourier([&](const Value& message) -> Deliveries {
        isSilent = isSilent || isAnswer(message);
        return isSilent ? Deliveries{} : Deliveries{{message}};
    });
    const auto before = sight();
    const int map = the<SceneMgr>().getSceneId();
    ask();
    server->setCourier({});
    const std::string silence = attempt("patience 25\nwait for text 服务器没有回应");
    // Whoever has been taken along knows it without a word.
    if (the<SceneMgr>().getSceneId() != map) return;
    // Whoever leaves a fight does not wait for a word.
    if (GetParam().message() != "COMMON_SCENE_CHANGE" || !the<SceneMgr>().isFightType()) {
        EXPECT_EQ(silence, "");
    }
    passSeconds(0.5);
    EXPECT_LE(notices().size(), 1u) << "he is told more than that";
    // Either he can do it again, or he sees that it has been done.
    const std::string fault = tryToAsk();
    EXPECT_TRUE(fault.empty() || sight() != before) << fault;
}

TEST_P(EveryAnswerLongTest, EndsTheSameWhateverTheServersManner) {
    const auto end = [this](const std::string& name) {
        beginAnew(name, practice::Manner::all().at(name));
        const int map = the<SceneMgr>().getSceneId();
        ask();
        // Residents answer within three seconds.
        passSeconds(4);
        if (GetParam().leadsAway) {
            const auto isOnHisWay = [map] {
                const int now = the<SceneMgr>().getSceneId();
                return now == map || now < 0;
            };
            for (int i = 0; i < 100 && isOnHisWay(); ++i) passSeconds(0.1);
            EXPECT_FALSE(isOnHisWay());
            return std::multiset<std::string>{std::to_string(the<SceneMgr>().getSceneId())};
        }
        EXPECT_EQ(Agreement(*this).difference(), "");
        return words();
    };
    const auto usual = end("usual");
    for (const auto& [name, manner] : practice::Manner::all()) {
        if (name != "usual") EXPECT_EQ(end(name), usual) << name;
    }
}

INSTANTIATE_TEST_SUITE_P(Every, EveryAnswerLongTest, testing::ValuesIn(allErrands()),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game

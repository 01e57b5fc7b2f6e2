/*
 * Plays the start of the game up to the login, with web requests that each test answers by hand,
 * and also covers logging out and the reporting of errors. Most tests follow the updater: it asks
 * for version.txt, fetches res.zip if that names another version, installs it and checks again. A
 * request has to be under way before it can be answered, so the tests let a moment pass first.
 */
#include <fstream>

#include "engine/layout/Layouts.h"
#include "src/app/ErrorReporter.h"
#include "src/app/Game.h"
#include "src/app/UIAssetLoading.h"
#include "src/app/UILogoShow.h"
#include "src/base/GameVersion.h"
#include "src/base/config.h"
#include "src/state/service/ActiveMgr.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/HeardLog.h"
#include "tests/support/HeldHttp.h"
#include "tests/support/StepUntil.h"

namespace game {

class StartTest : public ScreenTest {
protected:
    StartTest() { the<Config>().backOfficeRoot = "https://office.example"; }

    /// Answers the next check with a package that holds no files and leads to that version.
    void installVersion(const std::string& version) {
        // An archive without entries: the four bytes that open a zip's end record, and 18 zeros
        // for the rest of it, 22 in all.
        const std::string emptyZip = std::string("PK\x05\x06") + std::string(18, '\0');
        passSeconds(0.2);
        ASSERT_TRUE(http->answer("version.txt", {200, version}));
        // The body goes to the file that the request names; the answer itself then just reports
        // success.
        std::ofstream(http->lastFile, std::ios::binary) << emptyZip;
        ASSERT_TRUE(http->answer("res.zip", {200, ""}));
        // Other threads have a share in the installing, so no fixed number of steps would do.
        stepUntil([&] { return GameVersion::GetCurrentVersion() == version; });
    }

    /// The packaged layout with another name.
    static std::string newer(const std::string& path) {
        return the<engine::Files>().readPackaged(path).insert(1, R"("name": "newer", )");
    }
};

TEST_F(StartTest, ALogoThatNeverEndsDoesNotKeepTheUpdaterAway) {
    const std::string path = "res/ui/effect/13030082/13030082.export";
    std::string figure = the<engine::Files>().read(path);
    download(path, figure.replace(figure.find("action2"), 7, "unknown"));
    UILogoShow::create();
    play("wait for UIAssetLoading");
}

TEST_F(StartTest, AFirstStartWithNothingNewerLeadsToTheLoginAndEachStepIsReported) {
    enterGame();
    play("wait for UIAssetLoading");
    passSeconds(0.2);
    ASSERT_TRUE(http->answer("version.txt", {200, GameVersion::CURRENT_VERSION}));
    play("wait for TextServer");
    // The & behind the number keeps a step from matching the beginning of a longer one.
    for (const int step : {PRESERVE_OPEN, PRESERVE_ANIMATION, PRESERVE_VERSION, PRESERVE_HOMEPAGE})
        EXPECT_EQ(http->asked("&step=" + std::to_string(step) + "&"), 1) << step;
}

TEST_F(StartTest, AnUpdateThatAPowerCutHasInterruptedIsInForceAtTheNextStart) {
    const std::string path = "res/ui/UILoading.json";
    // Loads the old layout first, so that the test also covers one that has been read already.
    the<engine::Layouts>().load(path);
    const std::filesystem::path ready = the<engine::Files>().writable() / "download.ready";
    // Lays out a download that is complete but not yet installed: the files in a folder of their
    // own, beside the number of their version.
    std::filesystem::create_directories(ready / "files/res/ui");
    engine::writeWhole(ready / "files" / path, newer(path));
    engine::writeWhole(ready / "version", "2");
    UIAssetLoading::create();
    play("wait for UIAssetLoading");
    EXPECT_EQ(the<engine::Layouts>().load(path)->name(), "newer");
}

TEST_F(StartTest, WithAKeyATestServersUpdatesHaveToBeSignedToo) {
    the<Config>().packageKey = "key";
    the<Config>().CONFIG_TEST_SERVER = true;
    UIAssetLoading::create();
    passSeconds(0.2);
    ASSERT_TRUE(http->answer("version.txt", {200, "2"}));
    ASSERT_TRUE(http->answer("res.zip", {200, ""}));
    EXPECT_EQ(http->asked("res.zip.sig"), 1);
}

TEST_F(StartTest, TheEleventhErrorEndsTheUpdate) {
    const HeardLog log;
    UIAssetLoading::create();
    // Ten errors are each followed by another try, the tenth showing its count; after the
    // eleventh, a wait of 10 brings no twelfth request.
    for (int error = 1; error <= 11; ++error) {
        passSeconds(3.2);
        ASSERT_TRUE(http->answer("version.txt", {}));
        if (error == 10) play("expect text 自动重试(10)");
    }
    play("wait 10\nexpect text 请退出游戏并检查网络设置后再尝试");
    EXPECT_EQ(http->asked("version.txt"), 11);
    EXPECT_NE(log.text().find("https://office.example/upclient/version/"), std::string::npos);
}

TEST_F(StartTest, VersionsThatNameEachOtherEndTheChain) {
    const std::string first = GameVersion::GetCurrentVersion();
    UIAssetLoading::create();
    installVersion("2");
    // The chain leads from `first` to 2 and back to `first`, where a third check would begin the
    // circle again.
    installVersion(first);
    play("wait for UILoginEnter");
    EXPECT_EQ(http->asked("version.txt"), 2);
    for (const std::string& version : {first, std::string("2")}) {
        const std::string report = "versionUpdateLog.do?version=" + version + "&channel=0&step=";
        for (const char* step : {"1", "2"}) EXPECT_EQ(http->asked(report + step), 1) << version;
    }
}

TEST_F(StartTest, ALayoutThatWasReadOrUnusableBeforeTheUpdateIsReadAnew) {
    const std::string path = "res/ui/UILoading.json";
    // A lone brace is no valid JSON, so the layout is unusable at first. That failure must not
    // hide the good file that comes later.
    download(path, "{");
    UIAssetLoading::create();
    play("wait for text 正在检测版本");
    download(path, newer(path));
    installVersion("2");
    EXPECT_EQ(the<engine::Layouts>().load(path)->name(), "newer");
}

TEST_F(StartTest, ALogoutForgetsWhatOnlyTheHeroMayKnow) {
    logInAsHero(60);
    // Without this the zero at the end would prove nothing.
    ASSERT_GT(the<ActiveMgr>().getAllReceiveCount(), 0);
    the<UIMgr>().openLoginAgain(false);
    play("wait for UILoginEnter");
    EXPECT_EQ(the<ActiveMgr>().getAllReceiveCount(), 0);
}

TEST_F(StartTest, AnErrorIsReportedOnceToBothPlacesAlsoThatOfAnOversizedReport) {
    logIn("小梅");
    std::vector<std::string> heard;
    server->overhear([&](const practice::Request& request) {
        if (request.message != protocolno::CLIENT_ERROR_PRINT) return;
        const std::string words = request.payload["words"].text();
        // Keeps just the first line, as more may follow the error's own text.
        heard.push_back(words.substr(0, words.find('\n')));
    });
    auto& trap = the<engine::ErrorTrap>();
    trap.setReport([](const std::string& text, const std::string& trace) {
        the<ErrorReporter>().errorTrap(text, trace);
    });
    const HeardLog log(HeardLog::WithoutDebug);
    // The second slip is a repeat and is not reported again. The 70000 letters are too many for
    // one message, so the failure to send them is what the server hears instead.
    for (const std::string& text :
         {std::string("slip"), std::string("slip"), std::string(70000, 'x')}) {
        trap.run("test", [&] { throw std::runtime_error(text); });
    }
    settle();
    // The listener writes to a local vector, which ends before the server does.
    server->overhear({});
    EXPECT_EQ(heard, (std::vector<std::string>{
                         "客户端错误:slip", "客户端错误:gnet>send ERROR: message is too large"}));
    EXPECT_EQ(http->asked("error=slip"), 1);
    EXPECT_EQ(http->asked("message+is+too+large"), 1);
}

}  // namespace game

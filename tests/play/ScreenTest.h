#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/file/Files.h"
#include "engine/file/Storage.h"
#include "src/base/Tips.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/engine/Game.h"
#include "tests/support/PlayedRole.h"

class HeldHttp;

namespace game {

/// The game without a window, wired by `GameMain` as it is for players, on an empty scene.
///
///     TEST_F(ScreenTest, SellsWhatWasPicked) {
///         logInAsHero(20);    // or logIn("小梅"), or neither where no server is needed
///         play(R"(
///             open UIBag
///             tap cell 1
///             tap text 出售
///             expect sent BAG_SELL_ITEM [1, 1]
///             wait for text 出售道具成功
///         )");
///     }
///
/// Logging in starts a practice server of the test's own, on the test's clock, and returns when the
/// role stands where the server has sent it.
///
/// A test also fails when an error was trapped that it has not taken from `errors`, and when
/// something stored is not in its file yet. With PICTURES=folder in the environment, the pictures
/// that its scripts take are written there, so a screen's test is also the way to look at it.
class ScreenTest : public Game, public PlayedRole {
protected:
    ScreenTest();
    ~ScreenTest() override;
    void TearDown() override;

    /// In place of the present scene and all that is open on it.
    void showEmptyScene();
    /// Does what a player would, see docs/player-scripts.md.
    void play(const std::string& script);
    /// The same where it may be impossible; gives what was in the way, or nothing.
    std::string attempt(const std::string& script);
    using Texts = std::vector<std::string>;
    /// The words on each part of that name that is shown.
    static Texts textsNamed(const std::string& name);
    /// How many parts of that name are shown.
    static int countOf(const std::string& name);
    /// The next login begins another one.
    void endServer();
    /// For the game and for the server.
    void passSeconds(double seconds);
    /// Rows of the test's own, before the first login, for the game and for the server.
    void addRows(AnyTable& table, const std::string& rows);
    /// As if an update had brought this file.
    void download(const std::string& path, const std::string& content);

    /// The back office, which answers when the test says so.
    HeldHttp* http = nullptr;

    void connect() override;
    void enterAs(std::int64_t id) override;

private:
    void afterStep();
    bool takePicture(const std::string& name);

    struct Means;
    std::unique_ptr<Means> mMeans;
};

}  // namespace game

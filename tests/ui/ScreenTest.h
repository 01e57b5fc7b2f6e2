#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/file/Files.h"
#include "engine/file/Storage.h"
#include "engine/platform/Window.h"
#include "engine/play/PlayerScript.h"
#include "src/app/ScreenTypes.h"
#include "src/base/Tips.h"
#include "src/net/CallbackWatch.h"
#include "src/state/StateMessages.h"
#include "src/ui/notices/TipsMgr.h"
#include "src/ui/stack/LifePoints.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/SceneMgr.h"
#include "tests/PlayedRole.h"
#include "tests/TempFolder.h"
#include "tests/engine/Game.h"

namespace game {

/// Screens without a window: all that they need stands, and an empty scene has entered.
///
///     TEST_F(ScreenTest, SellsWhatWasPicked) {
///         logIn("小梅");                  // only for screens that talk to the server
///         the<UIMgr>().open<UIBag>();
///         play(R"(
///             tap btnSell
///             wait for text 出售成功
///         )");
///     }
///
/// A test also fails when an error was trapped that it has not taken from `errors`, and when a
/// screen leaves callbacks behind. With PICTURES=folder in the environment, the pictures that its
/// scripts take are written there, so a screen's test is also the way to look at it.
class ScreenTest : public Game, public PlayedRole {
protected:
    ScreenTest() {
        engine::Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER));
        engine::Services::provide(std::make_unique<engine::Storage>(folder / "settings.json"));
        engine::Services::provide<LifePoints>(std::make_unique<NoLifePoints>());
        engine::Services::lend<Screens>(the<UIMgr>());
        engine::Services::lend<SceneScreens>(the<UIMgr>());
        engine::Services::lend<Tips>(the<TipsMgr>());
        addScreenTypes(the<UIMgr>());
        showEmptyScene();
    }

    void TearDown() override {
        showEmptyScene();
        EXPECT_EQ(CallbackWatch::leftBehind(), std::vector<std::string>());
        EXPECT_EQ(errors, std::vector<std::string>());
        server.reset();
        window.reset();
        Game::TearDown();
    }

    /// In place of the present scene and all that is open on it.
    void showEmptyScene() {
        the<UIMgr>().removeAll();
        the<SceneMgr>().runEmptyScene();
        scene = the<SceneMgr>().getScene();
        steps(1);
    }

    /// A role in play on a practice server of this test's own.
    void logIn(const std::string& name) {
        if (!server) {
            registerStateMessages(the<ProtocolMgr>());
            startServer(PACKAGE_FOLDER);
        }
        PlayedRole::logIn(name);
    }

    /// Does what a player would, see docs/player-scripts.md.
    void play(const std::string& script) {
        engine::PlayerScript player(
            {.afterStep =
                 [this] {
                     clock->advance(engine::Director::StepSeconds);
                     if (server) server->step(engine::Director::StepSeconds);
                 },
             .takePicture = [this](const std::string& name) { return takePicture(name); }});
        EXPECT_EQ(player.follow(script), "");
    }

    void passSeconds(double seconds) {
        steps(static_cast<int>(seconds / engine::Director::StepSeconds + 0.5));
    }

private:
    bool takePicture(const std::string& name) {
        const char* folder = std::getenv("PICTURES");
        if (folder == nullptr) return true;
        if (!window) window = engine::Window::open({.title = "test", .offscreen = true});
        if (!window) return false;
        std::filesystem::create_directories(folder);
        window->draw(*scene);
        return window->capture(std::filesystem::path(folder) / name);
    }

    TempFolder folder;
    std::unique_ptr<engine::Window> window;

    struct NoLifePoints : LifePoints {
        void initMgrWithLoginOnce() override {}
        void initMgrWithLoginEveryTime() override {}
        void deallocMgrWithLogin() override {}
    };
};

}  // namespace game

/*
 * Gives the game's managers the services they look up, with settings in a temporary folder, and
 * connects a role to the practice server on this machine.
 */
#pragma once

#include "engine/base/Clock.h"
#include "engine/file/Files.h"
#include "engine/file/Storage.h"
#include "engine/sound/AudioPlayer.h"
#include "src/app/GameMain.h"
#include "src/ui/stack/LoginFlags.h"
#include "tests/support/PlayedRole.h"
#include "tests/support/TempFolder.h"

namespace game {

/// The game as `GameMain` wires it, without sound, for a role of the practice server.
class RealGame : public PlayedRole {
protected:
    RealGame() {
        using engine::Services;
        Services::provide<engine::Clock>(std::make_unique<engine::SystemClock>());
        Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER, mFolder));
        Services::provide(std::make_unique<engine::Storage>(mFolder / "settings.json"));
        Services::provide<engine::AudioPlayer>(std::make_unique<engine::SilentPlayer>());
    }

private:
    // The server must already exist, since its port is asked for here.
    void connect() override {
        the<GnetMgr>().setIPAndPort("127.0.0.1", server->gamePort());
        the<GameMain>().initMgrWithLoginOnce();
        the<GameMain>().initMgrWithLoginEveryTime();
        the<LoginFlags>().loginFrist = false;
    }

    // It outlives the destructor bodies of derived classes, in which the services that were given
    // its path are cleared.
    TempFolder mFolder;
};

}  // namespace game

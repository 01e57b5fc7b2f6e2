#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "engine/base/Clock.h"
#include "engine/file/Files.h"
#include "src/state/StateMessages.h"
#include "tests/support/PlayedRole.h"
#include "tests/support/Pretended.h"

namespace game {

/// A role in play whose screens are pretended.
class Played : public testing::Test, public PlayedRole {
protected:
    Played() {
        engine::Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER));
        providePackaged();
        engine::Services::provide<engine::Clock>(std::make_unique<engine::ManualClock>());
        tips = &HeardTips::provide();
        screens = &PretendedScreens::provide();
        registerStateMessages(the<ProtocolMgr>());
        startServer();
        logIn("小梅");
    }
    ~Played() override {
        server.reset();
        engine::Services::clear();
    }

    template <class Screen>
    Screen& show(const std::string& type) {
        return screens->show<Screen>(type);
    }

    /// As the way back to the login does.
    void logOut() {
        the<GnetMgr>().dealloc();
        cleanStateAtLogout();
    }

    /// The request that was just sent gets this answer, and the server does nothing else about it.
    void answer(int message, const Value& payload, int code = msgno::SUCCESS) {
        tips->notices.clear();
        server->refuse(message, msgno::FAILED);
        server->overhear([=](const practice::Request& request) {
            if (request.message == message) request.reply(code, payload);
        });
        settle();
        server->overhear({});
        server->refuse(message, 0);
    }

    HeardTips* tips;
    PretendedScreens* screens;
};

}  // namespace game

#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/file/Files.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scheduler.h"
#include "practice/Server.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/ProtocolMgr.h"
#include "src/state/DTGuild.h"
#include "src/state/DTRole.h"
#include "src/state/StateMessages.h"

namespace game {

using engine::the;
using engine::Value;

/// Notices as plain texts, the newest last.
struct HeardTips : Tips {
    std::vector<std::string> notices;
    std::vector<engine::Color> colors;

    void showRoleTips(const std::vector<TipLine>& notice, double) override {
        std::string text;
        for (const TipLine& line : notice) text += line.text;
        notices.push_back(text);
        colors.push_back(notice.back().color);
    }
    void showObtainItemTips(const std::vector<TipLine>& notice, double seconds) override {
        showRoleTips(notice, seconds);
    }
};

/// Screens that a test has put there, and what was asked to open.
struct Stage : Screens {
    std::map<std::string, std::shared_ptr<engine::Node>> open;
    std::vector<std::pair<std::string, Value>> opened;
    /// The texts of question boxes.
    std::vector<std::string> asked;

    engine::Node* getUIByType(const std::string& type) override {
        const auto found = open.find(type);
        return found == open.end() ? nullptr : found->second.get();
    }
    engine::Node* openByType(const std::string& type, const Value& arguments) override {
        opened.emplace_back(type, arguments);
        return nullptr;
    }
    void closeIfOpen(const std::string& type) override { open.erase(type); }
    void openConfirm(const std::string&, const ConfirmContent& content, engine::Callback<>,
                     engine::Callback<>, const std::string&) override {
        asked.push_back(content.textContent);
    }
    void openLoginAgain(bool) override {}
};

/// A role in play: the client's caches on one side, the practice server on the other, the
/// designers' tables on both. Time passes only in `settle`.
class Played : public testing::Test, public engine::Owner {
protected:
    Played() {
        const std::filesystem::path project = PROJECT_FOLDER;
        engine::Services::provide(
            std::make_unique<engine::Files>(project, testing::TempDir() + "/nothing"));
        tips = &static_cast<HeardTips&>(
            engine::Services::provide<Tips>(std::make_unique<HeardTips>()));
        stage = &static_cast<Stage&>(engine::Services::provide<Screens>(std::make_unique<Stage>()));
        server = std::make_unique<practice::Server>(practice::Settings{.package = project});
        registerStateMessages(the<ProtocolMgr>());
        logIn("小梅");
    }
    ~Played() override {
        server.reset();
        engine::Services::clear();
    }

    /// Logs in as that role, which is made when it is new.
    void logIn(const std::string& name) {
        auto& line = the<GnetMgr>();
        line.dealloc();
        line.setIPAndPort("127.0.0.1", server->gamePort());
        line.init();
        the<ProtocolMgr>().init();
        ask(protocolno::AUTH_REGISTER, Value::table({{"plat", 0}, {"token", name}}));
        ask(protocolno::AUTH_LOGIN, Value::list({protocolno::PROTOCOL_VERSIONS_NO}));
        ask(protocolno::ACCOUNT_ROLES_CREATE, Value::table({{"name", name}, {"profession", 1}}));
        const Value roles = ask(protocolno::ACCOUNT_ROLES_GET, Value::list({}))["p"];
        playerId = roles["player_id"].whole();
        ask(protocolno::ACCOUNT_ROLES_USE, Value::table({{"playerid", playerId}}));
        the<DTRole>().mPlayerID = playerId;
        the<DTGuild>().sendGetGuildInfo();
        settle();
    }

    Value ask(int message, const Value& payload) {
        mAnswer = {};
        the<GnetMgr>().send(message, payload, engine::callback<&Played::onAnswer>(this));
        settle();
        return mAnswer;
    }

    /// Until everything that was said has been heard.
    void settle() {
        for (int step = 0; step < 4; ++step) {
            server->step(0.01);
            the<engine::Scheduler>().step(0.01);
        }
    }

    /// The role as the server's features see it.
    practice::Session& session() { return *server->playing(playerId); }

    /// Tells the client something that only happens elsewhere.
    void push(int message, const Value& payload, int code = msgno::SUCCESS) {
        session().push(message, payload, code);
        settle();
    }

    /// What the server keeps about the role.
    Value truth(const char* feature) const { return server->world().players()[playerId][feature]; }
    void setTruth(const char* feature, const Value& value) {
        server->world().player(playerId).set(feature, value);
    }

    template <class Screen>
    Screen& show(const std::string& type) {
        auto screen = std::make_shared<Screen>();
        stage->open[type] = screen;
        return *screen;
    }

    std::unique_ptr<practice::Server> server;
    std::int64_t playerId = 0;
    HeardTips* tips;
    Stage* stage;

private:
    void onAnswer(const Value& message) { mAnswer = message; }
    Value mAnswer;
};

}  // namespace game

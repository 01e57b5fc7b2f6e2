#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/file/Files.h"
#include "engine/scene/Node.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/state/StateMessages.h"
#include "tests/PlayedRole.h"

namespace game {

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

/// A role in play whose screens are pretended.
class Played : public testing::Test, public PlayedRole {
protected:
    Played() {
        const std::filesystem::path project = PROJECT_FOLDER;
        engine::Services::provide(
            std::make_unique<engine::Files>(project, testing::TempDir() + "/nothing"));
        tips = &static_cast<HeardTips&>(
            engine::Services::provide<Tips>(std::make_unique<HeardTips>()));
        stage = &static_cast<Stage&>(engine::Services::provide<Screens>(std::make_unique<Stage>()));
        registerStateMessages(the<ProtocolMgr>());
        startServer(project);
        logIn("小梅");
    }
    ~Played() override {
        server.reset();
        engine::Services::clear();
    }

    template <class Screen>
    Screen& show(const std::string& type) {
        auto screen = std::make_shared<Screen>();
        stage->open[type] = screen;
        return *screen;
    }

    HeardTips* tips;
    Stage* stage;
};

}  // namespace game

#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "src/base/Screens.h"
#include "src/base/Tips.h"

namespace game {

/// Notices as plain texts, the newest last.
struct HeardTips : Tips {
    std::vector<std::string> notices;
    std::vector<engine::Color> colors;
    std::vector<double> seconds;

    static HeardTips& provide() {
        return static_cast<HeardTips&>(
            engine::Services::provide<Tips>(std::make_unique<HeardTips>()));
    }
    void showRoleTips(const std::vector<TipLine>& notice, double duration) override {
        std::string text;
        for (const TipLine& line : notice) text += line.text;
        notices.push_back(text);
        colors.push_back(notice.back().color);
        seconds.push_back(duration);
    }
    void showObtainItemTips(const std::vector<TipLine>& notice, double duration) override {
        showRoleTips(notice, duration);
    }
    void showPressTip(const std::string& reason) override { showRoleTips({{reason}}, 1); }
};

/// Stands in for all screens: has those that a test has put there, and notes what others want.
struct PretendedScreens : Screens {
    std::map<std::string, std::shared_ptr<engine::Node>> open;
    std::vector<std::pair<std::string, engine::Value>> opened;
    /// The texts of question boxes, and what the last one's "yes" does.
    std::vector<std::string> asked;
    engine::Callback<> confirm;
    /// Each way back to the login: whether the line was kept.
    std::vector<bool> logins;

    static PretendedScreens& provide() {
        return static_cast<PretendedScreens&>(
            engine::Services::provide<Screens>(std::make_unique<PretendedScreens>()));
    }
    /// Puts a screen there.
    template <class Screen>
    Screen& show(const std::string& type) {
        auto screen = std::make_shared<Screen>();
        open[type] = screen;
        return *screen;
    }

    bool isAnyOpen() const override { return !open.empty(); }
    engine::Node* getUIByType(const std::string& type) override {
        const auto found = open.find(type);
        return found == open.end() ? nullptr : found->second.get();
    }
    engine::Node* openByType(const std::string& type, const engine::Value& arguments) override {
        opened.emplace_back(type, arguments);
        return nullptr;
    }
    void openInTown(const std::string& type, const engine::Value& arguments) override {
        opened.emplace_back(type, arguments);
    }
    void closeIfOpen(const std::string& type) override { open.erase(type); }
    void closeAll() override { open.clear(); }
    void openConfirm(const std::string&, const ConfirmContent& content, engine::Callback<> ok,
                     engine::Callback<>, const std::string&) override {
        asked.push_back(content.textContent);
        confirm = ok;
    }
    void closeConfirm() override {}
    void openLoginAgain(bool keepConnection) override { logins.push_back(keepConnection); }
};

}  // namespace game

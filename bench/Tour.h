#pragma once

#include <fstream>

#include "bench/Visit.h"
#include "practice/copies/Story.h"
#include "practice/role/Purse.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/world/story/PlotMgr.h"

namespace game {

/// One of the kernel's figures about this process.
inline double megabytesOf(const std::string& figure) {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with(figure)) return std::stod(line.substr(figure.size() + 1)) / 1024;
    }
    return 0;
}

/// A hero who goes from town into one dungeon of the story after the other, where he fights by
/// himself.
class Tour : public Visit {
public:
    void begin() {
        mClock = static_cast<engine::ManualClock*>(
            &engine::Services::provide<engine::Clock>(std::make_unique<engine::ManualClock>()));
        the<PlotMgr>().isEnabled = false;
        startServer(mClock->wallClock());
        server->setStrollers(true);
        logInAsHero(130);
        waitFor(FirstTown);
        for (const GamelevelRow* level : the<Tables>().TB_gamelevel.byId()) {
            if (!practice::isFirstFight(*level)) mDungeons.push_back(level->fubenID);
        }
    }

    void enterFight() {
        constexpr int StaminaAFight = 10;
        practice::earn(role(), Value::table({{"energy", StaminaAFight}}));
        travel(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
               Value::table({{"id", mDungeons[fights++ % mDungeons.size()]}}));
        the<UIMainMgr>().isAutoFight = true;
        the<UIMainMgr>().autoFight(false);
    }
    void goHome() { travel(protocolno::COMMON_SCENE_CHANGE, {}); }

    std::size_t fights = 0;

protected:
    /// A step of the game, and a picture if one is due.
    virtual void pass() = 0;

    /// To be called in each step.
    void letTimePass() {
        mClock->advance(engine::Director::StepSeconds);
        server->step(engine::Director::StepSeconds);
    }

private:
    void travel(int request, const Value& payload) {
        constexpr int MostSteps = 60 * 40;
        const int before = the<SceneMgr>().getSceneId();
        the<GnetMgr>().send(request, payload);
        const auto hasArrived = [before] {
            const int scene = the<SceneMgr>().getSceneId();
            return scene != before && scene != -1;
        };
        for (int step = 0; !hasArrived(); ++step) {
            engine::check(step < MostSteps, "the hero does not arrive");
            pass();
        }
    }

    engine::ManualClock* mClock = nullptr;
    std::vector<int> mDungeons;
};

}  // namespace game

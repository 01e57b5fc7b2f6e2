/*
 * Lets a test stand in for the running scene and the plots, and records what the event bus
 * delivers. TestScene offers itself as both services while it lives, so caches that look them up
 * reach this object. Heard keeps the payloads of one event, so it has to exist before the message
 * it should witness.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "src/base/NotifyMgr.h"
#include "src/state/followers/SceneFollowers.h"

namespace game {

/// A scene that remembers what the caches told it.
struct TestScene : RunningScene, Plots {
    explicit TestScene(int type = SCENE_TYPE_TOWN) : type(type) {
        engine::Services::lend<RunningScene>(*this);
        engine::Services::lend<Plots>(*this);
    }
    ~TestScene() override {
        // Must mirror the two loans of the constructor, or the services would outlive the scene
        // they refer to.
        engine::Services::end<Plots>();
        engine::Services::end<RunningScene>();
    }

    // Can be changed in mid-test to move the role to another kind of scene.
    int type;
    bool hasPlayer = true;
    std::vector<ServerBuff> buffs;

    int getSceneType() const override { return type; }
    bool addSkillRemind() override { return hasPlayer; }
    void addBuffs(std::int64_t, const std::vector<ServerBuff>& more) override {
        buffs.insert(buffs.end(), more.begin(), more.end());
    }
    void removeBuffs(std::int64_t, const std::vector<int>& ids) override {
        // Ids that the scene does not hold are passed over.
        std::erase_if(buffs, [&](const ServerBuff& buff) {
            return std::find(ids.begin(), ids.end(), buff.id) != ids.end();
        });
    }
    bool hasOpenPlot(int, const std::string&, std::function<void()>) override { return false; }
    std::vector<std::string> openingCastOf(int) const override { return {}; }
    bool isPlayState() const override { return false; }
    void dropPlots() override {}
};

/// Counts an event of the bus.
struct Heard : engine::Owner {
    explicit Heard(const std::string& event) {
        engine::the<NotifyMgr>().reg(event, engine::callback<&Heard::onEvent>(this));
    }
    void onEvent(const NotifyEvent& event) {
        ++times;
        told.push_back(event.data);
    }
    int times = 0;
    std::vector<engine::Value> told;
};

}  // namespace game

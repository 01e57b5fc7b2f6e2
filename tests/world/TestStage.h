#pragma once

#include <cmath>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "engine/file/Files.h"
#include "engine/sound/AudioPlayer.h"
#include "src/base/NotifyMgr.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FightHud.h"
#include "src/world/entity/StageFloor.h"
#include "src/world/ground/Ground.h"
#include "tests/engine/Game.h"
#include "tests/support/Packaged.h"

namespace game {

using engine::the;

/// Open ground that is seen whole, steps by itself, and notes what is asked of it.
class TestStage : public StageFloor {
public:
    struct Shake {
        float x, y, seconds;
        bool operator==(const Shake&) const = default;
    };

    TestStage() {
        setUpdate([this](float seconds) { step(seconds); });
    }

    int getSceneId() const override { return sceneId; }
    SceneType getSceneType() const override { return sceneType; }
    bool isPreview() const override { return preview; }
    bool hasEctypeResult() const override { return isOver; }
    Ground& ground() override { return mGround; }
    engine::Rect view() const override { return seen; }
    void playEffectShack(float x, float y, float seconds) override {
        shakes.push_back({x, y, seconds});
    }
    void showForeground(bool isShown) override { isForegroundShown = isShown; }

    int sceneId = 0;
    SceneType sceneType = SCENE_TYPE_ONE;
    bool preview = false;
    bool isOver = false;
    engine::Rect seen{0, 0, 4000, 640};
    std::vector<Shake> shakes;
    bool isForegroundShown = true;

private:
    Ground mGround{engine::Rect{20, 20, 3960, 400}};
};

/// A HUD whose stick and buttons the test holds.
class PretendedFightHud : public FightHud {
public:
    engine::Point getFormatMoveOffset() const override { return stick; }
    void press(int button) {
        pressed = button;
        mPressedAt = the<engine::Clock>().processClock();
    }
    std::optional<int> getOptions(double seconds) const override {
        return the<engine::Clock>().processClock() - mPressedAt <= seconds ? pressed : std::nullopt;
    }
    void removeOptions() override { pressed.reset(); }
    void showSkillButtonCD(const std::string& skillId, double left) override {
        cooldowns[skillId] = left;
    }
    void showSkillsBarred(bool areBarred) override { areSkillsBarred = areBarred; }
    int hitCombo() const override { return combo; }
    void onPlayerHit() override { ++combo; }
    void useComboCount(int count) override { combo -= count; }
    void setHudVisible(bool isShown) override { isVisible = isShown; }
    std::optional<engine::Rect> getRoleIconBox() const override { return portrait; }

    engine::Point stick;
    std::optional<int> pressed;
    std::map<std::string, double> cooldowns;
    bool areSkillsBarred = false;
    int combo = 0;
    bool isVisible = true;
    std::optional<engine::Rect> portrait = engine::Rect{20, 540, 80, 80};

private:
    double mPressedAt = 0;
};

/// A fight without a window or a server, with the game's own tables and figures. The same seed
/// gives the same fight. An error that is trapped fails the test, unless it clears `errors`.
class OnStage : public Game, public engine::Owner {
protected:
    OnStage() {
        engine::Services::provide(std::make_unique<engine::Files>(PACKAGE_FOLDER));
        providePackaged();
        hud = static_cast<PretendedFightHud*>(
            &engine::Services::provide<FightHud>(std::make_unique<PretendedFightHud>()));
        engine::Services::provide<engine::AudioPlayer>(std::make_unique<engine::SilentPlayer>());
        the<engine::Random>().seed(1);
        stage = scene->add(engine::make<TestStage>());
    }
    void TearDown() override {
        stage->removeFromParent();
        EXPECT_EQ(errors, std::vector<std::string>());
        Game::TearDown();
    }

    /// Puts it on the stage and hands it back.
    template <class T>
    T& put(const std::shared_ptr<T>& element) {
        engine::check(element != nullptr, "there is nothing to put on the stage");
        stage->addEntity(element);
        return *element;
    }

    void pass(double seconds) {
        steps(static_cast<int>(std::lround(seconds / engine::Director::StepSeconds)));
    }
    /// False when it has not come about in that time.
    template <class Condition>
    bool passUntil(const Condition& holds, double mostSeconds = 10) {
        for (double left = mostSeconds; !holds(); left -= engine::Director::StepSeconds) {
            if (left <= 0) return false;
            steps(1);
        }
        return true;
    }

    /// From now on the data of these events is kept in `heard`.
    void listenTo(const std::string& event) {
        the<NotifyMgr>().reg(event, engine::callback<&OnStage::hear>(this));
    }

    TestStage* stage = nullptr;
    PretendedFightHud* hud = nullptr;
    std::map<std::string, std::vector<engine::Value>> heard;

private:
    void hear(const NotifyEvent& event) { heard[event.name].push_back(event.data); }
};

}  // namespace game

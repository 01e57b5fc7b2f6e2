#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Services.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scheduler.h"

/// A game without a window: fresh services, an empty scene that has entered, a clock that goes on
/// with the steps, steps that wait for other threads, and a list of the errors that were trapped.
class Game : public testing::Test {
protected:
    Game() {
        engine::tellOfCrashes();
        engine::the<engine::Background>().holdsUpSteps = true;
        clock = static_cast<engine::ManualClock*>(
            &engine::Services::provide<engine::Clock>(std::make_unique<engine::ManualClock>()));
        engine::the<engine::ErrorTrap>().setReport(
            [this](const std::string& text, const std::string&) { errors.push_back(text); });
        scene = show();
        steps(1);
    }
    /// Before the members of the test go, which handlers may still refer to.
    void TearDown() override { engine::Services::clear(); }

    /// Shows a new empty scene; it enters with the next step.
    static engine::Scene* show() {
        auto made = engine::make<engine::Scene>();
        engine::the<engine::Director>().show(made);
        return made.get();
    }

    void steps(int count) {
        for (int i = 0; i < count; ++i) {
            engine::the<engine::Director>().step();
            clock->advance(engine::Director::StepSeconds);
        }
    }

    engine::ManualClock* clock = nullptr;
    engine::Scene* scene = nullptr;
    std::vector<std::string> errors;
};

#pragma once

#include <functional>

#include "engine/scene/Node.h"

namespace game {

struct NewGuideRow;

// What the `uiTips` of a step of the guide do to the fight's HUD.

/// Hides the buttons that the step does not want. They stay hidden until a tip brings them.
void hideGuidedButtons(const NewGuideRow& step);
/// Runs all its tips on its overlay. `arrived` is called when the buttons that fly to their places
/// are there.
void runGuideTips(const NewGuideRow& step, engine::Node& overlay, std::function<void()> arrived);

}  // namespace game

#pragma once

#include <memory>
#include <string>

#include "engine/widget/Picture.h"

namespace game {

// The little buttons A, B and C that show which presses lead to a skill.

/// From one key to the next.
constexpr float COMBINEWIDTH = 29;

enum class KeyLook : char { Lit = 'n', AtRest = 'd', Done = 's' };

/// `key` is 'A', 'B', 'C' or '+'; its lower left corner stands at `x`.
std::shared_ptr<engine::Picture> createSkillCombineImg(char key, KeyLook look, float x);
void setKeyLook(engine::Picture& image, char key, KeyLook look);

/// In place of all that `holder` holds, with a plus before the last of several: A A + B.
void showCombination(engine::Node& holder, std::string keys);

}  // namespace game

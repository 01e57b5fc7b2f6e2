#pragma once

#include <string>

#include "engine/data/Value.h"
#include "engine/widget/Widget.h"

namespace game {

// What all guild screens say and write in the same way.

/// Every notice of theirs is one red line that stands for two seconds.
void showGuildTip(const std::string& text);
/// Whether the answer has that code. If not, `failure` is shown, and the reason if there is one.
bool isAnsweredWith(const engine::Value& answer, int code, const std::string& failure);

/// The name of a guild or of a role, which another player has written.
std::string nameIn(const engine::Value& name);

/// The texts of rows beside the one that matters.
constexpr engine::Color GuildBeige{198, 182, 154};

}  // namespace game

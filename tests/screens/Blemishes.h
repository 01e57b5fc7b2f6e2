#pragma once

#include <string>
#include <vector>

#include "engine/scene/Node.h"

namespace game {

/// What is wrong with the texts that `screen` shows, a sentence each: a text is cut, leaves the
/// display or the frame it stands on, runs into another or under a picture. Judged by the letters
/// as they are drawn, so it holds for labels, rich texts and the titles of buttons alike. What is
/// scrolled out of its list or lies below a later window is no blemish.
std::vector<std::string> blemishesOf(const engine::Node& screen);

/// The buttons and edit boxes of `screen` that a notice of usual length would cover now.
std::vector<std::string> coveredByNotice(const engine::Node& screen);

}  // namespace game

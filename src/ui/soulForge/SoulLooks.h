#pragma once

#include <string>
#include <vector>

#include "src/ui/common/lists/TabGroup.h"

namespace game {

// How souls and their six qualities look, in the soul forge and in the sky book.

/// The little flame of that quality; of 0, one that has gone out.
std::string soulMark(int quality);

/// The buttons of the qualities, from white to red.
std::vector<TabGroup::Tab> qualityTabs();

/// The cell shows that icon within that frame, whether it is pressed, dimmed or neither.
void showFramed(engine::Button& cell, const std::string& frame, const std::string& icon);

}  // namespace game

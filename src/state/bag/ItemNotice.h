#pragma once

#include "src/base/Tips.h"

namespace game {

/// The name of an item in the colour of its quality, for notices.
TipLine itemTip(int itemId);

}  // namespace game

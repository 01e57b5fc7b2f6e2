#pragma once

#include "engine/widget/Button.h"

namespace game {

/// A button with an item's frame and icon that shows the item in detail.
class UIItem : public engine::Button {
public:
    explicit UIItem(int itemId);
};

}  // namespace game

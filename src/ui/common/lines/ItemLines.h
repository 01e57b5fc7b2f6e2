#pragma once

#include <string>
#include <string_view>

#include "engine/widget/Text.h"

namespace game {

struct AttributeValue;

// Items and their attributes in words, as every screen writes them.

/// The label takes the item's name, in the colour of its quality.
void showItemName(const engine::Node* root, std::string_view label, int itemId);

/// "命中 +20", "减伤 -5%"; empty for an attribute that no table knows.
std::string bonusText(const AttributeValue& bonus);

}  // namespace game

#pragma once

#include "src/ui/common/lines/Lines.h"

namespace game {

/// Fills the seven rows of the layout piece `attributeRows` with name, value and, behind an arrow,
/// the next value. Those in use share the room, the others are hidden; an eighth step does not fit.
void showAttributeRows(const engine::Node* root, const std::vector<AttributeStep>& steps);

/// Of the parts named `prefix` and 1 to 10, shows those whose number `isShown` agrees to.
void showStarRow(const engine::Node* root, const std::string& prefix,
                 const std::function<bool(int star)>& isShown);

}  // namespace game

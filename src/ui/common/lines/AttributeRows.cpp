/*
 * Fills rows of a layout whose parts are numbered from 1, spreads those in use evenly about the
 * middle of their holder, and hides the rest.
 */
#include "src/ui/common/lines/AttributeRows.h"

#include <algorithm>

namespace game {

using namespace engine;

void showAttributeRows(const Node* root, const std::vector<AttributeStep>& steps) {
    constexpr std::size_t Rows = 7;
    constexpr float WidestPitch = 48;
    // At least 1, so that an empty list does not divide the room by 0.
    const auto used = static_cast<float>(std::clamp<std::size_t>(steps.size(), 1, Rows));
    for (std::size_t row = 0; row < Rows; ++row) {
        const std::string number = std::to_string(row + 1);
        const bool isUsed = row < steps.size();
        // An unused row is still filled, from an empty step, so no attribute of an earlier call
        // remains in it.
        const AttributeStep step = isUsed ? steps[row] : AttributeStep();
        Node& line = *setText(root, "lb_attribute_" + number, step.name + ":")->parent();
        const float room = line.parent()->contentSize().height;
        const float pitch = std::min(room / used, WidestPitch);
        line.setVisible(isUsed);
        line.setAnchor({line.anchor().x, 0.5f});
        // Three steps in a room 300 high have a pitch of 48, not 100, and stand at 198, 150 and
        // 102.
        line.setY(room / 2 + pitch * ((used - 1) / 2 - static_cast<float>(row)));
        setText(root, "lb_addition_" + number, step.value);
        setText(root, "lb_next_addition_" + number, step.next.value_or(""))
            ->setVisible(step.next.has_value());
        partOf(root, "lb_next_right_" + number)->setVisible(step.next.has_value());
    }
}

void showStarRow(const Node* root, const std::string& prefix,
                 const std::function<bool(int)>& isShown) {
    constexpr int Stars = 10;
    for (int star = 1; star <= Stars; ++star) {
        partOf(root, prefix + std::to_string(star))->setVisible(isShown(star));
    }
}

}  // namespace game

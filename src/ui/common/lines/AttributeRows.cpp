#include "src/ui/common/lines/AttributeRows.h"

namespace game {

using namespace engine;

void showAttributeRows(const Node* root, const std::vector<AttributeStep>& steps) {
    constexpr std::size_t Rows = 7;
    for (std::size_t row = 0; row < Rows; ++row) {
        const std::string number = std::to_string(row + 1);
        const bool isUsed = row < steps.size();
        const AttributeStep step = isUsed ? steps[row] : AttributeStep();
        setText(root, "lb_attribute_" + number, step.name + ":")->setVisible(isUsed);
        setText(root, "lb_addition_" + number, step.value)->setVisible(isUsed);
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

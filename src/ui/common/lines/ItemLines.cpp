/*
 * Writes an item's name into a label, and puts a single bonus into words by handing
 * `attributeSteps` a list of one.
 */
#include "src/ui/common/lines/ItemLines.h"

#include "src/state/bag/DTBag.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

void showItemName(const Node* root, std::string_view label, int itemId) {
    setText(root, label, the<DTBag>().getName(itemId), the<DTBag>().getQualityColor(itemId));
}

std::string bonusText(const AttributeValue& bonus) {
    const std::vector<AttributeStep> named = attributeSteps({bonus});
    if (named.empty()) return "";
    // A negative value brings its own minus, so only a space goes before it.
    return named.front().name + (bonus.value >= 0 ? " +" : " ") + named.front().value;
}

}  // namespace game

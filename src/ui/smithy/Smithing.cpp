#include "src/ui/smithy/Smithing.h"

#include "src/state/bag/DTBag.h"
#include "src/ui/common/Grids.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int RingingSound = 26030061;
constexpr int CrackingSound = 26030062;

ActionPtr leap() {
    return act::sequence(act::scaleTo(0.06, 1.3f), act::easeBackOut(act::scaleTo(0.3, 1)));
}

ActionPtr shudder() {
    std::vector<ActionPtr> swings;
    for (const float degrees : {10.f, -18.f, 14.f, -9.f, 3.f}) {
        swings.push_back(act::rotateBy(0.06, degrees));
    }
    return act::sequence(std::move(swings));
}

}  // namespace

void showOutcome(Node& piece, bool isGood) {
    piece.stopAllActions();
    piece.setScale(1);
    piece.setRotation(0);
    piece.runAction(isGood ? leap() : shudder());
    the<SoundMgr>().playerSouncById("", isGood ? RingingSound : CrackingSound);
}

void showChange(Node& holder, const std::vector<TipLine>& now, const std::vector<TipLine>& next,
                float size) {
    constexpr float Gap = 5;
    if (next.empty()) return showLine(holder, now, size);
    const auto arrow = createImage("res/ui/Smithy/jiantou.png");
    arrow->setScale(size / arrow->contentSize().height);
    fillRow(holder, {makeLine(now, size), arrow, makeLine(next, size)}, Gap);
}

void showItemName(const Node* root, std::string_view label, int itemId) {
    setText(root, label, the<DTBag>().getName(itemId), the<DTBag>().getQualityColor(itemId));
}

void showPiece(Widget& holder, int itemId, int strengthen, int step) {
    holder.removeAllChildren();
    getEquipGrid(holder, itemId, strengthen, step);
}

}  // namespace game

/*
 * Darkens the bag except for a square at each worn slot and turns one lifted touch into a
 * replacement. `holeOf` finds those squares from the bag's own buttons, and the veil, the drawn
 * pieces and the touch test share it, so what is lit is also what reacts. A hit goes to
 * `UIBag::replaceWorn`; `leave` then ends the mode and removes the node.
 */
#include "src/ui/bag/UIBagOcc.h"

#include <algorithm>
#include <set>

#include "engine/draw/ColorBox.h"
#include "engine/scene/Director.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/bag/UIBag.h"

namespace game {

using namespace engine;

namespace {

constexpr Size VeilSize = Director::DesignSize;
constexpr float HoleSide = 97;

}  // namespace

void UIBagOcc::onEnter() {
    setContentSize(VeilSize);
    the<Touches>().add(this, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::Ended) onLifted(toNode(touch.place));
        return true;
    });
    addVeil();
    mPrompt = add(createLabel("选择格子进行装备替换", 30));
    mPrompt->setPosition({780, 380});
    Text* const cancel = add(createLabel("点击此处取消操作", 24, colors::OldGold));
    cancel->setPosition({780, 280});
    cancel->setTouchEnabled(true);
    addCallBackToGUIButton(cancel, callback<&UIBagOcc::leave>(this));
}

// Goes from the button's middle through world coordinates into this node's, so the two need not
// share a parent. A middle at x = 300 gives a hole from 251.5 to 348.5.
Rect UIBagOcc::holeOf(int slot) const {
    const Widget& button = mBag.bodySlot(slot);
    const Size size = button.contentSize();
    const Point middle = toNode(button.toWorld({size.width / 2, size.height / 2}));
    return {middle.x - HoleSide / 2, middle.y - HoleSide / 2, HoleSide, HoleSide};
}

/// The edges of the holes cut the screen into boxes, each of which is in a hole or beside all.
void UIBagOcc::addVeil() {
    std::vector<Rect> holes;
    std::set<float> across{0, VeilSize.width};
    std::set<float> up{0, VeilSize.height};
    for (int slot = 1; slot <= DTRole::DTROLE_BODY_GRID_COUNT; ++slot) {
        const Rect& hole = holes.emplace_back(holeOf(slot));
        across.insert({hole.x, hole.x + hole.width});
        up.insert({hole.y, hole.y + hole.height});
    }
    // No hole's edge runs through the inside of a box, so testing its middle decides for the whole
    // box. A single hole away from the borders gives 3 x 3 boxes, of which the middle one is left
    // out and eight are drawn.
    for (auto x = across.begin(); std::next(x) != across.end(); ++x) {
        for (auto y = up.begin(); std::next(y) != up.end(); ++y) {
            const Size size{*std::next(x) - *x, *std::next(y) - *y};
            const Point middle{*x + size.width / 2, *y + size.height / 2};
            if (std::ranges::any_of(holes,
                                    [middle](const Rect& hole) { return hole.contains(middle); }))
                continue;
            add(make<ColorBox>(Color{0, 0, 0}, 200, size))->setPosition({*x, *y});
        }
    }
}

void UIBagOcc::drawSlot(int slot, const ItemRecord& item) {
    const Rect hole = holeOf(slot);
    Panel* const cell = add(make<Panel>(Size{hole.width, hole.height}));
    // The rectangle counts from its corner, so the anchor has to be there too.
    cell->setAnchor({0, 0});
    cell->setPosition({hole.x, hole.y});
    addCentred(*cell, createImage(the<DTBag>().getQualityTexture(item.itemID)));
    addCentred(*cell, createImage(the<DTBag>().getIcon(item.itemID)));
    addCentred(*cell, createLabel(std::to_string(item.itemID), 16))->setY(14);
    if (item.itemStr > 0) {
        addCentred(*cell, createLabel("+" + std::to_string(item.itemStr), 27, {209, 0, 162}))
            ->setY(76);
    }
}

void UIBagOcc::onLifted(Point place) {
    for (int slot = 1; slot <= DTRole::DTROLE_BODY_GRID_COUNT; ++slot) {
        // An empty slot counts as a miss and falls through to the test of the screen's halves: on
        // the right that cancels, on the left it asks for another choice.
        if (!holeOf(slot).contains(place) || the<DTRole>().getBodyItem(slot) == nullptr) continue;
        mBag.replaceWorn(slot);
        return leave();
    }
    if (place.x > VeilSize.width / 2) {
        leave();
    } else {
        mPrompt->setText("请重新选择");
    }
}

void UIBagOcc::leave() {
    mBag.setReplaceMode(false);
    // Comes last, as the parent may hold the last reference to this node.
    removeFromParent();
}

}  // namespace game

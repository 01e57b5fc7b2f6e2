/*
 * Holds the drawing, the sounds and the small questions to the bag that the smithy's tabs share.
 * showChanges stacks lines and has showChange fill each; captioned, levelText and stepText make
 * texts for them. The bag functions read DTBag anew at each call, and nothing is remembered here
 * between calls.
 */
#include "src/ui/smithy/Smithing.h"

#include "src/state/bag/DTBag.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/motion/Flourish.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr int CrackingSound = 26030062;

ActionPtr leap() {
    return act::sequence(act::scaleTo(0.06, 1.3f), act::easeBackOut(act::scaleTo(0.3, 1)));
}

ActionPtr shudder() {
    std::vector<ActionPtr> swings;
    // The swings are relative and add up to 0 (10 - 18 + 14 - 9 + 3), so the piece ends upright
    // after 0.3 seconds.
    for (const float degrees : {10.f, -18.f, 14.f, -9.f, 3.f}) {
        swings.push_back(act::rotateBy(0.06, degrees));
    }
    return act::sequence(std::move(swings));
}

}  // namespace

void showOutcome(Node& piece, bool isGood) {
    piece.stopAllActions();
    // A motion cut short leaves its size and tilt behind, and the relative swings of shudder would
    // never undo that tilt.
    piece.setScale(1);
    piece.setRotation(0);
    piece.runAction(isGood ? leap() : shudder());
    if (isGood) return ring();
    the<SoundMgr>().playerSouncById("", CrackingSound);
}

void showChange(Node& holder, const std::vector<TipLine>& now, const std::vector<TipLine>& next,
                float size) {
    constexpr float Gap = 5;
    // Only the last runs are compared, so `now` may carry a caption that `next` lacks: a caption
    // and "+3" against a lone "+3" is no change.
    const bool isChange = !next.empty() && (now.empty() || next.back().text != now.back().text);
    if (!isChange) return showLine(holder, now, size);
    const auto arrow = createImage("res/ui/Smithy/jiantou.png");
    arrow->setScale(size / arrow->contentSize().height);
    fillRow(holder, {makeLine(now, size), arrow, makeLine(next, size)}, Gap);
}

void showChanges(Node& area, const std::vector<Change>& lines) {
    constexpr float UsualHeight = 38;
    area.removeAllChildren();
    float top = area.contentSize().height;
    // Lines shrink to fit: 4 lines in an area 120 high get 30 each, with tops at 120, 90, 60 and
    // 30, while 2 lines keep 38.
    const float height = std::min(UsualHeight, top / static_cast<float>(lines.size()));
    for (const Change& change : lines) {
        Widget* const line = area.add(make<Panel>(Size{area.contentSize().width, height}));
        line->setAnchor({0, 1});
        line->setPosition({0, std::exchange(top, top - height)});
        showChange(*line, change.now, change.next, change.size);
    }
}

std::vector<TipLine> captioned(const std::string& caption, const std::string& value, Color color) {
    if (caption.empty()) return {};
    return {{caption + "  ", colors::OldGold}, {value, color}};
}

std::string levelText(int strengthened) {
    return "+" + std::to_string(strengthened);
}

std::string stepText(int step) {
    return std::to_string(step) + "阶";
}

bool isStrengthenedFully(const ItemRecord& piece) {
    return piece.itemStr >= the<DTBag>().getMaxStrengthen(piece.itemID);
}

int countInBag(const std::vector<int>& itemIds) {
    int count = 0;
    for (const int id : itemIds) count += the<DTBag>().getItemCountByItemID(id);
    return count;
}

std::optional<int> firstInBag(const std::vector<int>& itemIds) {
    // The order of the list is the order of preference.
    for (const int id : itemIds) {
        if (the<DTBag>().getItemCountByItemID(id) > 0) return id;
    }
    return {};
}

void showLeft(Text& label, int count) {
    label.setText("剩[" + std::to_string(count) + "]");
    label.setTextColor(count > 0 ? colors::Green : colors::Red);
}

void tellAtLength(const std::string& notice) {
    showNotice(notice, LongTip);
}

void showPiece(Widget& holder, int itemId, int strengthen, int step) {
    holder.removeAllChildren();
    getEquipGrid(holder, itemId, strengthen, step);
}

}  // namespace game

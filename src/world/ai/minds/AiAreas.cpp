/*
 * Cuts the ground into rectangles whose origin is the target, given by their lower left corner and
 * their size. Four helpers do the cutting; the areas differ in the rectangle and the band handed
 * to them.
 */
#include "src/world/ai/minds/AiAreas.h"

#include "engine/base/Errors.h"

namespace game {

using engine::Rect;
using engine::Size;

namespace {

// What is left of a centred rectangle on one side of a band through its middle.

Rect leftOfBand(Size whole, float band) {
    // With a width of 400 and a band of 100, it starts at -200 and is 150 wide, so it ends at -50,
    // the band's edge. A band wider than the whole would give a negative width.
    return {-whole.width / 2, -whole.height / 2, (whole.width - band) / 2, whole.height};
}
Rect rightOfBand(Size whole, float band) {
    return {band / 2, -whole.height / 2, (whole.width - band) / 2, whole.height};
}
Rect aboveBand(Size whole, float band) {
    return {-whole.width / 2, band / 2, whole.width, (whole.height - band) / 2};
}
Rect belowBand(Size whole, float band) {
    return {-whole.width / 2, -whole.height / 2, whole.width, (whole.height - band) / 2};
}

}  // namespace

std::vector<Rect> AiAreas::getstrollRects() const {
    // As wide as the small rectangle and as high as the wide one, so the pieces above and below
    // fit between the left and right ones without overlap.
    const Size middle{attackArea.width, wanderArea.height};
    return {getLeftEscapeRect(), aboveBand(middle, attackArea.height),
            belowBand(middle, attackArea.height), getRightEscapeRect()};
}

std::vector<Rect> AiAreas::getCloseForAttackRects() const {
    // The band lies half on each side of the target, so a distance of 100 keeps 50 clear either
    // way.
    const auto band = static_cast<float>(attackDistance.distance);
    switch (attackDistance.kind) {
        case AttackDistance::KindIs::beside:
            return {rightOfBand(attackArea, band), leftOfBand(attackArea, band)};
        case AttackDistance::KindIs::aboveOrBelow:
            return {aboveBand(attackArea, band), belowBand(attackArea, band)};
        default:
            throw engine::Error("非法类型getCloseForAttackRects" +
                                std::to_string(attackDistance.kind));
    }
}

Rect AiAreas::getLeftEscapeRect() const {
    return leftOfBand(wanderArea, attackArea.width);
}

Rect AiAreas::getRightEscapeRect() const {
    return rightOfBand(wanderArea, attackArea.width);
}

Rect AiAreas::getUpEscapeRect() const {
    return aboveBand(wanderArea, attackArea.height);
}

Rect AiAreas::getDownEscapeRect() const {
    return belowBand(wanderArea, attackArea.height);
}

}  // namespace game

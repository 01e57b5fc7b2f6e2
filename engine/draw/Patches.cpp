/*
 * Cuts a picture into upright strips of cells, sorts the cells by their alpha and joins equal ones
 * from top to bottom into patches, leaving out the empty ones. Cover then works on the screen:
 * solid rectangles go in through add, and shownOf trims a box by what they hide. Cover knows
 * nothing of depth, so what is added has to lie in front of the boxes asked about afterwards.
 */
#include "engine/draw/Patches.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/draw/Texture.h"

namespace engine {

namespace {

constexpr int StripWidth = 32;
constexpr int CellHeight = 8;

enum class Filling { Empty, Mixed, Solid };

// Looks one pixel past the cell on every side, as far as the picture goes, so a clear cell beside
// a visible pixel is Mixed, not Empty.
Filling fillingOf(const Pixels& pixels, int left, int top) {
    const int from = std::max(left - 1, 0);
    const int to = std::min(left + StripWidth + 1, pixels.width);
    const int bottom = std::min(top + CellHeight + 1, pixels.height);
    std::uint8_t inAny = 0;
    std::uint8_t inAll = 255;
    for (int y = std::max(top - 1, 0); y < bottom; ++y) {
        const std::uint8_t* row = pixels.bytes.data() + std::size_t{4} * y * pixels.width;
        for (int x = from; x < to; ++x) {
            inAny |= row[4 * x + 3];
            inAll &= row[4 * x + 3];
        }
        if (inAny != 0 && inAll != 255) return Filling::Mixed;
    }
    return inAny == 0 ? Filling::Empty : Filling::Solid;
}

}  // namespace

std::vector<Patch> patchesOf(const Pixels& pixels) {
    std::vector<Patch> patches;
    for (int left = 0; left < pixels.width; left += StripWidth) {
        const auto width = static_cast<float>(std::min(StripWidth, pixels.width - left));
        Filling above = Filling::Empty;
        for (int top = 0; top < pixels.height; top += CellHeight) {
            const Filling filling = fillingOf(pixels, left, top);
            if (filling != Filling::Empty) {
                // Above is Empty again at the top of each strip, so the first visible cell opens a
                // patch and back() is never one of the strip before.
                if (filling != above) {
                    patches.push_back(
                        {{static_cast<float>(left), static_cast<float>(top), width, 0},
                         filling == Filling::Solid});
                }
                patches.back().part.height += std::min(CellHeight, pixels.height - top);
            }
            above = filling;
        }
    }
    std::ranges::stable_partition(patches, &Patch::isSolid);
    return patches;
}

void Cover::add(const Rect& solid) {
    const auto column = [this](float x) {
        return std::lround(std::clamp(x, 0.0f, static_cast<float>(mColumns.size())));
    };
    const Stretch added{solid.y, solid.y + solid.height};
    for (long x = column(solid.x), end = column(solid.x + solid.width); x < end; ++x) {
        Stretch& hidden = mColumns[x];
        // A column keeps one stretch: 0 to 50 and 40 to 90 become 0 to 90, while of two that don't
        // touch the longer stays.
        if (added.low <= hidden.high && added.high >= hidden.low) {
            hidden = {std::min(hidden.low, added.low), std::max(hidden.high, added.high)};
        } else if (solid.height > hidden.high - hidden.low) {
            hidden = added;
        }
    }
}

Rect Cover::shownOf(const Rect& box) const {
    // One column more on either side, because `add` rounds.
    const auto column = [this](float x) {
        return static_cast<int>(std::clamp(x, 0.0f, static_cast<float>(mColumns.size())));
    };
    Stretch hidden{std::numeric_limits<float>::lowest(), std::numeric_limits<float>::max()};
    for (int x = column(box.x - 1), end = column(box.x + box.width + 2); x < end; ++x) {
        hidden = {std::max(hidden.low, mColumns[x].low), std::min(hidden.high, mColumns[x].high)};
    }
    float low = box.y;
    float high = box.y + box.height;
    // Only an end can be cut off: of a box from 0 to 100, hidden from 60 to 150, 0 to 60 is left,
    // but hidden from 40 to 60 it stays whole.
    if (hidden.low <= low) low = std::clamp(hidden.high, low, high);
    if (hidden.high >= high) high = std::clamp(hidden.low, low, high);
    return {box.x, low, box.width, high - low};
}

}  // namespace engine

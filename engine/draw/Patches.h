#pragma once

#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

struct Pixels;

/// A part of a large picture in which something is seen. Filling pixels is what a frame costs, and
/// most of a landscape's layer is either empty or solid: drawn patch by patch, the first is left
/// out, and the second needs no blending and hides what lies behind it.
struct Patch {
    /// In pixels from the picture's top-left corner.
    Rect part;
    bool isSolid = false;
    bool operator==(const Patch&) const = default;
};

/// Upright strips that hold every pixel that shows, the solid ones first. A pixel's neighbours
/// count too, since they bleed into it when the picture is scaled.
std::vector<Patch> patchesOf(const Pixels& pixels);

/// What solid patches hide of the screen: of each column of points, the longest stretch.
class Cover {
public:
    explicit Cover(int columns) : mColumns(columns) {}

    void add(const Rect& solid);
    /// `box` less what is hidden at its upper or lower end; without height when all of it is.
    Rect shownOf(const Rect& box) const;

private:
    struct Stretch {
        float low = 0;
        float high = 0;
    };
    std::vector<Stretch> mColumns;
};

}  // namespace engine

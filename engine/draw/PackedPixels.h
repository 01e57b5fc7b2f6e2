#pragma once

#include <cstdint>
#include <vector>

#include "engine/draw/PictureFile.h"

namespace engine {

/// Pixels without the transparent ones. A scene reads all figures and effects that it may need, and
/// many of them wait in memory for as long as it lasts; two thirds of their sheets are empty.
class PackedPixels {
public:
    explicit PackedPixels(const Pixels& pixels);

    int width() const { return mWidth; }
    int height() const { return mHeight; }
    /// At most `count` rows from `top` on, as they were.
    Pixels rows(int top, int count) const;

private:
    /// Neighbours in one row; `start` and `length` count bytes of the whole picture.
    struct Run {
        std::uint32_t start;
        std::uint32_t length;
        /// Where it lies in `mBytes`.
        std::uint32_t kept;
    };

    int mWidth;
    int mHeight;
    std::vector<Run> mRuns;
    std::vector<std::uint8_t> mBytes;
};

}  // namespace engine

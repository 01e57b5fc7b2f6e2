#include "engine/draw/PackedPixels.h"

#include <algorithm>

namespace engine {

PackedPixels::PackedPixels(const Pixels& pixels) : mWidth(pixels.width), mHeight(pixels.height) {
    const std::uint8_t* const bytes = pixels.bytes.data();
    std::uint32_t at = 0;
    std::uint32_t kept = 0;
    for (int y = 0; y < mHeight; ++y) {
        for (const std::uint32_t end = at + 4 * mWidth; at < end;) {
            while (at < end && bytes[at + 3] == 0) at += 4;
            const std::uint32_t start = at;
            while (at < end && bytes[at + 3] != 0) at += 4;
            if (at > start) mRuns.push_back({start, at - start, kept});
            kept += at - start;
        }
    }
    mRuns.shrink_to_fit();
    mBytes.resize(kept);
    for (const Run& run : mRuns) std::copy_n(bytes + run.start, run.length, &mBytes[run.kept]);
}

Pixels PackedPixels::rows(int top, int count) const {
    Pixels rows = Pixels::transparent(mWidth, std::min(count, mHeight - top));
    const std::size_t first = std::size_t{4} * mWidth * top;
    for (auto run = std::ranges::lower_bound(mRuns, first, {}, &Run::start);
         run != mRuns.end() && run->start < first + rows.bytes.size(); ++run) {
        std::copy_n(&mBytes[run->kept], run->length, &rows.bytes[run->start - first]);
    }
    return rows;
}

}  // namespace engine

/*
 * Holds the pixels of a picture, plain or packed, and brings them up when a renderer asks. Those
 * of a file come packed through `supply` or are read by `pixels`, and can be read again after
 * `releasePixels`. Those made by the program have no file to come back from, so they are kept. A
 * file that does not have the size given at construction counts as broken and shows as transparent
 * pixels of that size.
 */
#include "engine/draw/Texture.h"

#include <algorithm>

#include "engine/base/Errors.h"

namespace engine {

namespace {

std::optional<std::vector<Patch>> patchesIfLarge(const Pixels& pixels) {
    // Smaller pictures are quicker drawn whole than in patches.
    constexpr int LeastPatchedPixels = 400 * 300;
    // 400 by 300 is just enough for patches; 399 by 300 makes 119700 and stays whole.
    if (pixels.width * pixels.height < LeastPatchedPixels) return std::nullopt;
    return patchesOf(pixels);
}

}  // namespace

Texture::Supply::Supply(const Pixels& read) : pixels(read), patches(patchesIfLarge(read)) {}

Texture::Texture(std::filesystem::path file, Size size, TextureFormat format)
    : mFile(std::move(file)), mSize(size), mFormat(format) {}

Texture::Texture(int width, int height)
    : mSize{static_cast<float>(width), static_cast<float>(height)} {
    check(width > 0 && height > 0 && std::max(width, height) <= LongestPictureSide,
          "bad texture size");
    mPixels = Pixels::transparent(width, height);
}

void Texture::write(int x, int y, const Pixels& part) {
    check(mFile.empty(), "the pixels of a file are not written to");
    check(x >= 0 && y >= 0 && x + part.width <= mPixels.width &&
              y + part.height <= mPixels.height &&
              part.bytes.size() == std::size_t{4} * part.width * part.height,
          "pixels written outside the texture");
    const std::size_t row = std::size_t{4} * part.width;
    // Rows lie without gaps at four bytes a pixel. In a texture 10 wide, row 1 of a part written
    // at (2, 3) starts at pixel 4 * 10 + 2 = 42, which is byte 168.
    for (int i = 0; i < part.height; ++i)
        std::copy_n(part.bytes.data() + i * row, row,
                    mPixels.bytes.data() + std::size_t{4} * ((y + i) * mPixels.width + x));
    ++mVersion;
}

const Pixels& Texture::pixels() {
    if (mPacked) {
        mPixels = mPacked->rows(0, mPacked->height());
        mPacked.reset();
    } else if (mPixels.bytes.empty()) {
        // A file once found broken is not read again; only the transparent pixels are made anew
        // after a release.
        if (!mBroken) mPixels = readPicture(mFile);
        mBroken = !fits(mPixels.width, mPixels.height);
        if (mBroken)
            mPixels =
                Pixels::transparent(static_cast<int>(mSize.width), static_cast<int>(mSize.height));
        mPatches = patchesIfLarge(mPixels);
    }
    return mPixels;
}

void Texture::forEachBand(const std::function<void(int, const Pixels&)>& take) {
    constexpr int BandRows = 32;
    // Packed pixels stay packed here, unlike in `pixels`: 70 rows come in bands that start at 0,
    // 32 and 64.
    if (!mPacked) return take(0, pixels());
    for (int top = 0; top < mPacked->height(); top += BandRows)
        take(top, mPacked->rows(top, BandRows));
}

void Texture::releasePixels() {
    if (mFile.empty()) return;
    mPixels = {};
    mPacked.reset();
}

bool Texture::isUnread() const {
    return !onCard && !mPacked && mPixels.bytes.empty() && !mBroken;
}

void Texture::supply(Supply supply) {
    mBroken = !fits(supply.pixels.width(), supply.pixels.height());
    if (mBroken) return;
    mPacked = std::move(supply.pixels);
    mPatches = std::move(supply.patches);
}

bool Texture::fits(int width, int height) const {
    return width == mSize.width && height == mSize.height;
}

}  // namespace engine

#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/draw/PackedPixels.h"
#include "engine/draw/Patches.h"
#include "engine/draw/PictureFile.h"

namespace engine {

/// The pixel format that new textures with alpha get.
enum class TextureFormat { Rgba8888, Rgba4444 };

/// A picture ready to be drawn. Its size is known without a window; a file's pixels are read when
/// it is first drawn. Small textures share big sheets on the graphics card, so that a row of icons
/// or of letters is still drawn in one call, whatever texture each one is.
class Texture {
public:
    /// A file's pixels, made ready on any thread to wait until they are drawn.
    struct Supply {
        explicit Supply(const Pixels& read);
        PackedPixels pixels;
        std::optional<std::vector<Patch>> patches;
    };

    /// A picture file that was found to have this size.
    Texture(std::filesystem::path file, Size size, TextureFormat format);
    /// Pixels made by the program, to be changed with `write`. All transparent at first.
    Texture(int width, int height);
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    Size size() const { return mSize; }
    /// Replaces the part whose top-left corner is (x, y). Only for pixels made by the program.
    void write(int x, int y, const Pixels& part);

    // For renderers
    TextureFormat format() const { return mFormat; }
    /// The pixels, read from the file when they are not at hand; transparent ones when it is
    /// broken.
    const Pixels& pixels();
    /// The same in bands from the top down, so that a large picture need not be unpacked at once.
    void forEachBand(const std::function<void(int top, const Pixels& band)>& take);
    /// The card holds the pixels now; those of a file can be let go.
    void releasePixels();
    /// Whether drawing it would have to wait for its file.
    bool isUnread() const;
    /// Pixels that were read ahead.
    void supply(Supply supply);
    /// Only of a large file, and from when its pixels were first read.
    const std::optional<std::vector<Patch>>& patches() const { return mPatches; }
    const std::filesystem::path& file() const { return mFile; }
    /// Counts the calls of `write`.
    int version() const { return mVersion; }
    /// What the renderer keeps for this texture; ends with it.
    std::shared_ptr<void> onCard;

private:
    /// False for a broken file, and for one that was exchanged since its size was read.
    bool fits(int width, int height) const;

    std::filesystem::path mFile;
    Size mSize;
    TextureFormat mFormat = TextureFormat::Rgba8888;
    Pixels mPixels;
    std::optional<PackedPixels> mPacked;
    std::optional<std::vector<Patch>> mPatches;
    bool mBroken = false;
    int mVersion = 0;
};

}  // namespace engine

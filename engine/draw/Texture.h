#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/draw/Patches.h"

namespace engine {

class Worker;

/// The pixel format that new textures with alpha get.
enum class TextureFormat { Rgba8888, Rgba4444 };

/// Pixels in memory, row by row from the top-left corner: red, green, blue, alpha, one byte each.
/// The colours are multiplied by alpha already.
struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> bytes;
};

/// A picture ready to be drawn. Its size is known without a window; a file's pixels are read when
/// it is first drawn. Small textures share big sheets on the graphics card, so that a row of icons
/// or of letters is still drawn in one call, whatever texture each one is.
class Texture {
public:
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
    /// The pixels, read from the file when they are not at hand; none when it is broken.
    const Pixels& pixels();
    /// The card holds the pixels now; those of a file can be let go.
    void releasePixels();
    /// Pixels that were read in the background.
    void supply(Pixels pixels);
    /// Only of a large file, and from when its pixels were first read.
    const std::optional<std::vector<Patch>>& patches() const { return mPatches; }
    const std::filesystem::path& file() const { return mFile; }
    /// Counts the calls of `write`.
    int version() const { return mVersion; }
    /// What the renderer keeps for this texture; ends with it.
    std::shared_ptr<void> onCard;

private:
    std::filesystem::path mFile;
    Size mSize;
    TextureFormat mFormat = TextureFormat::Rgba8888;
    Pixels mPixels;
    std::optional<std::vector<Patch>> mPatches;
    bool mBroken = false;
    int mVersion = 0;
};

/// The size of a PNG or JPG file, from its first bytes; nothing when it is neither.
Size pictureSize(const std::filesystem::path& file);
/// The whole file; empty, and a line in the log, when it is broken.
Pixels readPicture(const std::filesystem::path& file);
/// False when the file can't be written.
bool writePicture(const std::filesystem::path& file, const Pixels& pixels);

/// All pictures by path. A path that names nothing gives no texture and one line in the log.
class TextureCache {
public:
    TextureCache();
    ~TextureCache();

    /// The picture under `path`; none when missing or broken.
    std::shared_ptr<Texture> get(const std::string& path);
    /// Reads the pixels in the background and then calls `done` on the game thread, in the order
    /// asked and whatever came of it. Gives what `get` gives; whoever holds it keeps the pixels.
    std::shared_ptr<Texture> preload(const std::string& path, std::function<void()> done = {});
    /// Drops every texture that nobody uses.
    void purge();
    void remove(const std::string& path);
    std::size_t count() const { return mTextures.size(); }
    /// Every picture is read anew when it is next asked for. Those that are shown stay as they are.
    void clear() { mTextures.clear(); }

    TextureFormat format() const { return mFormat; }
    void setFormat(TextureFormat format) { mFormat = format; }

private:
    friend class TextureFormatScope;

    std::unordered_map<std::string, std::shared_ptr<Texture>> mTextures;
    TextureFormat mFormat = TextureFormat::Rgba8888;
    TextureFormat mFormatBefore = TextureFormat::Rgba8888;
    int mBrackets = 0;
    std::unique_ptr<Worker> mWorker;
};

/// New textures get all 32 bits a pixel while one of these stands. They nest: only the outermost
/// saves the format and puts it back, also when an error passes through.
class TextureFormatScope {
public:
    TextureFormatScope();
    ~TextureFormatScope();
    TextureFormatScope(const TextureFormatScope&) = delete;
    TextureFormatScope& operator=(const TextureFormatScope&) = delete;
};

}  // namespace engine

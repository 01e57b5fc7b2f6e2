#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

#include "engine/draw/Texture.h"

namespace engine {

class Worker;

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
    /// What `get` would leave to be read later; none when it would read at once. For other threads,
    /// which may not hold a texture.
    static std::optional<Texture::Supply> readAhead(const std::string& path);
    /// Drops every texture that nobody uses.
    void purge();
    void remove(const std::string& path);
    std::size_t count() const { return mTextures.size(); }
    /// Every picture is read anew when it is next asked for. Those that are shown stay as they are.
    void clear() { mTextures.clear(); }

    /// Until a window says so, nothing is going to be drawn, and nobody needs pixels.
    void beginReadingAhead() { mReadsAhead = true; }
    bool readsAhead() const { return mReadsAhead; }

    TextureFormat format() const { return mFormat; }
    void setFormat(TextureFormat format) { mFormat = format; }

private:
    friend class TextureFormatScope;

    std::unordered_map<std::string, std::shared_ptr<Texture>> mTextures;
    TextureFormat mFormat = TextureFormat::Rgba8888;
    TextureFormat mFormatBefore = TextureFormat::Rgba8888;
    int mBrackets = 0;
    bool mReadsAhead = false;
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

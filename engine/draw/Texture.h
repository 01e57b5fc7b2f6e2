#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/base/Geometry.h"

namespace engine {

/// The pixel format that new textures with alpha get.
enum class TextureFormat { Rgba8888, Rgba4444 };

/// A picture ready to be drawn. Its size is known without a window; the pixels go to the graphics
/// card when it is first drawn.
class Texture {
public:
    virtual ~Texture() = default;
    virtual Size size() const = 0;
};

/// All pictures by path. A path that names nothing gives no texture and one line in the log.
class TextureCache {
public:
    TextureCache();
    ~TextureCache();

    /// The picture under `path`, loaded when it is not held yet; none when missing or broken.
    std::shared_ptr<Texture> get(const std::string& path);
    /// Loads in the background and keeps what came until the next purge.
    void preload(const std::string& path);
    /// Drops every texture that nobody uses.
    void purge();
    void remove(const std::string& path);

    TextureFormat format() const { return mFormat; }
    void setFormat(TextureFormat format) { mFormat = format; }

private:
    struct Held;
    std::unordered_map<std::string, std::shared_ptr<Texture>> mTextures;
    TextureFormat mFormat = TextureFormat::Rgba8888;
};

}  // namespace engine

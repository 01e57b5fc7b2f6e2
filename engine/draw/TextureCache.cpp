#include "engine/draw/TextureCache.h"

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/base/Worker.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

namespace engine {

// The director has to outlive the worker that posts to it, so it is made first.
TextureCache::TextureCache() {
    the<Director>();
}

TextureCache::~TextureCache() = default;

std::shared_ptr<Texture> TextureCache::get(const std::string& path) {
    if (path.empty()) return nullptr;
    if (const auto held = mTextures.find(path); held != mTextures.end()) return held->second;
    const auto file = the<Files>().find(path);
    const Size size = file.empty() ? Size{} : pictureSize(file);
    // A downloaded picture is read at once: when it is drawn it is too late to take another.
    Pixels pixels;
    if (!file.empty() && the<Files>().isDownloaded(path)) {
        if (size.width > 0 && !isPictureCutShort(file)) pixels = readPicture(file);
        if (pixels.bytes.empty() && the<Files>().fallBack(path)) return get(path);
    }
    if (size.width == 0) {
        log::complain((file.empty() ? "no such picture: " : "not a picture: ") + path);
        return nullptr;
    }
    // JPG files have no alpha, so the reduced format is not meant for them.
    const auto format = file.extension() == ".png" ? mFormat : TextureFormat::Rgba8888;
    const auto texture = std::make_shared<Texture>(file, size, format);
    if (!pixels.bytes.empty()) texture->supply(Texture::Supply(pixels));
    return mTextures[path] = texture;
}

std::shared_ptr<Texture> TextureCache::preload(const std::string& path,
                                               std::function<void()> done) {
    auto texture = get(path);
    const bool isToRead = mReadsAhead && texture && texture->isUnread();
    if (!mWorker) mWorker = std::make_unique<Worker>();
    mWorker->run(
        [texture, isToRead, done = std::move(done), &director = the<Director>()]() mutable {
            std::shared_ptr<Texture::Supply> read;
            if (isToRead) read = std::make_shared<Texture::Supply>(readPicture(texture->file()));
            // Handed back, so that the texture never ends on this thread.
            director.post([texture = std::move(texture), read, done = std::move(done)] {
                if (read && texture->isUnread()) texture->supply(std::move(*read));
                if (done) done();
            });
        });
    return texture;
}

std::optional<Texture::Supply> TextureCache::readAhead(const std::string& path) {
    const auto file = the<Files>().find(path);
    if (file.empty() || the<Files>().isDownloaded(path)) return std::nullopt;
    return Texture::Supply(readPicture(file));
}

void TextureCache::purge() {
    std::erase_if(mTextures, [](const auto& held) { return held.second.use_count() == 1; });
}

void TextureCache::remove(const std::string& path) {
    mTextures.erase(path);
}

TextureFormatScope::TextureFormatScope() {
    auto& cache = the<TextureCache>();
    if (cache.mBrackets++ > 0) return;
    cache.mFormatBefore = cache.mFormat;
    cache.mFormat = TextureFormat::Rgba8888;
}

TextureFormatScope::~TextureFormatScope() {
    auto& cache = the<TextureCache>();
    if (--cache.mBrackets == 0) cache.mFormat = cache.mFormatBefore;
}

}  // namespace engine

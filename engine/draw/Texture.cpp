#include "engine/draw/Texture.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <fstream>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/base/Worker.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

namespace engine {

namespace {

/// No graphics card that matters takes more, and no picture of the game comes near it.
constexpr int MaxSide = 8192;
/// Smaller pictures are quicker drawn whole than in patches.
constexpr int LeastPatchedPixels = 400 * 300;

int bigEndian(const std::uint8_t* bytes, int count) {
    int value = 0;
    for (int i = 0; i < count; ++i) value = value << 8 | bytes[i];
    return value;
}

Size sizeOfPng(std::istream& in) {
    std::array<std::uint8_t, 24> head{};
    in.read(reinterpret_cast<char*>(head.data()), head.size());
    if (!in || std::memcmp(head.data() + 12, "IHDR", 4) != 0) return {};
    return {static_cast<float>(bigEndian(head.data() + 16, 4)),
            static_cast<float>(bigEndian(head.data() + 20, 4))};
}

/// Walks over the segments up to the one that describes the frame.
Size sizeOfJpg(std::istream& in) {
    in.seekg(2);
    std::array<std::uint8_t, 9> segment{};
    while (in.read(reinterpret_cast<char*>(segment.data()), 4) && segment[0] == 0xFF) {
        const int kind = segment[1];
        const bool describesFrame =
            kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (describesFrame) {
            in.read(reinterpret_cast<char*>(segment.data() + 4), 5);
            if (!in) return {};
            return {static_cast<float>(bigEndian(segment.data() + 7, 2)),
                    static_cast<float>(bigEndian(segment.data() + 5, 2))};
        }
        in.seekg(bigEndian(segment.data() + 2, 2) - 2, std::ios::cur);
    }
    return {};
}

/// Whether the mark that ends a PNG or JPG file is missing. Such a JPG would still be read.
bool isCutShort(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    const std::string_view endMark = in.get() == 0x89 ? "IEND\xAE\x42\x60\x82" : "\xFF\xD9";
    std::string tail(16, '\0');
    in.seekg(-std::ssize(tail), std::ios::end).read(tail.data(), std::ssize(tail));
    return tail.find(endMark) == std::string::npos;
}

void multiplyByAlpha(Pixels& pixels) {
    std::uint8_t* const end = pixels.bytes.data() + pixels.bytes.size();
    for (std::uint8_t* pixel = pixels.bytes.data(); pixel != end; pixel += 4) {
        const unsigned alpha = pixel[3];
        if (alpha == 0) {
            std::fill_n(pixel, 4, 0);
        } else if (alpha < 255) {
            for (int c = 0; c < 3; ++c)
                pixel[c] = static_cast<std::uint8_t>((pixel[c] * alpha + 127) / 255);
        }
    }
}

}  // namespace

Size pictureSize(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    const int first = in.get();
    in.seekg(0);
    const Size size = first == 0x89 ? sizeOfPng(in) : first == 0xFF ? sizeOfJpg(in) : Size{};
    const bool sound =
        size.width >= 1 && size.height >= 1 && size.width <= MaxSide && size.height <= MaxSide;
    return sound ? size : Size{};
}

Pixels readPicture(const std::filesystem::path& file) {
    std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(IMG_Load(file.c_str()),
                                                                 SDL_FreeSurface);
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) {
        log::complain("broken picture: " + file.string());
        return {};
    }
    Pixels pixels{surface->w, surface->h, {}};
    const std::size_t row = static_cast<std::size_t>(surface->w) * 4;
    pixels.bytes.reserve(row * surface->h);
    for (int y = 0; y < surface->h; ++y) {
        const auto* from = static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch;
        pixels.bytes.insert(pixels.bytes.end(), from, from + row);
    }
    multiplyByAlpha(pixels);
    return pixels;
}

bool writePicture(const std::filesystem::path& file, const Pixels& pixels) {
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.bytes.data()),
                                           pixels.width, pixels.height, 32, pixels.width * 4,
                                           SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    if (!surface) return false;
    constexpr int JpgQuality = 70;
    if (file.extension() == ".jpg")
        return IMG_SaveJPG(surface.get(), file.c_str(), JpgQuality) == 0;
    return IMG_SavePNG(surface.get(), file.c_str()) == 0;
}

Texture::Texture(std::filesystem::path file, Size size, TextureFormat format)
    : mFile(std::move(file)), mSize(size), mFormat(format) {}

Texture::Texture(int width, int height)
    : mSize{static_cast<float>(width), static_cast<float>(height)} {
    check(width > 0 && height > 0 && width <= MaxSide && height <= MaxSide, "bad texture size");
    mPixels = {width, height, std::vector<std::uint8_t>(std::size_t{4} * width * height)};
}

void Texture::write(int x, int y, const Pixels& part) {
    check(mFile.empty(), "the pixels of a file are not written to");
    check(x >= 0 && y >= 0 && x + part.width <= mPixels.width &&
              y + part.height <= mPixels.height &&
              part.bytes.size() == std::size_t{4} * part.width * part.height,
          "pixels written outside the texture");
    const std::size_t row = std::size_t{4} * part.width;
    for (int i = 0; i < part.height; ++i)
        std::copy_n(part.bytes.data() + i * row, row,
                    mPixels.bytes.data() + std::size_t{4} * ((y + i) * mPixels.width + x));
    ++mVersion;
}

const Pixels& Texture::pixels() {
    if (mPixels.bytes.empty() && !mFile.empty() && !mBroken) supply(readPicture(mFile));
    return mPixels;
}

void Texture::releasePixels() {
    if (!mFile.empty()) mPixels = {};
}

void Texture::supply(Pixels pixels) {
    // A file that was exchanged since its size was read keeps the place it has on the screen.
    if (pixels.width != mSize.width || pixels.height != mSize.height) pixels = {};
    mBroken = pixels.bytes.empty();
    if (pixels.width * pixels.height >= LeastPatchedPixels) mPatches = patchesOf(pixels);
    mPixels = std::move(pixels);
}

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
        if (size.width > 0 && !isCutShort(file)) pixels = readPicture(file);
        if (pixels.bytes.empty() && the<Files>().fallBack(path)) return get(path);
    }
    if (size.width == 0) {
        log::complain((file.empty() ? "no such picture: " : "not a picture: ") + path);
        return nullptr;
    }
    // JPG files have no alpha, so the reduced format is not meant for them.
    const auto format = file.extension() == ".png" ? mFormat : TextureFormat::Rgba8888;
    const auto texture = std::make_shared<Texture>(file, size, format);
    if (!pixels.bytes.empty()) texture->supply(std::move(pixels));
    return mTextures[path] = texture;
}

std::shared_ptr<Texture> TextureCache::preload(const std::string& path,
                                               std::function<void()> done) {
    const auto texture = get(path);
    const bool isToRead = texture && !texture->onCard;
    if (!mWorker) mWorker = std::make_unique<Worker>();
    mWorker->run(
        [texture, isToRead, done = std::move(done), &director = the<Director>()]() mutable {
            auto pixels = std::make_shared<Pixels>();
            if (isToRead) *pixels = readPicture(texture->file());
            // Handed back, so that the texture never ends on this thread.
            director.post([texture = std::move(texture), isToRead, pixels, done = std::move(done)] {
                if (isToRead && !texture->onCard) texture->supply(std::move(*pixels));
                if (done) done();
            });
        });
    return texture;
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

#include "engine/draw/PictureFile.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <fstream>
#include <memory>

#include "engine/base/Log.h"

namespace engine {

namespace {

/// The first byte of a file.
constexpr int PngMark = 0x89;
constexpr int JpgMark = 0xFF;

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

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

/// A view of `pixels` for the platform.
Surface surfaceOver(const Pixels& pixels) {
    return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.bytes.data()),
                                               pixels.width, pixels.height, 32, pixels.width * 4,
                                               SDL_PIXELFORMAT_RGBA32),
            SDL_FreeSurface};
}

/// Straight into the pixels: fresh memory for a second copy costs more than the decoding.
Pixels readPng(const std::filesystem::path& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    const std::unique_ptr<png_image, void (*)(png_image*)> reading(&image, png_image_free);
    if (!png_image_begin_read_from_file(&image, file.c_str())) return {};
    if (image.width > LongestPictureSide || image.height > LongestPictureSide) return {};
    image.format = PNG_FORMAT_RGBA;
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    Pixels pixels =
        Pixels::transparent(static_cast<int>(image.width), static_cast<int>(image.height));
    if (!png_image_finish_read(&image, nullptr, pixels.bytes.data(), 0, nullptr)) return {};
    multiplyByAlpha(pixels);
    return pixels;
}

Pixels readJpg(const std::filesystem::path& file) {
    const Surface surface(IMG_Load(file.c_str()), SDL_FreeSurface);
    if (!surface) return {};
    Pixels pixels = Pixels::transparent(surface->w, surface->h);
    // Drawn over, since a grey one comes with a palette.
    SDL_BlitSurface(surface.get(), nullptr, surfaceOver(pixels).get(), nullptr);
    return pixels;
}

}  // namespace

Size pictureSize(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    const int first = in.get();
    in.seekg(0);
    const Size size = first == PngMark ? sizeOfPng(in) : first == JpgMark ? sizeOfJpg(in) : Size{};
    const bool sound = size.width >= 1 && size.height >= 1 && size.width <= LongestPictureSide &&
                       size.height <= LongestPictureSide;
    return sound ? size : Size{};
}

bool isPictureCutShort(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    const std::string_view endMark = in.get() == PngMark ? "IEND\xAE\x42\x60\x82" : "\xFF\xD9";
    std::string tail(16, '\0');
    in.seekg(-std::ssize(tail), std::ios::end).read(tail.data(), std::ssize(tail));
    return tail.find(endMark) == std::string::npos;
}

Pixels readPicture(const std::filesystem::path& file) {
    Pixels pixels =
        std::ifstream(file, std::ios::binary).get() == PngMark ? readPng(file) : readJpg(file);
    if (pixels.bytes.empty()) log::complain("broken picture: " + file.string());
    return pixels;
}

bool writePicture(const std::filesystem::path& file, const Pixels& pixels) {
    const Surface surface = surfaceOver(pixels);
    if (!surface) return false;
    constexpr int JpgQuality = 70;
    if (file.extension() == ".jpg")
        return IMG_SaveJPG(surface.get(), file.c_str(), JpgQuality) == 0;
    return IMG_SavePNG(surface.get(), file.c_str()) == 0;
}

}  // namespace engine

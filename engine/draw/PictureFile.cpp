/*
 * Reads and writes picture files and looks into them without decoding. The first byte decides the
 * way: PNG files go through libpng row by row into the final memory, everything else through
 * SDL_image and a blit. Both ways end in rows of four bytes a pixel with colours multiplied by
 * alpha, and a failure ends in empty Pixels. The size and the end mark are read from a few bytes,
 * so neither proves that the rest can be decoded.
 */
#include "engine/draw/PictureFile.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include <algorithm>
#include <array>
#include <csetjmp>
#include <cstdio>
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

// The highest byte comes first: 0, 0, 2, 0 gives 512. Four bytes that start with 0x80 or more come
// out negative, which pictureSize turns into no size.
int bigEndian(const std::uint8_t* bytes, int count) {
    int value = 0;
    for (int i = 0; i < count; ++i) value = value << 8 | bytes[i];
    return value;
}

Size sizeOfPng(std::istream& in) {
    std::array<std::uint8_t, 24> head{};
    in.read(reinterpret_cast<char*>(head.data()), head.size());
    // The signature takes 8 bytes and the chunk's length 4, so its name stands at 12, the width at
    // 16 and the height at 20.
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
        // The three kinds left out lie in the same range but hold no frame size.
        const bool describesFrame =
            kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (describesFrame) {
            in.read(reinterpret_cast<char*>(segment.data() + 4), 5);
            if (!in) return {};
            return {static_cast<float>(bigEndian(segment.data() + 7, 2)),
                    static_cast<float>(bigEndian(segment.data() + 5, 2))};
        }
        // A segment's length counts its own two bytes, which are read already: 16 means that 14
        // more are skipped.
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
            // Adding 127 rounds to the nearest value: 200 at alpha 128 becomes 25727 / 255, which
            // is 100.
            for (int c = 0; c < 3; ++c)
                pixel[c] = static_cast<std::uint8_t>((pixel[c] * alpha + 127) / 255);
        }
    }
}

/// A view of `pixels` for the platform.
Surface surfaceOver(const Pixels& pixels) {
    // The surface borrows the bytes and doesn't copy them, so the pixels must outlive it and keep
    // their size.
    return {SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.bytes.data()),
                                               pixels.width, pixels.height, 32, pixels.width * 4,
                                               SDL_PIXELFORMAT_RGBA32),
            SDL_FreeSurface};
}

/// The library leaves a broken file by a long jump, so nothing in here may need a destructor. Its
/// simpler interface is of no use: that scrambles interlaced files of 16 bits.
bool decodePng(png_structp png, png_infop info, Pixels& pixels) {
    // An error in any later call comes back to this line with a value other than 0. The pixels
    // belong to the caller and may be half filled by then.
    if (setjmp(png_jmpbuf(png)) != 0) return false;
    png_set_user_limits(png, LongestPictureSide, LongestPictureSide);
    png_read_info(png, info);
    png_set_expand(png);
    png_set_strip_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
    const int passes = png_set_interlace_handling(png);
    // Has to follow the conversions above, since the row length asked for below is the one after
    // them.
    png_read_update_info(png, info);
    pixels = Pixels::transparent(static_cast<int>(png_get_image_width(png, info)),
                                 static_cast<int>(png_get_image_height(png, info)));
    const std::size_t row = std::size_t{4} * pixels.width;
    // Rows of another length would be written past their place in the pixels.
    if (png_get_rowbytes(png, info) != row) return false;
    // An interlaced file comes in several passes, each adding pixels to the rows of the one
    // before, so every row is handed over again in each pass.
    for (int pass = 0; pass < passes; ++pass) {
        for (int y = 0; y < pixels.height; ++y) png_read_row(png, &pixels.bytes[y * row], nullptr);
    }
    return true;
}

/// Straight into the pixels: fresh memory for a second copy costs more than the decoding. Colours
/// are taken as they stand, whatever the file says of its gamma.
Pixels readPng(const std::filesystem::path& file) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> in(std::fopen(file.c_str(), "rb"),
                                                             std::fclose);
    if (!in) return {};
    const auto giveUp = [](png_structp png, const char*) { png_longjmp(png, 1); };
    const auto keepQuiet = [](png_structp, const char*) {};
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, giveUp, keepQuiet);
    png_infop info = png_create_info_struct(png);
    png_init_io(png, in.get());
    Pixels pixels;
    // Rows decoded before an error are thrown away, so a broken file never gives half a picture.
    if (info == nullptr || !decodePng(png, info, pixels)) pixels = {};
    png_destroy_read_struct(&png, &info, nullptr);
    multiplyByAlpha(pixels);
    return pixels;
}

Pixels readJpg(const std::filesystem::path& file) {
    const Surface surface(IMG_Load(file.c_str()), SDL_FreeSurface);
    if (!surface) return {};
    // JPG has no alpha, so the blit makes every pixel opaque and nothing has to be multiplied.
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
    // The mark may stand anywhere in the last 16 bytes, so a few stray bytes after it do no harm.
    // In a file shorter than that the seek fails, the tail stays zero and the file counts as cut
    // short.
    in.seekg(-std::ssize(tail), std::ios::end).read(tail.data(), std::ssize(tail));
    return tail.find(endMark) == std::string::npos;
}

Pixels readPicture(const std::filesystem::path& file) {
    // A missing file gives no first byte, goes the JPG way, fails there and is logged like a
    // broken one.
    Pixels pixels =
        std::ifstream(file, std::ios::binary).get() == PngMark ? readPng(file) : readJpg(file);
    if (pixels.bytes.empty()) log::complain("broken picture: " + file.string());
    return pixels;
}

bool writePicture(const std::filesystem::path& file, const Pixels& pixels) {
    const Surface surface = surfaceOver(pixels);
    if (!surface) return false;
    constexpr int JpgQuality = 70;
    // Only this exact lower-case ending gives a JPG; every other name gets PNG data.
    if (file.extension() == ".jpg")
        return IMG_SaveJPG(surface.get(), file.c_str(), JpgQuality) == 0;
    return IMG_SavePNG(surface.get(), file.c_str()) == 0;
}

}  // namespace engine

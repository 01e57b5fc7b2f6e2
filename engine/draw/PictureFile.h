#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "engine/base/Geometry.h"

// Pictures as PNG and JPG files, and as pixels in memory.

namespace engine {

/// No graphics card that matters takes more, and no picture of the game comes near it.
constexpr int LongestPictureSide = 8192;

/// Pixels in memory, row by row from the top-left corner: red, green, blue, alpha, one byte each.
/// The colours are multiplied by alpha already.
struct Pixels {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> bytes;

    static Pixels transparent(int width, int height) {
        return {width, height, std::vector<std::uint8_t>(std::size_t{4} * width * height)};
    }
};

/// The size of a PNG or JPG file, from its first bytes; nothing when it is neither.
Size pictureSize(const std::filesystem::path& file);
/// Whether the mark that ends a PNG or JPG file is missing. Such a JPG would still be read.
bool isPictureCutShort(const std::filesystem::path& file);
/// The whole file; empty, and a line in the log, when it is broken.
Pixels readPicture(const std::filesystem::path& file);
/// False when the file can't be written.
bool writePicture(const std::filesystem::path& file, const Pixels& pixels);

}  // namespace engine

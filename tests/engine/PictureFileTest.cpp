/*
 * Checks that pictures come out of readPicture() as the same RGBA bytes whatever form they were
 * stored in. A writer built directly on libpng makes the PNG forms, and one of its files is also
 * cut short to see that no pixels come back. The remaining tests go through writePicture() and
 * back, with a JPEG and with a PNG that has transparency.
 */
#include <gtest/gtest.h>
#include <png.h>

#include <cstdio>

#include "engine/draw/PictureFile.h"
#include "engine/file/Files.h"
#include "tests/support/TempFolder.h"

namespace engine {
namespace {

/// Downloaded pictures come from any painter's program, in forms that the kitchen never writes.
class PictureFileTest : public testing::Test {
protected:
    // 81 pixels in steps of 3 end at a grey of 240, which still fits into a byte.
    static constexpr int Side = 9;

    // The defaults give 8 bits without interlacing; a gamma of 0 means that none is written into
    // the file.
    struct Form {
        int colours;
        int depth = 8;
        int interlace = PNG_INTERLACE_NONE;
        double gamma = 0;
    };

    /// Opaque, and each pixel of another grey: the first is 0, the next 3.
    void writeGreys(const Form& form) const {
        std::FILE* const out = std::fopen(file.c_str(), "wb");
        png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
        png_infop info = png_create_info_struct(png);
        png_init_io(png, out);
        png_set_IHDR(png, info, Side, Side, form.depth, form.colours, form.interlace, 0, 0);
        std::vector<png_color> palette;
        // Entry n is grey n, so the same byte serves as an index and as a grey. The loop stops at
        // 254 because a byte can't pass 255 and a wider condition would not end.
        for (png_byte grey = 0; grey < 255; ++grey) palette.push_back({grey, grey, grey});
        if (form.colours == PNG_COLOR_TYPE_PALETTE) png_set_PLTE(png, info, palette.data(), 255);
        if (form.gamma > 0) png_set_gAMA(png, info, form.gamma);
        png_write_info(png, info);

        const int alphaBytes = form.colours & PNG_COLOR_MASK_ALPHA ? form.depth / 8 : 0;
        // For RGBA at 16 bits that is 4 * 16 / 8 = 8 bytes less 2 of alpha, which leaves 6.
        const int colourBytes = png_get_channels(png, info) * form.depth / 8 - alphaBytes;
        // Adam7 takes seven passes, and libpng picks the pixels of each pass itself, so every pass
        // is given all rows in full.
        for (int pass = png_set_interlace_handling(png); pass > 0; --pass) {
            for (int y = 0; y < Side; ++y) {
                std::vector<png_byte> row;
                for (int x = 0; x < Side; ++x) {
                    // At 16 bits the byte is written twice, giving 257 times the grey, which comes
                    // back to the same grey at 8 bits.
                    row.insert(row.end(), colourBytes, static_cast<png_byte>(3 * (y * Side + x)));
                    row.insert(row.end(), alphaBytes, 255);
                }
                png_write_row(png, row.data());
            }
        }
        png_write_end(png, info);
        png_destroy_write_struct(&png, &info);
        std::fclose(out);
    }

    TempFolder folder;
    std::filesystem::path file = folder / "greys.png";
};

TEST_F(PictureFileTest, EveryFormOfAPngGivesTheSamePixels) {
    std::vector<std::uint8_t> greys;
    for (std::uint8_t grey = 0; grey < 3 * Side * Side; grey += 3) {
        greys.insert(greys.end(), {grey, grey, grey, 255});
    }
    // The RGB form carries a gamma of 1.0, and its bytes are expected unchanged all the same.
    const Form forms[] = {{PNG_COLOR_TYPE_GRAY},
                          {PNG_COLOR_TYPE_GRAY_ALPHA, 16},
                          {PNG_COLOR_TYPE_PALETTE, 8, PNG_INTERLACE_ADAM7},
                          {PNG_COLOR_TYPE_RGB, 8, PNG_INTERLACE_NONE, 1.0},
                          {PNG_COLOR_TYPE_RGBA, 16, PNG_INTERLACE_ADAM7}};
    for (const Form& form : forms) {
        writeGreys(form);
        EXPECT_TRUE(readPicture(file).bytes == greys) << "colour type " << form.colours;
    }
}

TEST_F(PictureFileTest, APngThatEndsBeforeItsLastPixelGivesNone) {
    writeGreys({PNG_COLOR_TYPE_RGBA});
    const std::string whole = readWhole(file);
    // 4 bytes end within the signature of 8, and 30 within the header chunk, which reaches to byte
    // 33.
    for (const std::size_t kept : {std::size_t{4}, std::size_t{30}, whole.size() / 2}) {
        folder.write("greys.png", whole.substr(0, kept));
        EXPECT_TRUE(readPicture(file).bytes.empty()) << kept;
    }
}

TEST_F(PictureFileTest, APhotographKeepsItsSizeAndItsColours) {
    Pixels red = Pixels::transparent(40, 24);
    for (std::size_t i = 0; i < red.bytes.size(); i += 4) {
        red.bytes[i] = 200;
        red.bytes[i + 3] = 255;
    }
    const auto photograph = folder / "red.jpg";
    ASSERT_TRUE(writePicture(photograph, red));
    EXPECT_EQ(pictureSize(photograph), (Size{40, 24}));
    // JPEG loses a little, so the red may be off by up to 5.
    EXPECT_NEAR(readPicture(photograph).bytes.at(0), 200, 5);
}

TEST_F(PictureFileTest, WhatIsHalfTransparentHasHalfOfItsColour) {
    ASSERT_TRUE(writePicture(file, {2, 1, {200, 100, 0, 128, 200, 100, 0, 0}}));
    // The colour is read multiplied by its alpha: 200 * 128 / 255 is about 100 and 100 gives 50.
    // With an alpha of 0 nothing of the colour is left.
    EXPECT_EQ(readPicture(file).bytes, (std::vector<std::uint8_t>{100, 50, 0, 128, 0, 0, 0, 0}));
}

}  // namespace
}  // namespace engine

/*
 * Turns characters into white pictures on shared texture pages and tells how wide they are. A
 * look-up in a Set renders a missing glyph: character finds the font and index, render draws,
 * strokes and blurs the outline, and place packs the pixels into the last page. Measures are kept
 * as shares of the font size, apart from the pictures, so a new density drops only Sets and pages.
 * Those two go together, because glyphs refer to pages by number.
 */
#include "engine/text/Glyphs.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/file/Files.h"

namespace engine {
namespace {

// Small enough to lie on one sheet with the pictures, which are then drawn in one call with the
// text.
constexpr int PageSize = 510;
constexpr std::size_t MostPages = 32;
constexpr float FinestDensity = 4;
// Larger glyphs fit on no page.
constexpr float LargestSize = PageSize;
constexpr float WidestEdge = 50;

// What is no number counts as 0.
float within(float value, float most) {
    // Every comparison with NaN is false, so it ends up at 0 just as negative values do.
    return value > 0 ? std::min(value, most) : 0;
}

// A collection holds the same font for several regions; the simplified Chinese one names itself so.
FT_Face openFont(FT_Library library, const std::string& name) {
    if (!Services::has<Files>()) return nullptr;
    for (const char* ending : {".ttc", ".otf", ".ttf"}) {
        const std::string path = "res/font/" + name + ending;
        const auto file = the<Files>().find(path);
        if (file.empty()) continue;
        FT_Face first = nullptr;
        if (FT_New_Face(library, file.c_str(), 0, &first) != 0) {
            // When fallBack says yes the whole search starts over, since find may now lead to
            // another file.
            if (the<Files>().fallBack(path)) return openFont(library, name);
            continue;
        }
        // The first face stays open during the search, as it is the answer when no family name
        // fits. Each other face is closed again unless it is the one returned.
        for (FT_Long i = 0; i < first->num_faces; ++i) {
            FT_Face face = nullptr;
            if (FT_New_Face(library, file.c_str(), i, &face) != 0) continue;
            // FreeType may leave the family name null, which a string_view can't be made from.
            const std::string_view family = face->family_name ? face->family_name : "";
            if (family.ends_with(" SC") || family.ends_with(" CN")) {
                FT_Done_Face(first);
                return face;
            }
            FT_Done_Face(face);
        }
        return first;
    }
    log::complain("there is no readable font res/font/" + name);
    return nullptr;
}

bool isEmpty(FT_Face font, unsigned index) {
    // Unscaled loading needs no size to be set on the font. A glyph that fails to load does not
    // count as empty.
    return FT_Load_Glyph(font, index, FT_LOAD_NO_SCALE) == 0 && font->glyph->outline.n_points == 0;
}

// The coverage goes into all four bytes, which is white already multiplied by its alpha: 128
// becomes 128, 128, 128, 128. The margin stays at the zeros that resize fills in.
Pixels whitePixels(const FT_Bitmap& bitmap, int margin) {
    Pixels pixels;
    pixels.width = static_cast<int>(bitmap.width) + 2 * margin;
    pixels.height = static_cast<int>(bitmap.rows) + 2 * margin;
    pixels.bytes.resize(static_cast<std::size_t>(pixels.width) * pixels.height * 4);
    for (unsigned y = 0; y < bitmap.rows; ++y) {
        // Rows are pitch bytes apart, which may be more than the width.
        const std::uint8_t* from = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
        std::uint8_t* to = &pixels.bytes[((y + margin) * pixels.width + margin) * 4];
        for (unsigned x = 0; x < bitmap.width; ++x, to += 4) std::fill_n(to, 4, from[x]);
    }
    return pixels;
}

// Turns what is there black and lays the glyph in white on it, `left` and `top` pixels further in.
void layOnBlack(Pixels& below, const FT_Bitmap& glyph, int left, int top) {
    // Only the colours are cleared; the alpha keeps the shape of the edge.
    for (std::size_t i = 0; i < below.bytes.size(); i += 4) std::fill_n(&below.bytes[i], 3, 0);
    for (int y = 0; y < static_cast<int>(glyph.rows); ++y) {
        for (int x = 0; x < static_cast<int>(glyph.width); ++x) {
            const int column = x + left, row = y + top;
            // The inner glyph may reach beyond the picture below, and those pixels are left out.
            if (column < 0 || row < 0 || column >= below.width || row >= below.height) continue;
            const int white = glyph.buffer[static_cast<std::ptrdiff_t>(y) * glyph.pitch + x];
            std::uint8_t* pixel = &below.bytes[(row * below.width + column) * 4];
            std::fill_n(pixel, 3, static_cast<std::uint8_t>(white));
            // The usual rule for laying one thing over another: a white of 100 on an alpha of 51
            // gives 100 + 51 * 155 / 255 = 131.
            pixel[3] = static_cast<std::uint8_t>(white + pixel[3] * (255 - white) / 255);
        }
    }
}

/// A glyph's outline and, once drawn, its pixels. Nothing when FreeType could not make it.
class Shape {
public:
    // FT_Get_Glyph makes a copy, so the slot keeps the plain outline and a second Shape can be
    // made from it after the first was stroked.
    explicit Shape(FT_GlyphSlot slot) { FT_Get_Glyph(slot, &mGlyph); }
    ~Shape() {
        if (mGlyph) FT_Done_Glyph(mGlyph);
    }
    Shape(const Shape&) = delete;
    Shape& operator=(const Shape&) = delete;

    void grow(FT_Stroker stroker, float pixels) {
        if (!mGlyph) return;
        // FreeType counts in 64ths of a pixel, so 1.5 pixels are passed as 96.
        FT_Stroker_Set(stroker, std::lround(pixels * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border and puts it in the place of the old outline, which is freed.
        FT_Glyph_StrokeBorder(&mGlyph, stroker, false, true);
    }
    // Swaps the outline for its bitmap, so grow has to come before. The result belongs to the
    // Shape and is gone with it; a glyph without pixels, such as a blank, gives null.
    FT_BitmapGlyph draw() {
        if (!mGlyph || FT_Glyph_To_Bitmap(&mGlyph, FT_RENDER_MODE_NORMAL, nullptr, true) != 0)
            return nullptr;
        const auto bitmap = reinterpret_cast<FT_BitmapGlyph>(mGlyph);
        return bitmap->bitmap.width > 0 && bitmap->bitmap.rows > 0 ? bitmap : nullptr;
    }

private:
    FT_Glyph mGlyph = nullptr;
};

// Averages along one line of pixels, `step` bytes apart. Two passes come close to a soft round
// blur.
void blurLine(std::uint8_t* line, int count, int step, int radius, std::vector<int>& before) {
    // Running sums, so that each mean costs one subtraction whatever the radius. They are complete
    // before the first write, which lets the line be changed in place. Reading one byte of each
    // pixel is enough, as all four are equal.
    before.assign(count + 1, 0);
    for (int i = 0; i < count; ++i) before[i + 1] = before[i] + line[i * step];
    for (int i = 0; i < count; ++i) {
        const int from = std::max(0, i - radius), to = std::min(count, i + radius + 1);
        const int mean = (before[to] - before[from]) / (2 * radius + 1);
        std::fill_n(line + i * step, 4, static_cast<std::uint8_t>(mean));
    }
}

// Each pass spreads a pixel by the radius in both directions, so two passes need a margin of twice
// the radius.
void blur(Pixels& pixels, int radius) {
    std::vector<int> sums;
    const int row = pixels.width * 4;
    for (int pass = 0; pass < 2; ++pass) {
        for (int y = 0; y < pixels.height; ++y)
            blurLine(&pixels.bytes[y * row], pixels.width, 4, radius, sums);
        for (int x = 0; x < pixels.width; ++x)
            blurLine(&pixels.bytes[x * 4], pixels.height, row, radius, sums);
    }
}

}  // namespace

struct Glyphs::Library {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;

    Library() {
        if (FT_Init_FreeType(&library) == 0) FT_Stroker_New(library, &stroker);
    }
    /// By the number of its Face. Opened when it is first asked for; none when it can't be.
    FT_Face font(int number) {
        auto& font = mFonts[number];
        // A font that can't be opened is stored as null too, and the optional then counts as set:
        // the files are searched and the complaint is made once, not for each character.
        if (!font && library) font = openFont(library, number == 0 ? "text" : "title");
        return font.value_or(nullptr);
    }
    ~Library() {
        // The stroker lives in the library's memory and has to go first. The faces need no call of
        // their own, as FT_Done_FreeType closes them.
        if (stroker) FT_Stroker_Done(stroker);
        if (library) FT_Done_FreeType(library);
    }

private:
    std::array<std::optional<FT_Face>, 2> mFonts;
};

struct Glyphs::Page {
    std::shared_ptr<Texture> texture = std::make_shared<Texture>(PageSize, PageSize);
    int x = 0;
    int y = 0;
    int rowHeight = 0;

    // Fills the page in rows from left to right, each as high as its highest glyph. At x = 500 a
    // width of 20 would end at 520, so it begins a new row. Asking already moves the place on, so
    // the glyph must be written right after a yes.
    bool takes(int width, int height) {
        if (x + width > PageSize) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        return y + height <= PageSize;
    }
};

Glyphs::Glyphs() : mLibrary(std::make_unique<Library>()) {}
Glyphs::~Glyphs() = default;

const Glyphs::Character& Glyphs::character(Face face, char32_t character) {
    auto& known = mCharacters[static_cast<int>(face)];
    const auto found = known.find(character);
    if (found != known.end()) return found->second;

    // Phones put it behind signs such as U+2665, to ask for the coloured ones.
    constexpr char32_t ColourMark = 0xFE0F;
    Character made;
    if (character >= 0x20 && character != ColourMark) {
        // What the title font lacks comes from the text font; what both lack shows as an empty box.
        const int wanted = static_cast<int>(face), other = 1 - wanted;
        for (const int font : {wanted, other}) {
            FT_Face source = made.index == 0 ? mLibrary->font(font) : nullptr;
            if (source == nullptr) continue;
            made.index = FT_Get_Char_Index(source, character);
            // Among the signs the text font has some that are empty.
            if (character >= 0x2100 && character < 0x3000 && isEmpty(source, made.index))
                made.index = 0;
            // The first font that opens is kept with index 0, the empty box, until one that has
            // the character takes its place.
            if (made.index != 0 || made.font < 0) made.font = font;
        }
        // A guess for when no font can tell: a full size for Chinese and the like, about half for
        // others. At size 20 that is 20 or 11.
        made.advance = character >= 0x2E80 ? 1.0f : 0.55f;
        FT_Fixed units = 0;
        if (made.font >= 0) {
            FT_Face source = mLibrary->font(made.font);
            // Fonts without scalable outlines may have 0 here, which must not be divided by.
            if (source->units_per_EM != 0 &&
                FT_Get_Advance(source, made.index, FT_LOAD_NO_SCALE, &units) == 0) {
                made.advance = static_cast<float>(units) / source->units_per_EM;
            }
        }
    }
    return known.emplace(character, made).first->second;
}

bool Glyphs::has(char32_t character) {
    const Character& known = this->character(Face::Text, character);
    // character has tried both fonts by now. What belongs to no font, such as a control character,
    // is not drawn and so lacks nothing.
    return known.font < 0 || known.index != 0;
}

float Glyphs::advance(Face face, float size, char32_t character) {
    // Rounded in design units and without the density, so a line breaks at the same place on every
    // screen.
    return std::round(this->character(face, character).advance * size);
}

Glyph Glyphs::render(const GlyphStyle& style, char32_t character) {
    Glyph made;
    const Character& source = this->character(style.face, character);
    if (source.font < 0) return made;
    FT_Face font = mLibrary->font(source.font);
    // At 72 dots per inch a point is a pixel: size 20 at density 2 is 40 pixels, passed as 2560.
    if (FT_Set_Char_Size(font, 0, std::lround(style.size * mDensity * 64), 72, 72) != 0 ||
        FT_Load_Glyph(font, source.index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) {
        return made;
    }
    const GlyphEdge& edge = style.edge;
    Shape shape(font->glyph);
    if (edge.outline > 0) shape.grow(mLibrary->stroker, edge.outline * mDensity);
    const FT_BitmapGlyph drawn = shape.draw();
    if (!drawn) return made;

    // A blur of 4 at density 2 is 8 pixels, so the radius is 4 and the margin 8.
    const int radius = static_cast<int>(std::lround(edge.blur * mDensity / 2));
    const int margin = 2 * radius;
    Pixels picture = whitePixels(drawn->bitmap, margin);
    if (radius > 0) blur(picture, radius);
    if (edge.black) {
        Shape inner(font->glyph);
        if (const FT_BitmapGlyph top = inner.draw()) {
            // Both bitmaps are measured from the same origin, left to the right and top upwards.
            // With edges at -1 and 2 and a margin of 8, the inner glyph begins 11 pixels in.
            layOnBlack(picture, top->bitmap, top->left - drawn->left + margin,
                       drawn->top - top->top + margin);
        }
    }
    // Back from pixels to design units, with the lower edge measured from the baseline: a top of
    // 30 and a height of 40 without margin reach down to -10 pixels, or -5 at density 2.
    made.box = {(drawn->left - margin) / mDensity,
                (drawn->top + margin - picture.height) / mDensity, picture.width / mDensity,
                picture.height / mDensity};
    place(made, picture);
    return made;
}

void Glyphs::place(Glyph& glyph, const Pixels& picture) {
    // A pixel of air, so that no glyph bleeds into its neighbour when it is drawn between pixels.
    const int width = picture.width + 1, height = picture.height + 1;
    // Too large for an empty page as well. The glyph keeps its box but gets no page.
    if (width > PageSize || height > PageSize) return;
    // Only the last page is asked; gaps in earlier ones stay empty.
    if (mPages.empty() || !mPages.back()->takes(width, height))
        mPages.push_back(std::make_unique<Page>());
    Page& page = *mPages.back();
    page.texture->write(page.x, page.y, picture);
    glyph.page = static_cast<int>(mPages.size()) - 1;
    glyph.part = {static_cast<float>(page.x), static_cast<float>(page.y),
                  static_cast<float>(picture.width), static_cast<float>(picture.height)};
    page.x += width;
    page.rowHeight = std::max(page.rowHeight, height);
}

const Glyph& Glyphs::Set::operator[](char32_t character) {
    const auto found = mGlyphs.find(character);
    if (found != mGlyphs.end()) return found->second;
    return mGlyphs.emplace(character, mOwner->render(mStyle, character)).first->second;
}

Glyphs::Set& Glyphs::set(GlyphStyle style) {
    // Limited before the search, so that sizes of 600 and 700 share the set for 510.
    style.size = within(style.size, LargestSize);
    style.edge.outline = within(style.edge.outline, WidestEdge);
    style.edge.blur = within(style.edge.blur, WidestEdge);
    // Has to come before the search, as it destroys all Sets. A reference from an earlier call may
    // therefore end here.
    if (mPages.size() > MostPages) forget();
    for (const auto& set : mSets) {
        if (set->mStyle == style) return *set;
    }
    mSets.push_back(std::make_unique<Set>());
    mSets.back()->mOwner = this;
    mSets.back()->mStyle = style;
    return *mSets.back();
}

const std::shared_ptr<Texture>& Glyphs::page(int index) const {
    // The index must come from a glyph placed since the last forget; it is not checked.
    return mPages[index]->texture;
}

void Glyphs::setDensity(float pixelsPerUnit) {
    const float density = std::clamp(pixelsPerUnit, 0.25f, FinestDensity);
    if (density == mDensity) return;
    // The known characters stay, since their advances are shares of the size and hold at any
    // density.
    mDensity = density;
    ++mVersion;
    forget();
}

void Glyphs::openFontsAnew() {
    mLibrary = std::make_unique<Library>();
    // Font numbers and glyph indexes in here belong to the faces that were just closed.
    for (auto& known : mCharacters) known.clear();
    ++mVersion;
    forget();
}

void Glyphs::forget() {
    mSets.clear();
    mPages.clear();
}

}  // namespace engine

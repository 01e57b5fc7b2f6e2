#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/draw/Texture.h"
#include "engine/text/Font.h"

namespace engine {

/// What is drawn round a glyph.
struct GlyphEdge {
    /// How far the whole shape is grown.
    float outline = 0;
    float blur = 0;
    /// The glyph stands on its outline, which stays black whatever colour the text gets. So the
    /// usual outlined text is drawn in one go.
    bool black = false;

    bool operator==(const GlyphEdge&) const = default;
};

/// What the picture of a glyph depends on. Colour is not among it, so that one picture serves all.
struct GlyphStyle {
    Face face = Face::Text;
    float size = 20;
    GlyphEdge edge;

    bool operator==(const GlyphStyle&) const = default;
};

/// A character's picture.
struct Glyph {
    /// Into `Glyphs::page`; none for what draws nothing.
    int page = -1;
    /// In pixels of the page.
    Rect part;
    /// In design units, counted from the pen on the base line.
    Rect box;
};

/// Measures characters and keeps their pictures. All styles share the same few pages, so that a
/// window full of text in different sizes is drawn in one go. When the pages are full, the pictures
/// are forgotten and made anew as they are needed; texts that still show old ones keep their page.
/// Measuring works without a window and without fonts, then with plausible widths.
class Glyphs {
public:
    Glyphs();
    ~Glyphs();

    /// Whether a font has a picture of it. Without fonts nobody knows, and nothing is missing.
    bool has(char32_t character);
    /// How far the pen moves behind `character`, in whole design units.
    float advance(Face face, float size, char32_t character);

    /// The pictures of one style.
    class Set {
    public:
        const Glyph& operator[](char32_t character);

    private:
        friend class Glyphs;
        Glyphs* mOwner = nullptr;
        GlyphStyle mStyle;
        std::unordered_map<char32_t, Glyph> mGlyphs;
    };
    /// Valid until the next call. Senseless sizes are brought into bounds.
    Set& set(GlyphStyle style);
    const std::shared_ptr<Texture>& page(int index) const;

    /// Changes when texts have to be drawn anew, finer or coarser than before.
    int version() const { return mVersion; }

    float density() const { return mDensity; }
    void setDensity(float pixelsPerUnit);
    /// The font files have changed.
    void openFontsAnew();

private:
    struct Library;
    struct Page;
    /// Where a character comes from and how wide it is, in parts of the font size.
    struct Character {
        int font = -1;
        unsigned index = 0;
        float advance = 0;
    };

    const Character& character(Face face, char32_t character);
    Glyph render(const GlyphStyle& style, char32_t character);
    void place(Glyph& glyph, const Pixels& picture);
    void forget();

    std::unique_ptr<Library> mLibrary;
    std::array<std::unordered_map<char32_t, Character>, 2> mCharacters;
    std::vector<std::unique_ptr<Set>> mSets;
    std::vector<std::unique_ptr<Page>> mPages;
    int mVersion = 0;
    float mDensity = 1;
};

}  // namespace engine

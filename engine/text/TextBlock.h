#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Renderer.h"
#include "engine/text/Glyphs.h"

namespace engine {

enum class HorizontalAlign { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

/// Text cut into lines, measured, and ready to be drawn in any colour. What labels and rich texts
/// are made of. Its memory is used again when the text changes, and nothing is worked out twice
/// while it stays the same.
class TextBlock {
public:
    /// Breaks at "\n" and, unless `width` is 0, where a line would get wider. Lines are aligned
    /// within `width` when the text has to fill it, else within the widest of them.
    void layOut(std::string_view text, Face face, float size, float width = 0,
                HorizontalAlign align = HorizontalAlign::Left, bool fills = false);
    void layOut(std::u32string_view characters, Face face, float size, float width = 0,
                HorizontalAlign align = HorizontalAlign::Left, bool fills = false);
    /// What the text takes: the widest line and all lines together.
    Size size() const { return mSize; }

    /// With the lower-left corner at `place`.
    void draw(Renderer& renderer, Point place, Color color, float opacity,
              const GlyphEdge& edge = {});

private:
    struct Placed {
        char32_t character;
        Point pen;
    };
    struct Part {
        std::shared_ptr<Texture> page;
        std::vector<Renderer::Corner> corners;
    };
    struct Mesh {
        GlyphEdge edge;
        int version = -1;
        std::vector<Part> parts;
    };
    void build(Mesh& mesh) const;

    Face mFace = Face::Text;
    float mFontSize = 20;
    Size mSize;
    std::u32string mCharacters;
    std::vector<Placed> mPlaced;
    std::vector<Mesh> mMeshes;
};

/// Where the line that begins at `from` ends: at the end, at a "\n", or at the last good place
/// before it gets wider than `width`. Chinese characters part anywhere except before closing and
/// behind opening punctuation; words only when they fill a line by themselves. Gives `from` when
/// nothing fits and `alone` is false: the line holds something else already.
std::size_t findLineEnd(std::u32string_view characters, std::size_t from, Face face, float size,
                        float width, bool alone);
/// Where the next line begins: blanks and the "\n" at the break are not shown.
std::size_t skipBreak(std::u32string_view characters, std::size_t end);

}  // namespace engine

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Renderer.h"
#include "engine/text/Glyphs.h"

namespace engine {

enum class HorizontalAlign { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

/// How much of the room that a text leaves free lies to its left, or below it: 0 to 1.
float shareBefore(HorizontalAlign align);
float shareBefore(VerticalAlign align);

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
    /// Whether it is somewhere else than in the last picture.
    bool moves(Point place);

    Face mFace = Face::Text;
    float mFontSize = 20;
    Size mSize;
    std::u32string mCharacters;
    std::vector<Placed> mPlaced;
    std::vector<Mesh> mMeshes;
    std::int64_t mStep = 0;
    Point mPlace;
    bool mMoves = false;
};

}  // namespace engine

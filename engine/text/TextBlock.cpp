/*
 * Turns text into placed characters and those into triangles, two stages that are kept separately.
 * Laying out breaks the lines, stores a pen position for what is not a blank, and marks the meshes
 * as outdated. Drawing looks for the mesh with the wanted edge, adds it if there is none, and
 * builds it when its version differs from that of the glyph cache. Colour, opacity and place go
 * into the renderer's state at that moment, so a change of them rebuilds nothing.
 */
#include "engine/text/TextBlock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Services.h"
#include "engine/scene/Director.h"
#include "engine/text/LineBreaks.h"
#include "engine/text/Utf8.h"

namespace engine {

namespace {

/// Less is the rounding of whoever runs in the middle of a picture that goes with him.
constexpr float LeastMove = 0.01f;
/// Between two pictures on a slow device.
constexpr int MostSteps = 4;

}  // namespace

float shareBefore(HorizontalAlign align) {
    if (align == HorizontalAlign::Center) return 0.5f;
    return align == HorizontalAlign::Left ? 0 : 1;
}

// Counted from below, because y grows upwards: with Top all free room lies under the text, which
// gives 1.
float shareBefore(VerticalAlign align) {
    if (align == VerticalAlign::Center) return 0.5f;
    return align == VerticalAlign::Bottom ? 0 : 1;
}

void TextBlock::layOut(std::string_view text, Face face, float size, float width,
                       HorizontalAlign align, bool fills) {
    decodeUtf8(text, mCharacters);
    layOut(std::u32string_view(mCharacters), face, size, width, align, fills);
}

void TextBlock::layOut(std::u32string_view characters, Face face, float size, float width,
                       HorizontalAlign align, bool fills) {
    Glyphs& glyphs = the<Glyphs>();
    mFace = face;
    mFontSize = size;
    mPlaced.clear();
    // The meshes stay with their edges and buffers. Spoiling the version makes the next draw with
    // that edge build them from the new places.
    for (Mesh& mesh : mMeshes) mesh.version = -1;

    struct Line {
        std::size_t first;
        float width;
    };
    // Cleared but not freed between calls, so that the records of lines need no new memory once it
    // has grown; one list per thread keeps threads apart.
    static thread_local std::vector<Line> lines;
    lines.clear();

    const float height = lineHeight(size);
    float widest = 0;
    // The base line lies so that Chinese characters stand in the middle of their line.
    float y = -height + std::round(size * 0.25f);
    for (std::size_t at = 0;;) {
        const std::size_t end = findLineEnd(characters, at, face, size, width, true);
        // An empty text still makes one line, and a text that ends with "\n" gets an empty line
        // after it, because the search then begins at the very end.
        const bool last = end >= characters.size();
        const std::size_t next = last ? end : skipBreak(characters, end);
        float x = 0, shown = 0;
        lines.push_back({mPlaced.size(), 0});
        for (std::size_t i = at; i < end; ++i) {
            const char32_t c = characters[i];
            if (c != ' ') mPlaced.push_back({c, {x, y}});
            x += glyphs.advance(face, size, c);
            // Blanks at the end of a broken line do not count towards its width, else centred and
            // right-aligned lines would stand too far left. In the last line they do count.
            if (c != ' ' || last) shown = x;
        }
        lines.back().width = shown;
        widest = std::max(widest, shown);
        if (last) break;
        at = next;
        y -= height;
    }

    mSize = {widest, height * lines.size()};
    const float room = fills ? width : widest;
    const float part = shareBefore(align);
    for (std::size_t l = 0; l < lines.size(); ++l) {
        const std::size_t end = l + 1 < lines.size() ? lines[l + 1].first : mPlaced.size();
        // Rounded down to whole units: a centred line of 71 in a room of 100 moves by 14, not
        // 14.5.
        const float shift = std::floor((room - lines[l].width) * part);
        for (std::size_t i = lines[l].first; i < end; ++i) {
            mPlaced[i].pen.x += shift;
            // Until here y ran downwards from 0 at the top edge. Adding the full height puts the
            // lower-left corner at the origin: at size 20 the base line of the last line ends up
            // at 5, that of the line above it one line height higher.
            mPlaced[i].pen.y += mSize.height;
        }
    }
}

void TextBlock::build(Mesh& mesh) const {
    Glyphs& glyphs = the<Glyphs>();
    Glyphs::Set& set = glyphs.set({mFace, mFontSize, mesh.edge});
    // Parts are emptied rather than dropped, to use their memory again. Those that get no corners
    // this time go at the end, and with them their hold on the texture.
    for (Part& part : mesh.parts) part.corners.clear();
    Part* part = nullptr;
    int page = -1;
    for (const Placed& placed : mPlaced) {
        const Glyph& glyph = set[placed.character];
        if (glyph.page < 0) continue;
        // The search runs only when the page changes from one glyph to the next. Characters that
        // alternate between two pages are still gathered into one part for each.
        if (glyph.page != page) {
            page = glyph.page;
            const auto& texture = glyphs.page(page);
            const auto found = std::find_if(mesh.parts.begin(), mesh.parts.end(),
                                            [&](const Part& p) { return p.page == texture; });
            part =
                found != mesh.parts.end() ? &*found : &mesh.parts.emplace_back(Part{texture, {}});
        }
        const Rect& box = glyph.box;
        const Rect& from = glyph.part;
        const float left = placed.pen.x + box.x, right = left + box.width;
        const float bottom = placed.pen.y + box.y, top = bottom + box.height;
        // The page counts y downwards, the text upwards, so the lower corners take the larger y of
        // the picture. The two triangles share the diagonal from a to c.
        const Renderer::Corner a{{left, bottom}, {from.x, from.y + from.height}};
        const Renderer::Corner b{{right, bottom}, {from.x + from.width, from.y + from.height}};
        const Renderer::Corner c{{right, top}, {from.x + from.width, from.y}};
        const Renderer::Corner d{{left, top}, {from.x, from.y}};
        part->corners.insert(part->corners.end(), {a, b, c, a, c, d});
    }
    std::erase_if(mesh.parts, [](const Part& p) { return p.corners.empty(); });
    mesh.version = glyphs.version();
}

bool TextBlock::moves(Point place) {
    const std::int64_t now = the<Director>().stepCount();
    const std::int64_t steps = now - std::exchange(mStep, now);
    // Further draws in the same step get the answer of the first. After more than `MostSteps`
    // steps without a draw the old place tells nothing about a movement, and the text counts as
    // resting.
    if (steps == 0) return mMoves;
    const Point way = place - std::exchange(mPlace, place);
    return mMoves = steps <= MostSteps && std::abs(way.x) + std::abs(way.y) > LeastMove;
}

void TextBlock::draw(Renderer& renderer, Point place, Color color, float opacity,
                     const GlyphEdge& edge) {
    if (mPlaced.empty() || opacity <= 0) return;
    auto mesh =
        std::find_if(mMeshes.begin(), mMeshes.end(), [&](const Mesh& m) { return m.edge == edge; });
    if (mesh == mMeshes.end()) mesh = mMeshes.insert(mesh, Mesh{edge, -1, {}});
    const Glyphs& glyphs = the<Glyphs>();
    if (mesh->version != glyphs.version()) build(*mesh);

    const Renderer::State before = renderer.state();
    // The offset that the renderer brings along is watched, not `place`, so that draws of this
    // block at several places within one step agree.
    const bool isMoving = moves({before.transform.tx, before.transform.ty});
    Renderer::State state = before;
    state.transform = state.transform * Transform{1, 0, 0, 1, place.x, place.y};
    // Upright text of its own size stands on whole pixels, else it would blur. On its way it would
    // tremble there against whoever carries it.
    Transform& t = state.transform;
    if (!isMoving && t.a == 1 && t.d == 1 && t.b == 0 && t.c == 0) {
        const float density = glyphs.density();
        // At density 2 an offset of 10.3 becomes 20.6 pixels, is rounded to 21 and goes back as
        // 10.5 units.
        t.tx = std::round(t.tx * density) / density;
        t.ty = std::round(t.ty * density) / density;
    }
    state.opacity *= opacity;
    state.color = state.color * color;
    renderer.setState(state);
    for (const Part& part : mesh->parts)
        renderer.triangles(part.page, part.corners.data(), static_cast<int>(part.corners.size()));
    renderer.setState(before);
}

}  // namespace engine

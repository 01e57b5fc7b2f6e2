/*
 * Collects a frame's shapes as vertices, indices and batches that a derived class can paint.
 * frame() starts empty and lets the nodes draw: a shape is transformed by the state set last,
 * tested against the screen, cut by the open clips and put into the last batch or a new one.
 * Pictures that come with patches may go in patch by patch, and these are trimmed afterwards where
 * solid ones in front hide them. Finally the batches are ordered by globalZ and the frame is
 * compared with the one before.
 */
#include "engine/draw/BatchRenderer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Errors.h"
#include "engine/base/Services.h"
#include "engine/draw/ShaderCache.h"
#include "engine/scene/Director.h"

namespace engine {

namespace {

constexpr Size Screen = Director::DesignSize;
constexpr std::size_t MostVertices = 65536;

// Tests the box around the corners, so a slanted shape near a screen corner may be kept though
// none of it shows. Merely touching an edge counts as outside.
bool isOnScreen(const Shape& shape) {
    Point low = shape.corners[0].place;
    Point high = low;
    for (int i = 1; i < shape.count; ++i) {
        const Point p = shape.corners[i].place;
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    // Written so that places that are no numbers count as outside.
    return low.x < Screen.width && low.y < Screen.height && high.x > 0 && high.y > 0;
}

}  // namespace

void BatchRenderer::setState(const State& state) {
    mShader = state.shader.empty() ? 0 : the<ShaderCache>().number(state.shader);
    mState = state;
}

BatchRenderer::Tint BatchRenderer::tint(Color color, float opacity) const {
    const float alpha = std::clamp(mState.opacity * opacity, 0.0f, 1.0f);
    // The colours come out multiplied by alpha: white on white at half opacity gives 127.5,
    // rounded to 128.
    const auto channel = [alpha](int one, int other) {
        return static_cast<std::uint8_t>(std::lround(one * other * alpha / 255));
    };
    const auto a = static_cast<std::uint8_t>(std::lround(alpha * 255));
    // Without alpha of its own a colour adds to what is below it, so additive pictures need no
    // drawing call of their own.
    return {channel(color.r, mState.color.r), channel(color.g, mState.color.g),
            channel(color.b, mState.color.b),
            mState.blend == Blend::Additive ? std::uint8_t{0} : a};
}

void BatchRenderer::picture(const std::shared_ptr<Texture>& texture, const Rect& part,
                            const Rect& box) {
    if (!texture || mState.opacity <= 0) return;
    const Transform& t = mState.transform;
    const float right = box.x + box.width;
    const float top = box.y + box.height;
    Shape shape;
    shape.count = 4;
    // Places count upwards and pixels downwards, so the lower edge takes part.y + part.height. The
    // corners run round from the lower left, and addInPatches() relies on 0 and 2 being opposite.
    shape.corners[0] = {t.apply({box.x, box.y}), {part.x, part.y + part.height}};
    shape.corners[1] = {t.apply({right, box.y}), {part.x + part.width, part.y + part.height}};
    shape.corners[2] = {t.apply({right, top}), {part.x + part.width, part.y}};
    shape.corners[3] = {t.apply({box.x, top}), {part.x, part.y}};
    // Tested before mSheets is asked for a place, so that a picture off the screen does not ask
    // for one.
    if (!isOnScreen(shape) || addInPatches(texture, part, shape)) return;
    const Sheets::Place& place = mSheets.place(texture);
    const Point corner = {static_cast<float>(place.area.x), static_cast<float>(place.area.y)};
    for (int i = 0; i < 4; ++i) shape.corners[i].pixel += corner;
    add(shape, place.sheet, tint({}, 1));
}

bool BatchRenderer::addInPatches(const std::shared_ptr<Texture>& texture, const Rect& part,
                                 const Shape& whole) {
    const Point low = whole.corners[0].place;
    const Point high = whole.corners[2].place;
    const Size size = texture->size();
    const bool isUpright =
        whole.corners[1].place == Point{high.x, low.y} && low.x < high.x && low.y < high.y;
    // Patches go straight to append(), past any clips, and trimming takes the order of drawing for
    // the order of depth, which another globalZ would change later.
    const bool isPlain = mShader == 0 && mState.globalZ == 0 && mClips.empty();
    if (!texture->patches() || !isUpright || !isPlain ||
        part != Rect{0, 0, size.width, size.height})
        return false;

    const Sheets::Place& place = mSheets.place(texture);
    const Tint colour = tint({}, 1);
    const Point span = high - low;
    // Within a hundredth of a point of its own size, the picture snaps to whole points: 100 by 50
    // drawn from (10.3, 20) starts at x 10 and keeps scale 1.
    const bool isUnscaled = std::hypot(span.x - size.width, span.y - size.height) < 0.01f;
    const Point scale = isUnscaled ? Point{1, 1} : Point{span.x / size.width, span.y / size.height};
    const Point start =
        isUnscaled ? Point{std::round(low.x), std::round(high.y)} : Point{low.x, high.y};
    const auto cornerAt = [&](float x, float y) {
        return Shape::Corner{{start.x + x * scale.x, start.y - y * scale.y},
                             {x + place.area.x, y + place.area.y}};
    };
    for (const auto& [strip, isSolidInPicture] : *texture->patches()) {
        Shape shape;
        shape.add(cornerAt(strip.x, strip.y + strip.height));
        shape.add(cornerAt(strip.x + strip.width, strip.y + strip.height));
        shape.add(cornerAt(strip.x + strip.width, strip.y));
        shape.add(cornerAt(strip.x, strip.y));
        if (!isOnScreen(shape)) continue;
        // Additive pictures have a tint with alpha 0, which keeps them from counting as solid.
        const bool isSolid = isSolidInPicture && colour.a == 255;
        // Must come before append(), while the size is still the index of the patch's first
        // vertex.
        mPatches.push_back({mFrame.vertices.size(), isSolid});
        append(shape, place.sheet, colour, {isSolid, isUnscaled});
    }
    return true;
}

/// From the front to the back, so that each patch meets all that is drawn over it.
void BatchRenderer::trimHiddenPatches() {
    Cover cover(static_cast<int>(Screen.width));
    for (auto patch = mPatches.rbegin(); patch != mPatches.rend(); ++patch) {
        Vertex* const corners = &mFrame.vertices[patch->firstVertex];
        // Copies, because moveTo() changes the corners while later calls still measure from the
        // old ones.
        const Vertex low = corners[0];
        const Vertex high = corners[2];
        const float bottom = std::max(low.place.y, 0.0f);
        const Rect box = {low.place.x, bottom, high.place.x - low.place.x, high.place.y - bottom};
        const Rect shown = cover.shownOf(box);
        const auto moveTo = [&](Vertex& corner, float y) {
            // Moves the texture along with the edge: in a patch from y 0 to 100, an edge moved to
            // 30 takes the texture at 0.3 of the way, so the picture is cropped and not squeezed.
            const float share = (y - low.place.y) / (high.place.y - low.place.y);
            corner.place.y = y;
            corner.texture.y = std::lerp(low.texture.y, high.texture.y, share);
        };
        // A patch with no height left stays in the frame as a flat one; taking its vertices out
        // would shift those that later indices point to.
        if (shown.height < box.height) {
            for (int i = 0; i < 4; ++i)
                moveTo(corners[i], i < 2 ? shown.y : shown.y + shown.height);
        }
        // Added after its own test, or the patch would hide itself.
        if (patch->isSolid) cover.add(box);
    }
}

void BatchRenderer::rectangle(const Rect& box, Color color, float opacity) {
    if (mState.opacity * opacity <= 0) return;
    const Transform& t = mState.transform;
    const Point white = Sheets::White;
    Shape shape;
    shape.count = 4;
    shape.corners[0] = {t.apply({box.x, box.y}), white};
    shape.corners[1] = {t.apply({box.x + box.width, box.y}), white};
    shape.corners[2] = {t.apply({box.x + box.width, box.y + box.height}), white};
    shape.corners[3] = {t.apply({box.x, box.y + box.height}), white};
    if (!isOnScreen(shape)) return;
    // Relies on shared sheets being white at Sheets::White, so that a rectangle between pictures
    // can stay in their batch.
    const bool goesOn = !mFrame.batches.empty() && mFrame.batches.back().sheet->shared;
    add(shape, goesOn ? mFrame.batches.back().sheet : mSheets.white(), tint(color, opacity));
}

void BatchRenderer::triangles(const std::shared_ptr<Texture>& texture, const Corner* corners,
                              int count) {
    if (!texture || mState.opacity <= 0) return;
    const Tint colour = tint({}, 1);
    // Corners count in threes; one or two left over are ignored, so 7 make two triangles.
    for (int first = 0; first + 3 <= count; first += 3) {
        Shape shape;
        for (int i = first; i < first + 3; ++i)
            shape.add({mState.transform.apply(corners[i].place), corners[i].pixel});
        if (!isOnScreen(shape)) continue;
        const Sheets::Place& place = mSheets.place(texture);
        const Point corner = {static_cast<float>(place.area.x), static_cast<float>(place.area.y)};
        for (int i = 0; i < 3; ++i) shape.corners[i].pixel += corner;
        add(shape, place.sheet, colour);
    }
}

void BatchRenderer::pushClip(const Rect& box, bool inverted) {
    mClips.emplace_back(mState.transform, box, inverted);
}

void BatchRenderer::popClip() {
    check(!mClips.empty(), "popClip without pushClip");
    mClips.pop_back();
}

void BatchRenderer::add(const Shape& shape, const std::shared_ptr<Sheet>& sheet, Tint tint) {
    // Copied, because the batch it may come from moves when another one is added.
    if (mClips.empty())
        append(shape, sheet, tint);
    else
        addClipped(shape, 0, std::shared_ptr<Sheet>(sheet), tint);
}

// Each clip hands its parts on to the next, so a part reaches append() only after passing all of
// them; a shape cut away entirely adds nothing.
void BatchRenderer::addClipped(const Shape& shape, std::size_t clip,
                               const std::shared_ptr<Sheet>& sheet, Tint tint) {
    if (clip == mClips.size())
        append(shape, sheet, tint);
    else
        mClips[clip].cut(shape,
                         [&](const Shape& part) { addClipped(part, clip + 1, sheet, tint); });
}

void BatchRenderer::append(const Shape& shape, const std::shared_ptr<Sheet>& sheet, Tint tint,
                           Shortcuts shortcuts) {
    auto& [vertices, indices, batches] = mFrame;
    const std::uint32_t base = batches.empty() ? 0 : batches.back().base;
    // With base 0 and 65534 vertices, four more would need index 65537, so a new batch starts with
    // base 65534.
    const bool isFull = vertices.size() + shape.count - base > MostVertices;
    if (batches.empty() || isFull || batches.back().sheet != sheet ||
        batches.back().shader != mShader || batches.back().globalZ != mState.globalZ ||
        batches.back().shortcuts != shortcuts) {
        // A batch begun for another reason than being full keeps the base, as its indices still
        // fit.
        batches.push_back({mState.globalZ, mShader, std::shared_ptr<Sheet>(sheet),
                           isFull ? static_cast<std::uint32_t>(vertices.size()) : base,
                           static_cast<std::uint32_t>(indices.size()), 0, shortcuts});
    }
    Batch& batch = batches.back();
    const auto first = static_cast<std::uint16_t>(vertices.size() - batch.base);
    const float perX = 1.0f / static_cast<float>(batch.sheet->width);
    const float perY = 1.0f / static_cast<float>(batch.sheet->height);
    for (int i = 0; i < shape.count; ++i) {
        const auto& corner = shape.corners[i];
        vertices.push_back({corner.place,
                            {corner.pixel.x * perX, corner.pixel.y * perY},
                            tint.r,
                            tint.g,
                            tint.b,
                            tint.a});
    }
    // A fan around the first corner, which needs a convex shape: four corners give 0, 1, 2 and 0,
    // 2, 3.
    for (int i = 2; i < shape.count; ++i) {
        indices.push_back(first);
        indices.push_back(static_cast<std::uint16_t>(first + i - 1));
        indices.push_back(static_cast<std::uint16_t>(first + i));
    }
    batch.count += 3 * (shape.count - 2);
}

void BatchRenderer::frame(Node& root) {
    // Keeps the previous frame for the comparison below and reuses the memory of the one before
    // it.
    std::swap(mFrame, mLast);
    mFrame.vertices.clear();
    mFrame.indices.clear();
    mFrame.batches.clear();
    mClips.clear();
    mPatches.clear();
    setState({});
    the<ErrorTrap>().run("frame", [this, &root] { root.visit(*this, {}, 1, {}); });
    trimHiddenPatches();
    // The first index grows with the order of drawing, so batches of equal globalZ keep that order
    // though the sort is not stable.
    const auto order = [](const Batch& batch) { return std::pair(batch.globalZ, batch.first); };
    if (!std::ranges::is_sorted(mFrame.batches, {}, order))
        std::ranges::sort(mFrame.batches, {}, order);
    // New pixels on a sheet leave the vertices as they are, so changed sheets count separately.
    // The list is cleared after paint(), which can still read it through sheets().
    mChanged = !mSheets.changed().empty() || mFrame != mLast;
    paint();
    mSheets.changed().clear();
}

}  // namespace engine

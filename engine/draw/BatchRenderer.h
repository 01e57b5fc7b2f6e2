#pragma once

#include <cstdint>
#include <vector>

#include "engine/draw/Clip.h"
#include "engine/draw/Sheets.h"
#include "engine/scene/Renderer.h"

namespace engine {

/// Turns what nodes draw into as few drawing calls as their order allows. What lies outside the
/// screen or is fully transparent is left out, and so is what of large pictures is empty or hidden
/// behind the solid parts of others. This class alone paints nothing: it serves where
/// there is no graphics card, and shows tests what would be drawn.
class BatchRenderer : public Renderer {
public:
    struct Vertex {
        Point place;
        Point texture;  // 0 to 1
        std::uint8_t r, g, b, a;
        bool operator==(const Vertex&) const = default;
    };
    /// Work that the card can be spared.
    struct Shortcuts {
        /// Nothing shines through: no blending.
        bool isSolid;
        /// Each pixel lies on one point: no filtering, unless the window is scaled.
        bool isUnscaled;
        bool operator==(const Shortcuts&) const = default;
    };
    /// One drawing call: triangles from the indices `first` to `first + count`, which count from
    /// the vertex `base` because they have only 16 bits.
    struct Batch {
        int globalZ;
        int shader;
        std::shared_ptr<Sheet> sheet;
        std::uint32_t base;
        std::uint32_t first;
        std::uint32_t count;
        Shortcuts shortcuts;
        bool operator==(const Batch&) const = default;
    };

    void setState(const State& state) override;
    const State& state() const override { return mState; }
    void picture(const std::shared_ptr<Texture>& texture, const Rect& part,
                 const Rect& box) override;
    void rectangle(const Rect& box, Color color, float opacity) override;
    void triangles(const std::shared_ptr<Texture>& texture, const Corner* corners,
                   int count) override;
    void pushClip(const Rect& box, bool inverted) override;
    void popClip() override;
    void frame(Node& root) override;

    const std::vector<Batch>& batches() const { return mFrame.batches; }
    const std::vector<Vertex>& vertices() const { return mFrame.vertices; }
    const std::vector<std::uint16_t>& indices() const { return mFrame.indices; }

protected:
    struct Frame {
        std::vector<Vertex> vertices;
        std::vector<std::uint16_t> indices;
        std::vector<Batch> batches;
        bool operator==(const Frame&) const = default;
    };

    /// Brings the collected frame to the screen.
    virtual void paint() {}
    /// The frame collected last, and whether it shows anything else than the one before.
    const Frame& collected() const { return mFrame; }
    bool hasChanged() const { return mChanged; }
    Sheets& sheets() { return mSheets; }

private:
    struct Tint {
        std::uint8_t r, g, b, a;
    };
    /// A patch that is in the frame: an upright box, whose four vertices begin at the lower left.
    struct DrawnPatch {
        std::size_t firstVertex;
        bool isSolid;
    };

    /// False, with nothing drawn, when the picture has to be drawn whole.
    bool addInPatches(const std::shared_ptr<Texture>& texture, const Rect& part,
                      const Shape& whole);
    void trimHiddenPatches();
    Tint tint(Color color, float opacity) const;
    void add(const Shape& shape, const std::shared_ptr<Sheet>& sheet, Tint tint);
    void addClipped(const Shape& shape, std::size_t clip, const std::shared_ptr<Sheet>& sheet,
                    Tint tint);
    void append(const Shape& shape, const std::shared_ptr<Sheet>& sheet, Tint tint,
                Shortcuts shortcuts = {});

    State mState;
    int mShader = 0;
    std::vector<Clip> mClips;
    std::vector<DrawnPatch> mPatches;
    Sheets mSheets;
    Frame mFrame;
    Frame mLast;
    bool mChanged = true;
};

}  // namespace engine

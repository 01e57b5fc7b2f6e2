#pragma once

#include <memory>
#include <string_view>

#include "engine/base/Geometry.h"

namespace engine {

class Node;
class Texture;

/// How a quad mixes with what is below it.
enum class Blend { Normal, Additive };

/// Collects what nodes draw in one frame and brings it to the screen in as few calls as it can.
/// Without a window a renderer that draws nothing takes its place.
class Renderer {
public:
    virtual ~Renderer() = default;

    /// What the node being drawn got from its parents and itself; set by `Node::visit`.
    struct State {
        Transform transform;
        float opacity = 1;
        Color color;
        int globalZ = 0;
        std::string_view shader;
        Blend blend = Blend::Normal;
    };
    virtual void setState(const State& state) = 0;
    virtual const State& state() const = 0;

    /// A part of `texture` (pixels from its top-left corner) into `box` (in the node's own units).
    /// A negative width or height mirrors it.
    virtual void picture(const std::shared_ptr<Texture>& texture, const Rect& part,
                         const Rect& box) = 0;
    /// A plain rectangle.
    virtual void rectangle(const Rect& box, Color color, float opacity) = 0;
    /// Triangles of one texture; three corners each, in the node's own units and in pixels.
    struct Corner {
        Point place;
        Point pixel;
    };
    virtual void triangles(const std::shared_ptr<Texture>& texture, const Corner* corners,
                           int count) = 0;

    /// Until the matching `popClip` only what lies inside `box` is drawn, or only what lies
    /// outside.
    virtual void pushClip(const Rect& box, bool inverted = false) = 0;
    virtual void popClip() = 0;

    /// One whole frame: the tree below `root` in drawing order.
    virtual void frame(Node& root) = 0;
};

}  // namespace engine

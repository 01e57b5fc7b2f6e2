#pragma once

#include <array>

#include "engine/base/Geometry.h"

namespace engine {

/// A flat shape with up to 16 corners, each with its place on the screen and on its texture. Never
/// has a dent.
struct Shape {
    struct Corner {
        Point place;
        Point pixel;
    };
    std::array<Corner, 16> corners;
    int count = 0;

    void add(const Corner& corner) {
        if (count < static_cast<int>(corners.size())) corners[count++] = corner;
    }
};

/// A box on the screen, turned in any way, that shapes are cut by. Cutting the shapes themselves
/// needs no help of the graphics card and does not interrupt a drawing call.
class Clip {
public:
    Clip(const Transform& transform, const Rect& box, bool inverted);

    /// Calls `keep` with each part of `shape` that remains visible.
    template <class Keep>
    void cut(const Shape& shape, const Keep& keep) const {
        if (mEmpty) {
            if (mInverted) keep(shape);
            return;
        }
        if (liesInside(shape)) {
            if (!mInverted) keep(shape);
            return;
        }
        Shape rest = shape;
        for (const Edge& edge : mEdges) {
            Shape inside, outside;
            split(rest, edge, inside, outside);
            if (mInverted && outside.count >= 3) keep(outside);
            if (inside.count < 3) return;
            rest = inside;
        }
        if (!mInverted) keep(rest);
    }

private:
    /// Positive distances lie inside.
    struct Edge {
        Point normal;
        float offset;
        float distance(Point p) const { return normal.x * p.x + normal.y * p.y + offset; }
    };
    bool liesInside(const Shape& shape) const;
    static void split(const Shape& shape, const Edge& edge, Shape& inside, Shape& outside);

    std::array<Edge, 4> mEdges;
    bool mInverted;
    bool mEmpty;
};

}  // namespace engine

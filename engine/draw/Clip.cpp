#include "engine/draw/Clip.h"

#include <cmath>

namespace engine {

namespace {

/// Corners this close to an edge, in design units, count as inside, so that rounding cuts nothing.
constexpr float Tolerance = 0.001f;

Shape::Corner between(const Shape::Corner& a, const Shape::Corner& b, float part) {
    return {a.place + (b.place - a.place) * part, a.pixel + (b.pixel - a.pixel) * part};
}

}  // namespace

Clip::Clip(const Transform& transform, const Rect& box, bool inverted) : mInverted(inverted) {
    const std::array<Point, 4> corners = {transform.apply({box.x, box.y}),
                                          transform.apply({box.x + box.width, box.y}),
                                          transform.apply({box.x + box.width, box.y + box.height}),
                                          transform.apply({box.x, box.y + box.height})};
    const Point along = corners[1] - corners[0];
    const Point up = corners[3] - corners[0];
    const float area = along.x * up.y - along.y * up.x;
    mEmpty = box.width <= 0 || box.height <= 0 || std::abs(area) < Tolerance;
    if (mEmpty) return;
    const float side = area > 0 ? 1.0f : -1.0f;
    for (int i = 0; i < 4; ++i) {
        const Point from = corners[i];
        const Point way = corners[(i + 1) % 4] - from;
        const float length = std::hypot(way.x, way.y);
        const Point normal = {-way.y * side / length, way.x * side / length};
        mEdges[i] = {normal, -(normal.x * from.x + normal.y * from.y)};
    }
}

bool Clip::liesInside(const Shape& shape) const {
    for (const Edge& edge : mEdges)
        for (int i = 0; i < shape.count; ++i)
            if (edge.distance(shape.corners[i].place) < -Tolerance) return false;
    return true;
}

void Clip::split(const Shape& shape, const Edge& edge, Shape& inside, Shape& outside) {
    for (int i = 0; i < shape.count; ++i) {
        const Shape::Corner& a = shape.corners[i];
        const Shape::Corner& b = shape.corners[(i + 1) % shape.count];
        const float da = edge.distance(a.place);
        const float db = edge.distance(b.place);
        (da >= 0 ? inside : outside).add(a);
        if ((da >= 0) != (db >= 0)) {
            const Shape::Corner cut = between(a, b, da / (da - db));
            inside.add(cut);
            outside.add(cut);
        }
    }
}

}  // namespace engine

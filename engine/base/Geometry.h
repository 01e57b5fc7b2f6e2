#pragma once

#include <cstdint>

namespace engine {

/// A place or a distance in design units, y upwards. Equality is exact, so that game code can
/// tell by comparing whether something moved.
struct Point {
    float x = 0;
    float y = 0;

    bool operator==(const Point&) const = default;
    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(float factor) const { return {x * factor, y * factor}; }
    Point& operator+=(Point other) { return *this = *this + other; }
    Point& operator-=(Point other) { return *this = *this - other; }
};

struct Size {
    float width = 0;
    float height = 0;

    bool operator==(const Size&) const = default;
};

/// A box by its lower-left corner and its size. Its edges belong to it.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    bool operator==(const Rect&) const = default;
    bool contains(Point p) const {
        return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height;
    }
    bool overlaps(const Rect& o) const {
        return x <= o.x + o.width && o.x <= x + width && y <= o.y + o.height && o.y <= y + height;
    }
};

struct Color {
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;

    bool operator==(const Color&) const = default;
    /// This colour seen through the other: white changes nothing, black leaves black.
    Color operator*(Color o) const {
        const auto part = [](int a, int b) {
            return static_cast<std::uint8_t>((a * b + 127) / 255);
        };
        return {part(r, o.r), part(g, o.g), part(b, o.b)};
    }
};

/// Turns, scales and moves: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    /// The transform that applies `inner` first and this one after it.
    Transform operator*(const Transform& inner) const {
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    /// The way back. A flattened transform (scale 0) has none and gives the identity.
    Transform inverse() const {
        const float area = a * d - b * c;
        if (area == 0) return {};
        const float ia = d / area, ib = -b / area, ic = -c / area, id = a / area;
        return {ia, ib, ic, id, -(ia * tx + ic * ty), -(ib * tx + id * ty)};
    }
};

}  // namespace engine

#pragma once

#include <optional>

#include "engine/draw/Sprite.h"

namespace game {

class Element;

/// The dark patch that says where somebody stands. It lies on the ground layer, below all figures,
/// and shrinks as its owner rises.
class Shadow : public engine::Sprite {
public:
    Shadow();

    /// Without a size it is as large as its picture.
    void setShape(engine::Point offset, std::optional<engine::Size> size);
    /// It shrinks by this share for each point of height, down to a tenth.
    void setScaleRate(float rate) { mScaleRate = rate; }
    /// Takes its place and its size from where that one is now.
    void follow(const Element& owner);

private:
    engine::Point mOffset;
    std::optional<engine::Size> mSize;
    float mScaleRate = 0.001f;
};

}  // namespace game

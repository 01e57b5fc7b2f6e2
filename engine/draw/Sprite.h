#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Renderer.h"

namespace engine {

/// A picture, or a part of one. Its content size follows the picture at once.
class Sprite : public Node {
public:
    Sprite();
    explicit Sprite(const std::string& path);
    /// `part` counts in pixels from the picture's top-left corner.
    Sprite(const std::string& path, const Rect& part);

    /// An empty path shows nothing.
    void setPicture(const std::string& path);
    void setPart(const Rect& part);
    const std::string& picture() const { return mPath; }
    void setFlipX(bool flip) { mFlipX = flip; }
    void setFlipY(bool flip) { mFlipY = flip; }
    bool isFlippedX() const { return mFlipX; }
    void setBlend(Blend blend) { mBlend = blend; }

    void draw(Renderer& renderer) override;

private:
    std::string mPath;
    std::shared_ptr<Texture> mTexture;
    Rect mPart;
    bool mFlipX = false;
    bool mFlipY = false;
    Blend mBlend = Blend::Normal;
};

}  // namespace engine

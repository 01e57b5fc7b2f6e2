#pragma once

#include "engine/draw/Texture.h"
#include "engine/widget/Widget.h"

namespace engine {

/// A picture that can be stretched by its middle part. Its size follows the picture unless fixed.
class Picture : public Widget {
public:
    explicit Picture(const std::string& path = "");

    /// An empty path shows nothing.
    void setPicture(const std::string& path);
    const std::string& picture() const { return mPath; }
    std::string face() const override { return mPath; }
    /// Keeps corners and edges and stretches `middle` (pixels from the top-left corner) when the
    /// size changes. A height of 0 means no cut across.
    void setNineSlice(const Rect& middle);
    /// Fixes the size, whatever picture is shown.
    void setContentSize(Size size) override;
    /// Lets the size follow the picture again.
    void followPicture();

    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<Picture>(); }

private:
    std::string mPath;
    std::shared_ptr<Texture> mTexture;
    Rect mMiddle;
    bool mNineSlice = false;
    bool mFixedSize = false;
};

}  // namespace engine

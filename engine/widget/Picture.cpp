/*
 * Draws a texture either stretched as a whole or as nine parts, of which the corners keep their
 * size while there is room. `Cuts` works out the borders for one axis, and `draw` combines two of
 * them into a grid. The widget's size follows the picture until it is fixed.
 */
#include "engine/widget/Picture.h"

#include <algorithm>
#include <array>

#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"

namespace engine {
namespace {

/// Where a picture is cut along one axis, on the picture and on the screen.
struct Cuts {
    std::array<float, 4> from;
    std::array<float, 4> to;

    // A middle of 0 means no cut: all of it is stretched.
    Cuts(float whole, float begin, float middle, float shown) {
        // The first and last parts come out empty and the middle one holds everything, so `draw`
        // needs no special case for an axis without cuts.
        if (middle <= 0) {
            from = {0, 0, whole, whole};
            to = {0, 0, shown, shown};
            return;
        }
        // A 100 pixel picture with begin 30 and middle 40 leaves an end of 30. Shown at 200, the
        // screen cuts are 0, 30, 170, 200. Shown at 30, the borders are squeezed by half to 0, 15,
        // 15, 30 and the middle vanishes.
        const float end = std::max(0.0f, whole - begin - middle);
        const float squeeze = std::min(1.0f, shown / std::max(1.0f, begin + end));
        from = {0, begin, whole - end, whole};
        to = {0, begin * squeeze, shown - end * squeeze, shown};
    }
};

}  // namespace

Picture::Picture(const std::string& path) {
    setPicture(path);
}

void Picture::setPicture(const std::string& path) {
    mPath = path;
    mTexture = path.empty() ? nullptr : the<TextureCache>().get(path);
    if (!mFixedSize) followPicture();
}

void Picture::setNineSlice(const Rect& middle) {
    mMiddle = middle;
    mNineSlice = true;
}

void Picture::setContentSize(Size size) {
    mFixedSize = true;
    Widget::setContentSize(size);
}

void Picture::followPicture() {
    mFixedSize = false;
    Widget::setContentSize(mTexture ? mTexture->size() : Size{});
}

void Picture::draw(Renderer& renderer) {
    if (!mTexture) return;
    const Size whole = mTexture->size();
    const Size shown = contentSize();
    if (!mNineSlice) {
        renderer.picture(mTexture, {0, 0, whole.width, whole.height},
                         {0, 0, shown.width, shown.height});
        return;
    }
    const Cuts across(whole.width, mMiddle.x, mMiddle.width, shown.width);
    const Cuts down(whole.height, mMiddle.y, mMiddle.height, shown.height);
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect part{across.from[column], down.from[row],
                            across.from[column + 1] - across.from[column],
                            down.from[row + 1] - down.from[row]};
            // Rows count from the top of the picture but boxes from the bottom of the widget,
            // hence the flip: at height 200, a top row 30 high starts at 170.
            const Rect box{across.to[column], shown.height - down.to[row + 1],
                           across.to[column + 1] - across.to[column],
                           down.to[row + 1] - down.to[row]};
            // Empty parts are normal here, from an axis without cuts or a squeezed middle.
            if (part.width > 0 && part.height > 0 && box.width > 0 && box.height > 0)
                renderer.picture(mTexture, part, box);
        }
    }
}

void Picture::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& picture = static_cast<const Picture&>(other);
    mPath = picture.mPath;
    mTexture = picture.mTexture;
    mMiddle = picture.mMiddle;
    mNineSlice = picture.mNineSlice;
    mFixedSize = picture.mFixedSize;
}

}  // namespace engine

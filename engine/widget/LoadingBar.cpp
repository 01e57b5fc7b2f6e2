/*
 * Shows the left part of a texture in proportion to a percentage. Until a size is set from
 * outside, the widget takes the size of each new picture, or zero without one.
 */
#include "engine/widget/LoadingBar.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"

namespace engine {

LoadingBar::LoadingBar(const std::string& picture) {
    setPicture(picture);
}

void LoadingBar::setPicture(const std::string& path) {
    mTexture = path.empty() ? nullptr : the<TextureCache>().get(path);
    // The base version is called because the override here would mark the size as fixed.
    if (!mFixedSize) Widget::setContentSize(mTexture ? mTexture->size() : Size{});
}

void LoadingBar::setPercent(float percent) {
    mPercent = std::clamp(percent, 0.0f, 100.0f);
}

void LoadingBar::setContentSize(Size size) {
    mFixedSize = true;
    Widget::setContentSize(size);
}

void LoadingBar::draw(Renderer& renderer) {
    if (!mTexture || mPercent <= 0) return;
    // One fraction cuts both source and target, so the picture is uncovered rather than squeezed:
    // at 25 percent, 50 of 200 pixels fill 100 of 400 units.
    const float filled = mPercent / 100;
    const Size whole = mTexture->size(), shown = contentSize();
    renderer.picture(mTexture, {0, 0, whole.width * filled, whole.height},
                     {0, 0, shown.width * filled, shown.height});
}

void LoadingBar::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& bar = static_cast<const LoadingBar&>(other);
    mTexture = bar.mTexture;
    mFixedSize = bar.mFixedSize;
    mPercent = bar.mPercent;
}

}  // namespace engine

/*
 * Paints an optional background and can clip its content to its own box. The clip spans two calls:
 * `draw` pushes it and `visit` pops it once the base class has gone through the children.
 */
#include "engine/widget/Panel.h"

#include <algorithm>

namespace engine {

Panel::Panel(Size size) {
    setAnchor({});
    Node::setContentSize(size);
}

void Panel::setBackground(Color color, int opacity) {
    mBackground = color;
    mBackgroundOpacity = std::clamp(opacity, 0, 255);
}

void Panel::draw(Renderer& renderer) {
    const Size size = contentSize();
    const Rect box{0, 0, size.width, size.height};
    if (mBackgroundOpacity > 0) renderer.rectangle(box, mBackground, mBackgroundOpacity / 255.0f);
    if (mClips) {
        renderer.pushClip(box);
        mClipPushed = true;
    }
}

void Panel::visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) {
    Widget::visit(renderer, parent, opacity, tint);
    // Begun in `draw`, which stands between the children below and above this panel.
    if (mClipPushed) renderer.popClip();
    // Remembered apart from `mClips`, so a pop follows only a real push, even if clipping is
    // switched in between or `draw` did not run.
    mClipPushed = false;
}

void Panel::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& panel = static_cast<const Panel&>(other);
    mBackground = panel.mBackground;
    mBackgroundOpacity = panel.mBackgroundOpacity;
    mClips = panel.mClips;
}

}  // namespace engine

#include "engine/draw/ClipBox.h"

namespace engine {

ClipBox::ClipBox(Size size) {
    setContentSize(size);
}

void ClipBox::setHole(const Rect& hole) {
    mHole = hole;
    mHasHole = true;
}

void ClipBox::visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) {
    if (!isVisible()) return;
    Renderer::State state;
    state.transform = parent * localTransform();
    renderer.setState(state);
    const Size size = contentSize();
    renderer.pushClip(mHasHole ? mHole : Rect{0, 0, size.width, size.height}, mInverted);
    Node::visit(renderer, parent, opacity, tint);
    renderer.popClip();
}

}  // namespace engine

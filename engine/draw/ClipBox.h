#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Renderer.h"

namespace engine {

/// Shows its children only inside its content box, or, inverted, only outside `hole`.
class ClipBox : public Node {
public:
    explicit ClipBox(Size size);
    void setInverted(bool inverted) { mInverted = inverted; }
    /// What the clipping goes by, in the node's own units; the content box unless set. An empty
    /// hole of an inverted box hides nothing.
    void setHole(const Rect& hole);
    void visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) override;

private:
    bool mInverted = false;
    bool mHasHole = false;
    Rect mHole;
};

}  // namespace engine

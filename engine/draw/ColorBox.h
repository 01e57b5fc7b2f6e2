#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Renderer.h"

namespace engine {

/// A rectangle of one colour. Its anchor is the lower-left corner.
class ColorBox : public Node {
public:
    ColorBox(Color color, int opacity, Size size);
    void draw(Renderer& renderer) override;
};

}  // namespace engine

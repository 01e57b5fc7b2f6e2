#include "engine/draw/ColorBox.h"

namespace engine {

ColorBox::ColorBox(Color color, int opacity, Size size) {
    setColor(color);
    setOpacity(opacity);
    setContentSize(size);
}

void ColorBox::draw(Renderer& renderer) {
    const Size size = contentSize();
    renderer.rectangle({0, 0, size.width, size.height}, {}, 1);
}

}  // namespace engine

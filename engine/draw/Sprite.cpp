/*
 * Shows a picture, or a rectangle of it, as a scene node. Choosing a picture resets the part to
 * the whole of it, and the part in turn sets the content size, so a part has to be chosen after
 * its picture. Drawing stretches the part over the content size that the node has by then.
 */
#include "engine/draw/Sprite.h"

#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"

namespace engine {

Sprite::Sprite() {
    setAnchor({0.5f, 0.5f});
}

Sprite::Sprite(const std::string& path) : Sprite() {
    setPicture(path);
}

Sprite::Sprite(const std::string& path, const Rect& part) : Sprite(path) {
    setPart(part);
}

void Sprite::setPicture(const std::string& path) {
    mPath = path;
    mTexture = the<TextureCache>().get(path);
    const Size size = mTexture ? mTexture->size() : Size{};
    setPart({0, 0, size.width, size.height});
}

void Sprite::setPart(const Rect& part) {
    mPart = part;
    setContentSize({part.width, part.height});
}

void Sprite::draw(Renderer& renderer) {
    if (mBlend != renderer.state().blend) {
        Renderer::State state = renderer.state();
        state.blend = mBlend;
        renderer.setState(state);
    }
    // A box of negative width or height mirrors the picture.
    const Size size = contentSize();
    // Flipped in X at 100 by 50, the box is {100, 0, -100, 50}: it starts at the right edge and
    // covers the same area.
    renderer.picture(mTexture, mPart,
                     {mFlipX ? size.width : 0, mFlipY ? size.height : 0,
                      mFlipX ? -size.width : size.width, mFlipY ? -size.height : size.height});
}

}  // namespace engine

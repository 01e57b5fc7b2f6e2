/*
 * Loads a layout as the widget's child within a texture format scope, and takes over its size.
 */
#include "src/ui/activities/rows/ActivityPart.h"

#include "engine/draw/TextureCache.h"

namespace game {

using namespace engine;

ActivityPart::ActivityPart(const std::string& layout) {
    const TextureFormatScope fullColour;
    root = add(loadPart("res/ui/" + layout + ".json"));
    setAnchor({0, 0});
    setContentSize(root->contentSize());
}

}  // namespace game

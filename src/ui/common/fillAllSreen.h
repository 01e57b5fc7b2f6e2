#pragma once

#include <memory>
#include <string>

#include "engine/scene/Node.h"

namespace game {

/// Covers an area with a picture, tile by tile from the upper left; the last column and row are cut
/// to fit. The area's lower left corner lies half a tile from the node's. Empty without the
/// picture.
std::shared_ptr<engine::Node> useImageFillAllSreen(const std::string& path, engine::Size area);

}  // namespace game

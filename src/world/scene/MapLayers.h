#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Parallax.h"
#include "src/world/scene/MapLayout.h"

namespace game {

/// The layers of a map, from the sky to the grass before the eye. The position of this node is the
/// camera's offset, which each layer follows at its own pace.
class MapLayers : public engine::Parallax {
public:
    /// `ground` becomes the content of the last ground layer. An element of an unknown kind is an
    /// error.
    MapLayers(const MapLayout& layout, const std::shared_ptr<engine::Node>& ground);

    /// The contents of the foreground layers, in their order.
    const std::vector<engine::Node*>& getForeGround() const { return foreGroundTable; }
    void setShowForeGround(bool isShown);

private:
    std::vector<engine::Node*> foreGroundTable;
};

}  // namespace game

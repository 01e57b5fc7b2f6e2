#pragma once

#include <vector>

#include "engine/scene/Node.h"

namespace engine {

/// Children that follow the camera in part: each shows at this node's place times its ratio plus
/// its offset, in this node's parent. The offset is the child's own position and can be changed
/// like any.
class Parallax : public Node {
public:
    void addLayer(std::shared_ptr<Node> child, int z, Point ratio, Point offset);

protected:
    Transform childTransform(const Node& child) const override;

private:
    struct Layer {
        Weak<Node> child;
        Point ratio;
    };
    std::vector<Layer> mLayers;
};

}  // namespace engine

#include "engine/draw/Parallax.h"

namespace engine {

void Parallax::addLayer(std::shared_ptr<Node> child, int z, Point ratio, Point offset) {
    child->setPosition(offset);
    std::erase_if(mLayers, [&](const Layer& layer) {
        return !layer.child || layer.child.get() == child.get();
    });
    mLayers.push_back({child.get(), ratio});
    addChild(std::move(child), z);
}

Transform Parallax::childTransform(const Node& child) const {
    for (const Layer& layer : mLayers) {
        if (layer.child.get() == &child)
            return {1, 0, 0, 1, x() * (layer.ratio.x - 1), y() * (layer.ratio.y - 1)};
    }
    return {};
}

}  // namespace engine

#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Texture.h"
#include "engine/scene/Node.h"
#include "src/world/resources/SceneResources.h"

namespace game {

/// The pictures that the next scene is sure to show: its map's and its monsters'. They are read
/// while the loading screen is up and brought to the graphics card behind it, one a frame, so that
/// neither the first picture of the map nor a step of a fight has to wait for them.
class PicturesAhead : public engine::Node {
public:
    explicit PicturesAhead(const SceneCast& cast);

protected:
    void draw(engine::Renderer& renderer) override;

private:
    void addMap(int mapId);
    void addMonster(int monsterId);
    void hold(std::shared_ptr<engine::Texture> picture);

    /// Held until the map has them.
    std::vector<std::shared_ptr<engine::Texture>> mPictures;
};

}  // namespace game

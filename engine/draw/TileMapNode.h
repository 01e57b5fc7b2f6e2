#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/scene/Renderer.h"

namespace engine {

/// Ground made of tiles, from a `.tmx` file: layers of tile numbers written as comma-separated
/// text, and one picture that holds all tiles. Its content size is that of the whole map.
class TileMapNode : public Node {
public:
    /// A missing or broken file is logged and gives an empty node.
    explicit TileMapNode(const std::string& path);

    void draw(Renderer& renderer) override;

private:
    bool read(const std::string& path);

    std::shared_ptr<Texture> mTexture;
    /// Row by row from the top-left tile; 0 is no tile, the highest bits mirror one.
    std::vector<std::vector<std::uint32_t>> mLayers;
    int mColumns = 0;
    int mRows = 0;
    Size mTile;
    std::uint32_t mFirst = 1;
    int mPictureColumns = 0;
    float mSpacing = 0;
    float mMargin = 0;
};

}  // namespace engine

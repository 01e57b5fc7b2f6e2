#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/data/Value.h"

namespace game {

enum MapSceneKind { MAPSCENE_FOREGROUND = 1, MAPSCENE_GROUND = 2, MAPSCENE_BACKGROUND = 3 };

/// What a map looks like, as its file in res/json/map says; docs/scenes.md tells how to write one.
struct MapLayout {
    struct Element {
        /// Its ending says what it is: a picture, a tile map, a figure or particles.
        std::string image;
        engine::Point position;
        int zOrder = 0;
        int tag = 0;
        /// Without one a figure stands there, and anything else begins with its lower left corner.
        std::optional<engine::Point> anchorPoint;
        std::optional<float> scale;
        bool flipX = false;
        bool flipY = false;
    };
    /// So many pixels, at so many a second.
    struct Drift {
        float range = 0;
        float ratio = 0;
    };
    struct Layer {
        int tag = 0;
        /// A `MapSceneKind`; any other number is a plain layer.
        int mapScene = 0;
        /// The share of the camera's way that it moves.
        engine::Point moveRatio;
        /// Sideways without end.
        std::optional<Drift> roll;
        /// Up and down.
        std::optional<Drift> fluctuate;
        std::vector<Element> elements;
    };

    std::string name;
    /// Where the camera looks while it follows nobody.
    engine::Point startPoint;
    /// The lower left corner of what can be seen, and its right end. Nobody walks below 0; what
    /// lies there makes room for the controls.
    engine::Point beginPoint;
    float right = 0;
    /// Each is drawn above those before it.
    std::vector<Layer> layers;

    /// None without a layer to stand on.
    static std::optional<MapLayout> of(const engine::Value& record);
    /// None when the file is missing or broken, too. A downloaded one that is broken gives way to
    /// the packaged one.
    static std::optional<MapLayout> read(int mapId);
};

}  // namespace game

/*
 * Turns the table of a map file into a MapLayout. The static read fetches and parses the text,
 * then hands it to the static of, which converts the layers and their elements through the helpers
 * here. Both failures, an error on the way and a map without ground, end as an empty optional, and
 * that is what makes read try the fallback file.
 */
#include "src/world/scene/MapLayout.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/file/Files.h"
#include "src/base/NumberHelpers.h"
#include "src/base/TableText.h"

namespace game {

using namespace engine;

namespace {

float pixels(const Value& number) {
    return static_cast<float>(number.number());
}

Point layoutPoint(const Value& point) {
    return {pixels(point["x"]), pixels(point["y"])};
}

// The switch decides, not the numbers: a drift that is on with a range of 0 is kept, and MapLayers
// leaves its layer unmoved.
std::optional<MapLayout::Drift> driftOf(const Value& isOn, const Value& range, const Value& ratio) {
    if (!isOn.flag()) return std::nullopt;
    return MapLayout::Drift{pixels(range), pixels(ratio)};
}

// Anchor and scale stay empty when the record lacks them, so an anchor given as 0, 0 differs from
// none, which leaves the node the anchor of its kind.
MapLayout::Element layoutElement(const Value& record) {
    return {.image = record["image"].text(),
            .position = layoutPoint(record["position"]),
            .zOrder = whole(record["zOrder"]),
            .tag = whole(record["tag"]),
            .anchorPoint = record.has("anchorPoint")
                               ? std::optional(layoutPoint(record["anchorPoint"]))
                               : std::nullopt,
            .scale = record.has("scale") ? std::optional(pixels(record["scale"])) : std::nullopt,
            .flipX = record["flipX"].flag(),
            .flipY = record["flipY"].flag()};
}

MapLayout::Layer layoutLayer(const Value& record) {
    const Value& roll = record["rollData"];
    const Value& bob = record["fluctuateData"];
    MapLayout::Layer layer{
        .tag = whole(record["tag"]),
        .mapScene = whole(record["mapScene"]),
        .moveRatio = layoutPoint(record["moveRatio"]),
        .roll = driftOf(roll["rollOn"], roll["rollRange"]["w"], roll["rollRatio"]["x"]),
        .fluctuate =
            driftOf(bob["fluctuateOn"], bob["fluctuateRange"]["h"], bob["fluctuateRatio"]["y"]),
        .elements = {}};
    for (const auto& [place, element] : record["elements"].entries()) {
        layer.elements.push_back(layoutElement(element));
    }
    return layer;
}

}  // namespace

std::optional<MapLayout> MapLayout::of(const Value& record) {
    MapLayout layout{.name = record["name"].text(),
                     .startPoint = layoutPoint(record["startPoint"]),
                     .beginPoint = layoutPoint(record["beginPoint"]),
                     .right = pixels(record["endPoint"]["x"]),
                     .layers = {}};
    for (const auto& [place, layer] : record["layers"].entries()) {
        layout.layers.push_back(layoutLayer(layer));
    }
    const auto isGround = [](const Layer& layer) { return layer.mapScene == MAPSCENE_GROUND; };
    // MapLayers hangs the stage into a ground layer, so without one it would belong to no layer.
    if (std::ranges::none_of(layout.layers, isGround)) return std::nullopt;
    return layout;
}

std::optional<MapLayout> MapLayout::read(int mapId) {
    const std::string path = "res/json/map/map_" + std::to_string(mapId) + ".table";
    std::optional<MapLayout> layout;
    try {
        layout = of(convertStringToTable(the<Files>().read(path)));
    } catch (const Error& error) {
        log::complain(path + ": " + error.what());
    }
    // The fallback is asked for only after a failure, and a layout without ground counts as one
    // though nothing is logged for it. Each retry reads the same path again, and the recursion
    // ends with a good layout or once fallBack returns false.
    return !layout && the<Files>().fallBack(path) ? read(mapId) : layout;
}

}  // namespace game

/*
 * Builds the node tree of a map out of a MapLayout. Each layer becomes a container with one
 * content node inside: the container goes to the parallax with the layer's move ratio, while
 * rolling and bobbing run as actions on the content, so the two motions add up without disturbing
 * each other. The ground node handed in takes the place of one such content.
 */
#include "src/world/scene/MapLayers.h"

#include <cmath>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/draw/ParticleNode.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextureCache.h"
#include "engine/draw/TileMapNode.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

namespace {

/// How far the camera may rise, whatever the pictures are.
constexpr float MapHeight = 1.4f * Director::DesignSize.height;

std::shared_ptr<Node> createMapFigure(const std::string& file) {
    const auto figure = createArmature(file, std::filesystem::path(file).stem().string());
    // An empty node stands in for a figure that can't be made, so the caller can still place and
    // tag it.
    if (!figure) return make<Node>();
    figure->play(0);
    return figure;
}

std::shared_ptr<Node> createElementOfItsKind(const MapLayout::Element& element) {
    // Without a dot rfind gives npos, and adding 1 wraps to 0: the whole name then counts as the
    // kind.
    const std::string kind = element.image.substr(element.image.rfind('.') + 1);
    if (kind == "tmx") return make<TileMapNode>(element.image);
    if (kind == "export") return createMapFigure(element.image);
    if (kind == "plist") {
        const auto particles = make<ParticleNode>(element.image);
        particles->setPositionKind(ParticleNode::PositionKind::Grouped);
        return particles;
    }
    if (kind != "png") {
        log::complain("未知的资源格式'" + kind + "'");
        return make<Node>();
    }
    const auto sprite = make<Sprite>(element.image);
    // Set before the caller applies the element's own anchor, which therefore wins.
    sprite->setAnchor({});
    sprite->setFlipX(element.flipX);
    sprite->setFlipY(element.flipY);
    return sprite;
}

void addElements(Node& content, const MapLayout::Layer& layer) {
    content.setTag(layer.tag);
    for (const MapLayout::Element& element : layer.elements) {
        Node* node = content.add(createElementOfItsKind(element), element.zOrder);
        node->setPosition(element.position);
        node->setTag(element.tag);
        if (element.anchorPoint) node->setAnchor(*element.anchorPoint);
        if (element.scale) node->setScale(*element.scale);
    }
}

/// Two copies side by side, which jump back when one has taken the other's place.
void addRollingElements(Node& content, const MapLayout::Layer& layer) {
    const auto [range, ratio] = *layer.roll;
    // The sign of the ratio gives the direction. With range 1000 and ratio -50, way is -1000: the
    // copies stand at 0 and 1000, glide left for 20 seconds, then jump back by 1000. Only x is set
    // back, so a bobbing content keeps its height.
    const float way = ratio < 0 ? -range : range;
    content.setTag(layer.tag);
    for (const float x : {0.0f, -way}) {
        Node* copy = content.add(make<Node>());
        copy->setX(x);
        addElements(*copy, layer);
    }
    // Also keeps the division below from a zero ratio; the copies then stand still.
    if (range == 0 || ratio == 0) return;
    content.runAction(act::forever(
        act::sequence(act::moveBy(std::abs(range / ratio), {way, 0}),
                      act::callWithNode([way](Node& pair) { pair.setX(pair.x() - way); }))));
}

void startBobbing(Node& content, MapLayout::Drift drift) {
    if (drift.range == 0 || drift.ratio == 0) return;
    // With range 20 and ratio 10 the rise takes 4 seconds and the descent as long.
    const double seconds = 2 * std::abs(drift.range / drift.ratio);
    content.runAction(act::forever(act::sequence(act::moveBy(seconds, {0, drift.range}),
                                                 act::moveBy(seconds, {0, -drift.range}))));
}

}  // namespace

MapLayers::MapLayers(const MapLayout& layout, const std::shared_ptr<Node>& ground) {
    const TextureFormatScope fullColour;
    const MapLayout::Layer* groundLayer = nullptr;
    for (const MapLayout::Layer& layer : layout.layers) {
        // A later ground layer replaces an earlier one, since the ground node can have only one
        // parent.
        if (layer.mapScene == MAPSCENE_GROUND) groundLayer = &layer;
    }
    for (const MapLayout::Layer& layer : layout.layers) {
        const auto container = make<Node>();
        container->setTag(layer.tag);
        Node* content = container->add(&layer == groundLayer ? ground : make<Node>());
        if (layer.roll) {
            addRollingElements(*content, layer);
        } else {
            addElements(*content, layer);
        }
        if (layer.fluctuate) startBobbing(*content, *layer.fluctuate);
        // The pointers don't own the contents; the node tree does.
        if (layer.mapScene == MAPSCENE_FOREGROUND) foreGroundTable.push_back(content);
        addLayer(container, 0, layer.moveRatio, {});
    }
    Node::setContentSize({layout.right, MapHeight});
}

void MapLayers::setShowForeGround(bool isShown) {
    for (Node* layer : foreGroundTable) layer->setVisible(isShown);
}

}  // namespace game

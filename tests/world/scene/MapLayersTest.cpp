/*
 * Builds map layers from layout text and checks where their contents stand, what kind of node each
 * element becomes and how layers move by themselves. The layout passes through the same table
 * parser and MapLayout::of() before MapLayers builds its nodes. The `ground` node is handed in
 * from outside, and MapLayers uses it as the content of the layer that is walked on, so the tests
 * can look into that layer directly.
 */
#include <gtest/gtest.h>

#include "engine/armature/Armature.h"
#include "engine/draw/ParticleNode.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TileMapNode.h"
#include "engine/file/Files.h"
#include "src/base/TableText.h"
#include "src/world/scene/MapLayers.h"
#include "tests/engine/Game.h"

namespace game {
namespace {

using namespace engine;

class MapLayersTest : public Game {
protected:
    // Elements are loaded from the package, so the files have to be provided before a test builds
    // its first map.
    MapLayersTest() { Services::provide(std::make_unique<Files>(PACKAGE_FOLDER)); }

    // Takes the inside of a Lua table, one entry per layer. The end point at x = 3000 is the same
    // for all tests and gives the map its width.
    MapLayers& build(const std::string& layers) {
        const auto layout = MapLayout::of(
            convertStringToTable("{endPoint = {x = 3000}, layers = {" + layers + "}}"));
        return *scene->add(make<MapLayers>(layout.value(), ground));
    }
    // A layer is two nodes with the same tag, an outer one and its content. The tag has to exist
    // in the layout, because the result is dereferenced unchecked.
    static Node& contentOf(const MapLayers& map, int tag) {
        return *map.childByTag(tag)->childByTag(tag);
    }

    const std::shared_ptr<Node> ground = make<Node>();
};

TEST_F(MapLayersTest, LayersFollowTheCameraAtTheirOwnPaceAndTheLastGroundIsStoodOn) {
    MapLayers& map = build(R"(
        {tag = 1, mapScene = 3, moveRatio = {x = 0.25, y = 0.5}},
        {tag = 2, mapScene = 2, moveRatio = {x = 1, y = 1}},
        {tag = 3, mapScene = 1, moveRatio = {x = 1.5, y = 1}},
        {tag = 4, mapScene = 2, moveRatio = {x = 1, y = 1}},
        {tag = 5, mapScene = 1})");
    // Layers 2 and 4 both have mapScene 2, and the later one gets the ground. Layers 3 and 5 have
    // mapScene 1 and make up the foreground, in the order of the layout.
    EXPECT_EQ(ground.get(), &contentOf(map, 4));
    EXPECT_EQ(map.getForeGround(), (std::vector{&contentOf(map, 3), &contentOf(map, 5)}));
    EXPECT_EQ(map.contentSize(), (Size{3000, 896}));

    map.setPosition({-400, -40});
    // Each axis has its own ratio: -400 times 0.25 is -100 and -40 times 0.5 is -20. The
    // foreground runs ahead of the ground, with -400 times 1.5 giving -600.
    EXPECT_EQ(contentOf(map, 1).toWorld({}), (Point{-100, -20}));
    EXPECT_EQ(ground->toWorld({}), (Point{-400, -40}));
    EXPECT_EQ(contentOf(map, 3).toWorld({}), (Point{-600, -40}));
}

TEST_F(MapLayersTest, AnElementIsWhatItsEndingSays) {
    // The ending of the file name decides about the node. The .gif has no node of its own to look
    // for; it just must not disturb its neighbours. The .tmx does not exist and must still yield a
    // tile map node.
    build(R"({tag = 1, mapScene = 2, elements = {
        {image = "res/scene/town/sky.png", tag = 1, position = {x = 5, y = 6}, zOrder = 7,
         anchorPoint = {x = 1, y = 0}, scale = 2, flipX = true},
        {image = "res/particle/petals.plist", tag = 2},
        {image = "res/effect/13030085/13030085.export", tag = 3},
        {image = "a.gif"},
        {image = "res/scene/missing.tmx", tag = 4}}})");
    const auto& picture = dynamic_cast<Sprite&>(*ground->childByTag(1));
    EXPECT_EQ(picture.position(), (Point{5, 6}));
    EXPECT_EQ(picture.anchor(), (Point{1, 0}));
    EXPECT_EQ(picture.zOrder(), 7);
    // The scale is read on the y axis, where the mirroring asked for by flipX cannot get mixed up
    // with it.
    EXPECT_EQ(picture.scaleY(), 2);
    EXPECT_TRUE(picture.isFlippedX());
    EXPECT_EQ(dynamic_cast<ParticleNode&>(*ground->childByTag(2)).positionKind(),
              ParticleNode::PositionKind::Grouped);
    const auto& figure = dynamic_cast<Armature&>(*ground->childByTag(3));
    EXPECT_NE(figure.currentMovement(), "");
    EXPECT_NE(figure.anchor(), Point()) << "It stands beside its place.";
    EXPECT_NE(dynamic_cast<TileMapNode*>(ground->childByTag(4)), nullptr);
}

TEST_F(MapLayersTest, LayersRollWithoutASeamAndBob) {
    const MapLayers& map = build(R"(
        {tag = 1, rollData = {rollOn = true, rollRange = {w = 100}, rollRatio = {x = -50}},
         elements = {{image = "res/scene/town/sky.png"}}},
        {tag = 2, fluctuateData = {fluctuateOn = true, fluctuateRange = {h = 10},
                                   fluctuateRatio = {y = 20}}},
        {tag = 3, rollData = {rollOn = true, rollRange = {w = 100}, rollRatio = {x = 0}}},
        {tag = 4, mapScene = 2})");
    const Node& clouds = contentOf(map, 1);
    // The content is laid down twice, the second copy one range of 100 further on. When the first
    // has moved out by a whole range, the second lies exactly where it began, and the jump back
    // cannot be seen.
    ASSERT_EQ(clouds.children().size(), 2u);
    EXPECT_EQ(clouds.children()[1]->x(), 100);
    for (const auto& half : clouds.children()) EXPECT_EQ(half->children().size(), 1u);
    steps(40);
    EXPECT_NEAR(clouds.x(), -50, 2);
    EXPECT_NEAR(contentOf(map, 2).y(), 10, 0.5);
    // Together with the first 40 these are 22 stretches of 40 steps. At -50 each that makes -1100,
    // or 11 whole ranges, so the layer must be back at a seam; 22 is even, so the bobbing one is
    // down again.
    steps(40 * 21);
    // At a seam x may be near 0 or near -100, and both are right. std::remainder() measures the
    // distance to the nearest multiple, so -99 gives 1.
    EXPECT_NEAR(std::remainder(clouds.x(), 100), 0, 2);
    EXPECT_GE(clouds.x(), -100);
    EXPECT_NEAR(contentOf(map, 2).y(), 0, 0.5);
    // A ratio of 0 is allowed together with rollOn and leaves the layer where it is.
    EXPECT_EQ(contentOf(map, 3).x(), 0);
}

}  // namespace
}  // namespace game

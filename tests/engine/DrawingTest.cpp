/*
 * Checks what the renderer puts together for a scene and, where OpenGL ES can be had, what reaches
 * the screen. The tests write small pictures, maps and particle files into a temporary folder that
 * serves as the game's resources, build nodes on the scene and have a frame made. Many then look
 * at vertices, indices and batches, or at the summed area of the triangles, which needs no
 * graphics card; others work on sheets or the texture cache alone. The pixel tests draw to an
 * offscreen window and compare the captured colours. A file has to be written before the node or
 * texture that reads it.
 */
#include <cmath>
#include <filesystem>
#include <set>

#include "engine/draw/BatchRenderer.h"
#include "engine/draw/ClipBox.h"
#include "engine/draw/ColorBox.h"
#include "engine/draw/Parallax.h"
#include "engine/draw/ParticleNode.h"
#include "engine/draw/ProgressPicture.h"
#include "engine/draw/ShaderCache.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TextureCache.h"
#include "engine/draw/TileMapNode.h"
#include "engine/file/Files.h"
#include "engine/platform/Window.h"
#include "tests/engine/Game.h"
#include "tests/support/DriverLeaks.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TempFolder.h"

using namespace engine;

namespace {

/// A game whose resources are a folder made for the test.
class DrawingTest : public Game {
protected:
    // The folder is a member, so it exists by the time this body runs; the file service then looks
    // for every resource of the test in it.
    DrawingTest() { Services::provide(std::make_unique<Files>(folder)); }

    /// A picture of one colour; alpha 0 to 255.
    void paint(const std::string& name, int width, int height, Color color = {},
               std::uint8_t alpha = 255) const {
        Pixels pixels{width, height, {}};
        for (int i = 0; i < width * height; ++i)
            pixels.bytes.insert(pixels.bytes.end(), {color.r, color.g, color.b, alpha});
        writePicture(folder / name, pixels);
    }

    /// The area of all triangles that would be drawn for the scene.
    float drawnArea() {
        // Indices count from the base of their batch, so the base is added before a vertex is
        // looked up. Each triangle gives half the cross product of two of its sides, without sign,
        // so turned or mirrored ones count too. Areas that overlap are counted once for each time
        // they are drawn.
        renderer.frame(*scene);
        const auto& v = renderer.vertices();
        float area = 0;
        for (const auto& batch : renderer.batches()) {
            for (std::uint32_t i = batch.first; i < batch.first + batch.count; i += 3) {
                const Point a = v[batch.base + renderer.indices()[i]].place;
                const Point b = v[batch.base + renderer.indices()[i + 1]].place - a;
                const Point c = v[batch.base + renderer.indices()[i + 2]].place - a;
                area += std::abs(b.x * c.y - b.y * c.x) / 2;
            }
        }
        return area;
    }

    ColorBox* addBox(Node* parent, const Rect& box) {
        auto* added = parent->add(make<ColorBox>(Color{}, 255, Size{box.width, box.height}));
        added->setPosition({box.x, box.y});
        return added;
    }

    TempFolder folder;
    BatchRenderer renderer;
};

// Three sprites and a box are four quads of four vertices, 16 in all, in a single batch although
// they show different pictures.
TEST_F(DrawingTest, SmallPicturesAndBoxesShareOneCallAndGlobalZComesLast) {
    for (const char* name : {"a.png", "b.png", "c.png"}) {
        paint(name, 10, 10);
        scene->add(make<Sprite>(name))->setPosition({100, 100});
    }
    addBox(scene, {0, 0, 50, 50});
    renderer.frame(*scene);
    ASSERT_EQ(renderer.batches().size(), 1u);
    EXPECT_EQ(renderer.vertices().size(), 16u);

    // Raising the first child splits the batch. Its batch moves to the end, yet its indices still
    // begin at 0: the batches are put in order, while the indices stay as the scene was walked.
    scene->children().front()->setGlobalZ(1);
    renderer.frame(*scene);
    ASSERT_EQ(renderer.batches().size(), 2u);
    EXPECT_EQ(renderer.batches().back().globalZ, 1);
    EXPECT_EQ(renderer.batches().back().first, 0u);
}

// 20000 boxes of four corners are 80000 vertices, more than the 65536 a 16-bit index can tell
// apart, so two batches are needed. The area shows that no box is lost or drawn twice at the
// split.
TEST_F(DrawingTest, MoreVerticesThanOneCallCanCountAreSplit) {
    constexpr int boxes = 20000;
    for (int i = 0; i < boxes; ++i) addBox(scene, {0, 0, 1, 1});
    EXPECT_FLOAT_EQ(drawnArea(), boxes);
    EXPECT_EQ(renderer.batches().size(), 2u);
}

TEST_F(DrawingTest, WhatCannotBeSeenIsLeftOut) {
    auto* box = addBox(scene, {0, 0, 10, 10});
    EXPECT_FLOAT_EQ(drawnArea(), 100);
    // The box now reaches from -11 to -1, just past the left edge.
    box->setPosition({-11, 0});
    EXPECT_EQ(drawnArea(), 0);
    // Each cause is undone before the next is tried, so that every zero has one reason only.
    box->setPosition({0, 0});
    box->setOpacity(0);
    EXPECT_EQ(drawnArea(), 0);
    box->setOpacity(255);
    // Comparisons with NaN are false, so a check that only asks whether a box lies outside would
    // let this one through.
    box->setScale(std::nanf(""));
    EXPECT_EQ(drawnArea(), 0);
}

TEST_F(DrawingTest, OfLargePicturesOnlyWhatShowsIsDrawnAndWhatIsSolidWithoutBlending) {
    constexpr int Width = 1136, Height = 640, Horizon = 400;
    paint("sky.png", Width, Height);
    Pixels land{Width, Height, std::vector<std::uint8_t>(4 * Width * Height)};
    // The upper 400 rows stay transparent and the lower 240 become opaque white, so the land has
    // one empty and one solid part.
    std::fill(land.bytes.begin() + 4 * Width * Horizon, land.bytes.end(), 255);
    writePicture(folder / "land.png", land);
    Node* front = nullptr;
    for (const char* name : {"sky.png", "land.png"}) {
        front = scene->add(make<Sprite>(name));
        // With its anchor at the corner, each picture covers the area of 1136 x 640 exactly.
        front->setAnchor({});
        // Gets the pixels before the first frame, as only they tell which cells are empty and
        // which are solid.
        the<TextureCache>().get(name)->pixels();
    }
    const auto solidity = [this] {
        std::vector<bool> all;
        for (const auto& batch : renderer.batches()) all.push_back(batch.shortcuts.isSolid);
        return all;
    };

    // Each point once, but for two rows of cells along the horizon.
    EXPECT_EQ(drawnArea(), Width * (Height + 16));
    EXPECT_EQ(solidity(), (std::vector{true, true, false}));

    // A land that lets light through hides nothing, so the sky is drawn whole with 640 rows. The
    // land adds its 240 rows and one row of cells of 8 above the horizon: 888 rows of 1136, none
    // of the land's solid any more.
    front->setOpacity(200);
    EXPECT_EQ(drawnArea(), Width * (Height + Height - Horizon + 8));
    EXPECT_EQ(solidity(), (std::vector{true, false}));

    // The sky shows again beside a land that was moved away.
    front->setOpacity(255);
    // The land now starts at 568 and leaves the left half of the sky open. The sum is a lower
    // bound only: the whole area once, and 16 rows of overlap over the remaining half.
    front->setX(Width / 2);
    EXPECT_GE(drawnArea(), Width * Height + Width / 2 * 16);
}

// Turning doesn't change an area, so the turned cases expect the same numbers as the straight
// ones. An inverted box ignores its own 100 x 100 and takes only the hole away: the hole at 190
// meets the child of 200 in just 10 x 10, which leaves 39900.
TEST_F(DrawingTest, ClippingKeepsExactlyWhatLiesInsideOrOutside) {
    struct Case {
        const char* what;
        bool inverted;
        Rect hole;
        float rotation;
        float area;
    };
    // A child of 200 x 200 in a clip box of 100 x 100.
    const Case cases[] = {
        {"content box", false, {}, 0, 100 * 100},
        {"turned", false, {}, 30, 100 * 100},
        {"window", false, {10, 10, 20, 30}, 0, 20 * 30},
        {"empty window", false, {10, 10, 0, 30}, 0, 0},
        {"hole", true, {10, 10, 20, 30}, 0, 200 * 200 - 20 * 30},
        {"turned hole", true, {10, 10, 20, 30}, 60, 200 * 200 - 20 * 30},
        {"hole over the edge", true, {190, 190, 100, 100}, 0, 200 * 200 - 10 * 10},
        {"empty hole", true, {0, 0, 0, 0}, 0, 200 * 200},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        auto* clip = scene->add(make<ClipBox>(Size{100, 100}));
        // Far enough from the edges that the child stays on the screen at each angle of the table;
        // otherwise the screen would cut off area too.
        clip->setPosition({500, 250});
        clip->setRotation(c.rotation);
        clip->setInverted(c.inverted);
        // The first two cases set no hole, which makes the content size the window. An empty
        // window differs from Rect{} by its place and is set, so it shows nothing instead of
        // falling back to the content size.
        if (c.inverted || c.hole != Rect{}) clip->setHole(c.hole);
        addBox(clip, {0, 0, 200, 200});
        EXPECT_NEAR(drawnArea(), c.area, 1);
        scene->removeAllChildren();
    }
}

// The inner box starts at 60 and the outer ends at 100, which leaves 40 x 40 for the child. The
// small box comes after both and has to be drawn whole, so the clipping must have ended with its
// nodes.
TEST_F(DrawingTest, ClipBoxesInsideEachOtherKeepWhatBothShow) {
    auto* outer = scene->add(make<ClipBox>(Size{100, 100}));
    auto* inner = outer->add(make<ClipBox>(Size{100, 100}));
    inner->setPosition({60, 60});
    addBox(inner, {0, 0, 300, 300});
    addBox(scene, {0, 0, 10, 10});
    EXPECT_NEAR(drawnArea(), 40 * 40 + 10 * 10, 0.1);
}

TEST_F(DrawingTest, PicturesHaveTheirSizeAtOnceAndBadOnesShowNothing) {
    paint("icon.png", 30, 20);
    folder.write("broken.png", "\x89PNG, or so it says");
    Sprite sprite;
    sprite.setPicture("icon.png");
    EXPECT_EQ(sprite.contentSize(), (Size{30, 20}));
    // A part takes the place of the whole picture's size, and a bad picture afterwards brings the
    // size to zero in spite of the part.
    sprite.setPart({5, 5, 10, 8});
    EXPECT_EQ(sprite.contentSize(), (Size{10, 8}));
    // No name, no such file, a file that is no picture, and a path that leads out of the folder.
    // None may throw, neither when set nor when drawn.
    for (const char* bad : {"", "missing.png", "broken.png", "../icon.png"}) {
        sprite.setPicture(bad);
        EXPECT_EQ(sprite.contentSize(), Size{}) << bad;
        sprite.draw(renderer);
    }
    EXPECT_TRUE(renderer.vertices().empty());
}

TEST_F(DrawingTest, APictureThatIsDamagedInTheMiddleShowsNothingInItsPlace) {
    paint("good.png", 30, 20);
    std::string damaged = readWhole(folder / "good.png");
    // Four bytes into the compressed data, past the chunk's name. The length and the header stay
    // as they were, so the size of 30 x 20 can still be read and the fault shows only when the
    // pixels are unpacked.
    damaged.replace(damaged.find("IDAT") + 8, 4, "spot");
    folder.write("drawn.png", damaged);
    folder.write("readAhead.png", damaged);
    auto& textures = the<TextureCache>();
    textures.beginReadingAhead();
    bool isRead = false;
    // The callback has to come for a damaged picture as well, or the wait below would not end as
    // it should. It refers to a local variable, which outlives the wait.
    textures.preload("readAhead.png", [&isRead] { isRead = true; });
    stepUntil([&isRead] { return isRead; });
    for (const char* name : {"drawn.png", "readAhead.png"})
        EXPECT_TRUE(textures.get(name)->pixels().bytes == Pixels::transparent(30, 20).bytes);
}

TEST_F(DrawingTest, TexturesOnASheetNeverOverlapAndTheirPlacesAreUsedAgain) {
    Sheets sheets;
    std::vector<std::shared_ptr<Texture>> textures;
    std::set<const Sheet*> used;
    // The remainder is taken before the seed is added, and 37 and 90 share no factor, so the sides
    // run through all values from seed to seed + 89. With seed 0, i = 1 gives 37 and a texture of
    // 38 x 82.
    const auto fill = [&](int seed) {
        for (int i = 0; i < 300; ++i) {
            const int side = seed + i * 37 % 90;
            textures.push_back(std::make_shared<Texture>(side + 1, 100 - side / 2));
            used.insert(sheets.place(textures.back()).sheet.get());
        }
        sheets.changed().clear();
    };
    fill(0);
    // Letting go of every second texture leaves gaps between the others. The next fill, with other
    // sizes, has to use them without touching the 150 that stayed.
    for (std::size_t i = 0; i < textures.size(); i += 2) textures[i].reset();
    std::erase(textures, nullptr);
    fill(9);
    for (const auto& one : textures) {
        // Asking again for a texture that has its place looks the place up. The reference is kept
        // while the inner loop asks for others, so those calls must leave it valid.
        const Sheets::Place& a = sheets.place(one);
        EXPECT_GE(a.area.x, 1);
        EXPECT_LE(a.area.x + a.area.width, a.sheet->width - 1);
        EXPECT_LE(a.area.y + a.area.height, a.sheet->height - 1);
        for (const auto& other : textures) {
            const Sheets::Place& b = sheets.place(other);
            // The comparison is strict, so between two neighbours at least one pixel stays free.
            // Without it, smoothing at the edge of one picture would take in colour from the next.
            const bool apart =
                a.area.x + a.area.width < b.area.x || b.area.x + b.area.width < a.area.x ||
                a.area.y + a.area.height < b.area.y || b.area.y + b.area.height < a.area.y;
            ASSERT_TRUE(one == other || a.sheet != b.sheet || apart);
        }
    }
    // The set keeps the address of each sheet seen so far. If it doesn't grow after everything was
    // released and filled again, the old sheets were used.
    const auto sheetsNeeded = used.size();
    textures.clear();
    fill(0);
    EXPECT_EQ(used.size(), sheetsNeeded);
}

// One of 200 small textures stays, so its sheet can't simply be started afresh. The places of the
// 199 others have to become one connected room again before 400 x 400 fits beside it.
TEST_F(DrawingTest, TheRoomOfManySmallTexturesServesALargeOneWhileOneOfThemStays) {
    Sheets sheets;
    std::vector<std::shared_ptr<Texture>> small;
    for (int i = 0; i < 200; ++i)
        sheets.place(small.emplace_back(std::make_shared<Texture>(62, 62)));
    sheets.changed().clear();
    small.resize(1);
    EXPECT_EQ(sheets.place(std::make_shared<Texture>(400, 400)).sheet,
              sheets.place(small[0]).sheet);
}

TEST_F(DrawingTest, MemoryIsGivenBackWhenNobodyShowsAPictureAnyMore) {
    Sheets sheets;
    auto texture = std::make_shared<Texture>(10, 10);
    const auto sheet = sheets.place(texture).sheet;
    sheets.changed().clear();
    const std::weak_ptr<void> onCard = sheet->onCard = std::make_shared<char>();
    texture.reset();
    EXPECT_TRUE(onCard.expired());

    addBox(scene, {0, 0, 10, 10});
    // One box is two triangles and thus 6 indices, however many frames came before.
    for (int i = 0; i < 4; ++i) renderer.frame(*scene);
    EXPECT_EQ(renderer.indices().size(), 6U) << "earlier frames are forgotten";
}

// The band is 112 wider than a shared sheet, so it needs a sheet made wide enough for it.
TEST_F(DrawingTest, ALongThinTextureFitsItsSheet) {
    Sheets sheets;
    const auto band = std::make_shared<Texture>(Sheets::SharedSide + 112, 100);
    const Sheets::Place& place = sheets.place(band);
    EXPECT_LE(place.area.x + place.area.width, place.sheet->width);
}

TEST_F(DrawingTest, PurgeDropsOnlyWhatNobodyUses) {
    paint("used.png", 4, 4);
    paint("unused.png", 4, 4);
    // This pointer keeps the texture in use, while the other picture is held by the cache alone
    // and goes with the purge.
    const auto used = the<TextureCache>().get("used.png");
    const std::weak_ptr<Texture> unused = the<TextureCache>().get("unused.png");
    the<TextureCache>().purge();
    EXPECT_TRUE(unused.expired());
    EXPECT_EQ(the<TextureCache>().get("used.png"), used);
    // Removing forgets a texture even while it is in use. The old one is still held here, so the
    // next one can't have the same address by chance.
    the<TextureCache>().remove("used.png");
    EXPECT_NE(the<TextureCache>().get("used.png"), used);
}

// The scope switches to Rgba8888 and puts back what it found. The end of the inner one must
// therefore leave Rgba8888 in force, and only the end of the outer one brings back Rgba4444.
TEST_F(DrawingTest, TextureFormatBracketsNestAndSurviveErrors) {
    auto& textures = the<TextureCache>();
    textures.setFormat(TextureFormat::Rgba4444);
    int calls = 0;
    the<Scheduler>().schedule(
        [&](double) {
            const TextureFormatScope outer;
            EXPECT_EQ(textures.format(), TextureFormat::Rgba8888);
            { const TextureFormatScope inner; }
            EXPECT_EQ(textures.format(), TextureFormat::Rgba8888);
            // Thrown while the scope is open, so its destructor has to restore the format on the
            // way out. The scheduler notes the error and keeps the function, which is why a second
            // step brings the count to 2.
            if (++calls == 1) throw Error("building failed");
        },
        0);
    steps(1);
    EXPECT_EQ(textures.format(), TextureFormat::Rgba4444);
    EXPECT_EQ(errors, std::vector<std::string>{"building failed"});
    steps(1);
    EXPECT_EQ(calls, 2);
}

TEST_F(DrawingTest, ProgressPicturesFillEvenlyFromTheirSide) {
    paint("bar.png", 100, 100);
    using Kind = ProgressPicture::Kind;
    for (const Kind kind : {Kind::FromLeft, Kind::FromRight, Kind::Radial}) {
        auto* bar = scene->add(make<ProgressPicture>("bar.png", kind));
        bar->setPosition({200, 200});
        // Of 100 x 100, each percent is 100 units of area. The values are multiples of 12.5, an
        // eighth of a turn, where a radial sweep over a square covers the same share of area as of
        // angle; between them the two differ.
        for (const float percent : {0.0f, 25.0f, 50.0f, 87.5f, 100.0f}) {
            bar->setPercent(percent);
            EXPECT_NEAR(drawnArea(), percent * 100, 1) << percent;
        }
        bar->setPercent(150);
        EXPECT_EQ(bar->percent(), 100);
        // Twenty steps are half of the one second, so the way from 100 to 20 is half done: 100 -
        // 80 / 2 = 60.
        bar->runAction(act::progressTo(1, 20));
        steps(20);
        EXPECT_NEAR(bar->percent(), 60, 0.01);
        scene->removeAllChildren();
    }
}

TEST_F(DrawingTest, ParallaxLayersFollowByTheirRatio) {
    auto* camera = scene->add(make<Parallax>());
    auto far = make<Node>(), near = make<Node>();
    camera->addLayer(far, 0, {0.5f, 1}, {10, 20});
    camera->addLayer(near, 1, {1, 1}, {0, 0});
    // A layer's place in the world is the camera's position times its ratio plus its offset. For
    // the far one that is -100 * 0.5 + 10 = -40 and 40 * 1 + 20 = 60.
    camera->setPosition({-100, 40});
    EXPECT_EQ(far->toWorld({}), (Point{-40, 60}));
    EXPECT_EQ(near->toWorld({}), (Point{-100, 40}));
}

TEST_F(DrawingTest, FreeParticlesStayWhereTheyWereThrown) {
    paint("spark.png", 2, 2);
    // At 40 a second, one step throws one particle. Speed 0 keeps it where it began, so a change
    // of place can only come from the node, and with a life of 10 none ends during the test.
    folder.write("spark.json",
                 R"({"texture": "spark.png", "rate": 40, "most": 5, "life": 10, "speed": 0,
                            "size": 2, "endOpacity": 255})");
    auto* sparks = scene->add(make<ParticleNode>("spark.json"));
    const auto placeOfFirst = [&] {
        renderer.frame(*scene);
        return renderer.vertices().front().place;
    };
    sparks->setPosition({100, 100});
    steps(1);
    EXPECT_EQ(sparks->count(), 1);
    const Point thrown = placeOfFirst();
    sparks->setPosition({300, 100});
    EXPECT_EQ(placeOfFirst(), thrown);
    // Ten more steps would make 11 particles, but "most" stops them at 5.
    steps(10);
    EXPECT_EQ(sparks->count(), 5);

    auto* grouped = scene->add(make<ParticleNode>("spark.json"));
    // With the free particles gone, the first vertex belongs to the grouped ones, which are
    // expected to move along with their node.
    scene->removeChild(sparks);
    grouped->setPositionKind(ParticleNode::PositionKind::Grouped);
    steps(1);
    const Point before = placeOfFirst();
    grouped->setPosition({50, 0});
    EXPECT_EQ(placeOfFirst(), before + Point(50, 0));
}

// The picture of 20 x 20 holds four tiles, numbered from 1. 2147483652 is 2^31 + 4, which is tile
// 4 with the flag the map format uses for a sideways flip; 0 is an empty cell.
constexpr const char* Map = R"(<map width="3" height="2" tilewidth="10" tileheight="10">
    <tileset firstgid="1" tilewidth="10" tileheight="10"><image source="../tiles.png"/></tileset>
    <layer><data encoding="csv">1,0,2,
    0,2147483652,99</data></layer></map>)";

TEST_F(DrawingTest, TileMapsShowTheirTiles) {
    paint("tiles.png", 20, 20);
    folder.write("map/ground.tmx", Map);
    const auto* ground = scene->add(make<TileMapNode>("map/ground.tmx"));
    EXPECT_EQ(ground->contentSize(), (Size{30, 20}));
    // Tile 99 is not in the picture.
    EXPECT_FLOAT_EQ(drawnArea(), 3 * 10 * 10);
    // Rows are listed from the top while y grows upwards, so the first tile stands on the second
    // row, at y = 10.
    EXPECT_EQ(renderer.vertices().front().place, (Point{0, 10}));
}

TEST_F(DrawingTest, BrokenMapsAndParticlesGiveEmptyNodes) {
    const std::string map = Map;
    // Changes the first match only, so "tilewidth" is changed in the map and not in its tileset.
    // The text must occur, as replace() throws if find() comes back with nothing.
    const auto with = [&map](const std::string& from, const std::string& to) {
        return std::string(map).replace(map.find(from), from.size(), to);
    };
    paint("tiles.png", 20, 20);
    const std::string broken[] = {"",
                                  "<map",
                                  map.substr(0, map.size() / 2),
                                  with("width=\"3\"", "width=\"-3\""),
                                  with("width=\"3\"", "width=\"4000000000\""),
                                  with("tilewidth=\"10\"", "tilewidth=\"0\""),
                                  with("tilewidth=\"10\"", "tilewidth=\"inf\""),
                                  with("firstgid=\"1\"", "firstgid=\"1\" spacing=\"-10\""),
                                  with("../tiles.png", "../../tiles.png"),
                                  with("tilewidth=\"10\"", "tilewidth=\"30\""),
                                  with("1,0,2,", "1,0,"),
                                  "[]",
                                  "{\"rate\": 1e300, \"life\": \"x\", \"size\": [1]}"};
    // Each text is read both as a map and as particles, so either reader also meets the other's
    // format. Neither may draw anything or leave an error behind.
    for (const std::string& text : broken) {
        folder.write("map/broken", text);
        scene->add(make<TileMapNode>("map/broken"));
        scene->add(make<ParticleNode>("map/broken"));
        steps(2);
        EXPECT_EQ(drawnArea(), 0) << text;
        scene->removeAllChildren();
    }
    EXPECT_TRUE(errors.empty());
}

/// Real pixels, wherever some kind of OpenGL ES can be had.
class PixelTest : public DrawingTest {
protected:
    PixelTest()
        : window(
              Window::open({.title = "pixels", .width = 568, .height = 640, .offscreen = true})) {}

    void SetUp() override {
        // Skipping here leaves out the test's body, but TearDown still runs and has to cope with a
        // window that is null.
        if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";
    }
    void TearDown() override {
        // The window goes first, while all that the base class takes down is still there.
        window.reset();
        DrawingTest::TearDown();
    }

    /// The colour at a place in design units. The window is half as wide as the design area.
    Color at(Point place) {
        window->draw(*scene);
        EXPECT_TRUE(window->capture((folder / "seen.png").string()));
        const Pixels seen = readPicture(folder / "seen.png");
        EXPECT_EQ(seen.width, 568);
        EXPECT_EQ(seen.height, 320);
        // Design units are halved, and y is turned round because picture rows run from the top:
        // {500, 300} is column 250 in row 319 - 150 = 169. The place must lie within 1136 x 640.
        const int x = static_cast<int>(place.x / 2), y = 319 - static_cast<int>(place.y / 2);
        const std::uint8_t* p = seen.bytes.data() + (y * seen.width + x) * 4;
        return {p[0], p[1], p[2]};
    }

    // Declared before the window, so it is made before the window opens and outlives it.
    DriverLeaks forgiven;
    std::unique_ptr<Window> window;
};

TEST_F(PixelTest, ColoursMixAsTheyShould) {
    paint("red.png", 40, 40, {200, 40, 0});
    // The names of the varyings and of the sampler have to match those of the vertex shader and
    // the renderer. Alpha is fixed at 1, so the result covers what lies behind it.
    folder.write(
        "grey.fsh",
        "precision mediump float; uniform sampler2D picture; varying vec2 at; varying vec4 colour;"
        "void main() { gl_FragColor = vec4(vec3((texture2D(picture, at) * colour).r), 1.0); }");
    folder.write(
        "usual.vsh",
        "attribute vec2 place; attribute vec2 pixel; attribute vec4 tint; uniform vec4 projection;"
        "varying vec2 at; varying vec4 colour; void main() { at = pixel; colour = tint;"
        "gl_Position = vec4(place * projection.xy + projection.zw, 0.0, 1.0); }");
    the<ShaderCache>().add("red as grey", "usual.vsh", "grey.fsh");
    addBox(scene, {0, 0, 1136, 640})->setColor({0, 0, 100});
    auto* sprite = scene->add(make<Sprite>("red.png"));
    sprite->setPosition({500, 300});

    // A tint of 128 turns red 200 into 100; half opacity over blue 100 then gives 50, 20, 50.
    // Added light leaves the blue at its full 100. Rounding to 8 bits may cost a little, hence the
    // 2.
    const auto expectColor = [&](const char* what, Color expected) {
        const Color seen = at({500, 300});
        EXPECT_NEAR(seen.r, expected.r, 2) << what;
        EXPECT_NEAR(seen.g, expected.g, 2) << what;
        EXPECT_NEAR(seen.b, expected.b, 2) << what;
    };
    expectColor("plain", {200, 40, 0});
    sprite->setColor({128, 255, 255});
    expectColor("tinted", {100, 40, 0});
    sprite->setOpacity(128);
    expectColor("half transparent", {50, 20, 50});
    sprite->setBlend(Blend::Additive);
    expectColor("added", {50, 20, 100});
    sprite->setBlend(Blend::Normal);
    sprite->setOpacity(255);
    sprite->setShader("red as grey");
    expectColor("with a shader", {100, 100, 100});
    sprite->setShader("unknown");
    expectColor("with an unknown shader", {100, 40, 0});
    EXPECT_EQ(at({540, 300}), (Color{0, 0, 100}));
}

TEST_F(PixelTest, APictureThatWasReadAheadLooksAsIfReadAtOnce) {
    // One that shares a sheet and one that goes to the card in bands, both full of holes.
    for (const int side : {90, 601}) {
        Pixels holed = Pixels::transparent(side, side);
        for (int i = 0; i < side * side; ++i) {
            // Gaps of 37 pixels after every 60, and an empty row every 50. Filled pixels get
            // values from 1 to 255, so none of them is wholly transparent.
            if (i % 97 < 60 && i / side % 50 != 7) std::fill_n(&holed.bytes[4 * i], 4, 1 + i % 255);
        }
        const auto seenAs = [&](const std::string& name, bool isReadAhead) {
            // The two ways use different file names, so the cache can't answer the second with the
            // texture of the first.
            writePicture(folder / name, holed);
            if (isReadAhead) {
                the<TextureCache>().preload(name);
                stepUntil([&] { return !the<TextureCache>().get(name)->isUnread(); });
            }
            scene->removeAllChildren();
            scene->add(make<Sprite>(name))->setAnchor({});
            window->draw(*scene);
            // Only now is it known to both where a large picture is empty.
            window->draw(*scene);
            window->capture(folder / "seen.png");
            return readPicture(folder / "seen.png").bytes;
        };
        const std::string name = std::to_string(side);
        EXPECT_TRUE(seenAs(name + "a.png", true) == seenAs(name + "b.png", false)) << side;
    }
}

TEST_F(PixelTest, WhatTheCardHoldsIsHeldNowhereElse) {
    paint("red.png", 40, 40, {200, 40, 0});
    scene->add(make<Sprite>("red.png"));
    window->draw(*scene);
    // With the file gone, pixels kept in memory would still show alpha 255. A zero means they were
    // dropped after the upload and the new read found nothing.
    std::filesystem::remove(folder / "red.png");
    EXPECT_EQ(the<TextureCache>().get("red.png")->pixels().bytes[3], 0) << "it is read anew";
}

TEST_F(PixelTest, WrittenPixelsAndBothFormatsReachTheScreen) {
    /// Shows a texture in a square of 100.
    struct Shown : Node {
        explicit Shown(std::shared_ptr<Texture> shown) : texture(std::move(shown)) {}
        void draw(Renderer& renderer) override {
            const Size size = texture->size();
            renderer.picture(texture, {0, 0, size.width, size.height}, {0, 0, 100, 100});
        }
        std::shared_ptr<Texture> texture;
    };
    const auto made = std::make_shared<Texture>(8, 8);
    scene->addChild(make<Shown>(made));
    EXPECT_EQ(at({25, 25}), (Color{0, 0, 0}));
    // The texture has already been drawn blank, so the change must reach what is on the card. Rows
    // 4 to 7 are the lower ones, and the block covers 0 to 50 both ways on the screen: {25, 25}
    // turns white, {75, 75} stays black.
    made->write(0, 4, {4, 4, std::vector<std::uint8_t>(64, 255)});
    EXPECT_EQ(at({25, 25}), Color{});
    EXPECT_EQ(at({75, 75}), (Color{0, 0, 0}));

    // 255, 0 and 136 are 15, 0 and 8 times 17, so four bits a channel hold them without loss and
    // the colours can be compared exactly.
    paint("small.png", 16, 16, {255, 0, 136});
    the<TextureCache>().setFormat(TextureFormat::Rgba4444);
    the<TextureCache>().preload("small.png");
    scene->add(make<Shown>(the<TextureCache>().get("small.png")))->setPosition({200, 0});
    EXPECT_EQ(at({250, 50}), (Color{255, 0, 136}));
}

}  // namespace

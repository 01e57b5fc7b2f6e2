/*
 * Checks that a broken download doesn't hide the sound file that came with the package. Each test
 * puts a file of the same path into both folders, spoils the downloaded one and loads it through
 * the cache or node that uses it. The two versions differ in a size, a name or a text, which tells
 * afterwards which one was taken. Sound downloads are tried as well, since these must win.
 */
#include "engine/armature/ArmatureCache.h"
#include "engine/draw/ParticleNode.h"
#include "engine/draw/TextureCache.h"
#include "engine/draw/TileMapNode.h"
#include "engine/file/Files.h"
#include "engine/layout/Layouts.h"
#include "engine/widget/Text.h"
#include "tests/engine/Game.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TempFolder.h"

using namespace engine;

namespace {

/// A downloaded file that can't be read gives way to the packaged one.
class FallBackTest : public Game {
protected:
    FallBackTest() {
        // Downloads lie in "download" within the second folder; the helpers below write to the
        // same places.
        Services::provide<Files>(std::make_unique<Files>(mFolder / "package", mFolder / "own"));
    }

    void package(const std::string& path, const std::string& content) const {
        mFolder.write("package/" + path, content);
    }
    void download(const std::string& path, const std::string& content) const {
        mFolder.write("own/download/" + path, content);
    }
    void packageAndDownloadHalf(const std::string& path, const std::string& content) const {
        package(path, content);
        // Half a file still begins correctly, so the fault shows only when it is parsed and not
        // when it is opened.
        download(path, content.substr(0, content.size() / 2));
    }

    std::string square(int side) const {
        // The picture is written outside both folders and serves only to get its bytes, which the
        // tests then cut or damage as they like.
        writePicture(mFolder / "square.png",
                     {side, side, std::vector<std::uint8_t>(std::size_t{4} * side * side, 255)});
        return readWhole(mFolder / "square.png");
    }

    static std::string figure(const std::string& name) {
        return R"({"figures": [{"name": ")" + name + R"(", "rate": 30, "picture": "sheet.png",
            "size": [8, 8], "anchor": [0, 0], "pictures": [], "order": [],
            "bones": [{"name": "body", "parent": -1, "displays": []}],
            "movements": [{"name": "stand", "frames": 1, "bones": [{}]}]}]})";
    }

private:
    TempFolder mFolder;
};

// The wolf is cut in half, the fox is empty and read in the background, and the hare is sound
// under a new name, so finding "newer hare" proves that the download was used.
TEST_F(FallBackTest, FiguresAlsoWhenTheyAreReadInTheBackground) {
    package("sheet.png", square(8));
    packageAndDownloadHalf("wolf.export", figure("wolf"));
    package("fox.export", figure("fox"));
    download("fox.export", "");
    package("hare.export", figure("hare"));
    download("hare.export", figure("newer hare"));

    auto& figures = the<ArmatureCache>();
    figures.add("wolf.export");
    figures.add("hare.export");
    bool isLoaded = false;
    figures.addInBackground("fox.export", [&] { isLoaded = true; });
    stepUntil([&] { return isLoaded; });

    EXPECT_TRUE(figures.create("wolf"));
    EXPECT_TRUE(figures.create("fox"));
    EXPECT_TRUE(figures.create("newer hare")) << "a sound one holds";
}

TEST_F(FallBackTest, PicturesAlsoWhenOnlyTheirEndIsMissing) {
    const std::string newer = square(16);
    // From nothing at all to the whole file. Without its last 20 bytes a PNG lacks its 12-byte
    // closing chunk and 8 bytes before it, while the size in its header still reads 16. Only the
    // full file may give a width of 16.
    for (const std::size_t size :
         {std::size_t{0}, std::size_t{10}, newer.size() - 20, newer.size()}) {
        const std::string path = std::to_string(size) + ".png";
        package(path, square(8));
        download(path, newer.substr(0, size));
        const auto texture = the<TextureCache>().get(path);
        ASSERT_TRUE(texture) << size;
        EXPECT_EQ(texture->pixels().width, size == newer.size() ? 16 : 8) << size;
    }
}

TEST_F(FallBackTest, APictureThatIsDamagedInTheMiddle) {
    std::string newer = square(16);
    // Overwrites four bytes of compressed data. Length and header stay intact, so the damage is
    // found only by unpacking, and the packaged picture of 8 must step in.
    newer.replace(newer.find("IDAT") + 8, 4, "spot");
    package("sheet.png", square(8));
    download("sheet.png", newer);
    const auto texture = the<TextureCache>().get("sheet.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->pixels().width, 8);
}

// A download has to offer every tag and name of the packaged layout, as often and of the same
// kind. Further parts and deeper nesting do no harm, but a single "row", a list called "row" or a
// missing tag 4 brings back the package. The last case repeats the first, to show that a refusal
// doesn't stick to the path.
TEST_F(FallBackTest, ALayoutThatLacksANameOrATag) {
    const auto layout = [](const std::string& text, const std::string& parts) {
        return R"({"kind": "panel", "children": [{"kind": "text", "name": "from", "text": ")" +
               text + "\"}, " + parts + "]}";
    };
    const std::string star = R"({"kind": "image", "tag": 4})";
    const std::string row = R"({"kind": "panel", "name": "row"})";
    const std::string all = star + ", " + row + ", " + row;
    const std::string plain = R"({"kind": "panel"})";
    for (const auto& [parts, from] : std::vector<std::pair<std::string, std::string>>{
             {all, "update"},
             {plain + ", " + all, "update"},
             {R"({"kind": "list", "name": "new", "children": [)" + all + "]}", "update"},
             {star + ", " + row, "package"},
             {star + ", " + row + R"(, {"kind": "list", "name": "row"})", "package"},
             {row + ", " + row, "package"},
             {all, "update"}}) {
        package("screen.json", layout("package", all));
        download("screen.json", layout("update", parts));
        // All cases use the same path, so what is known of the files and the layouts is dropped
        // before each load.
        the<Files>().renew();
        the<Layouts>().clear();
        const auto root = the<Layouts>().load("screen.json");
        EXPECT_EQ(findNodeByName<Text>(root.get(), "from")->text(), from) << parts;
    }
}

TEST_F(FallBackTest, TileMapsAndParticles) {
    package("tile.png", square(8));
    packageAndDownloadHalf("ground.tmx", R"(<map width="2" height="1" tilewidth="8" tileheight="8">
        <tileset><image source="tile.png"/></tileset><layer><data>1,1</data></layer></map>)");
    packageAndDownloadHalf("spark.json", R"({"texture": "tile.png", "rate": 400, "most": 3})");

    EXPECT_EQ(make<TileMapNode>("ground.tmx")->contentSize(), (Size{16, 8}));
    const auto* sparks = scene->add(make<ParticleNode>("spark.json"));
    // Two steps at 400 a second would throw more than three particles, so the count is the limit
    // read from the packaged file.
    steps(2);
    EXPECT_EQ(sparks->count(), 3);
}

}  // namespace

/*
 * Reads a tile map from XML and draws its visible layers in the order of the file. `read` checks
 * the sizes before they serve as divisors or indexes, and the constructor tries it a second time
 * when a downloaded map can give way to a packaged one. After a final failure `mLayers` is empty,
 * and `draw` returns on that before it touches the texture. Otherwise each layer holds exactly one
 * cell for each column and row, which `draw` relies on when it indexes them.
 */
#include "engine/draw/TileMapNode.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <pugixml.hpp>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Files.h"
#include "engine/scene/Director.h"

namespace engine {

namespace {

// Tested before the sides are multiplied, so that the product is at most 2^24 and fits an int.
constexpr int MostTilesASide = 4096;
constexpr int MostTiles = 1 << 20;
constexpr float LargestTile = 4096;
constexpr std::uint32_t MirroredX = 0x80000000;
constexpr std::uint32_t MirroredY = 0x40000000;
// Masks off the three highest bits: the cell 0x80000005 is tile number 5, mirrored in X.
constexpr std::uint32_t TileNumber = 0x1FFFFFFF;

// Whatever is not a digit only separates: "1,2" and a 3 on the next line give 1, 2 and 3.
std::vector<std::uint32_t> readNumbers(std::string_view text) {
    std::vector<std::uint32_t> numbers;
    const char* at = text.data();
    const char* const end = at + text.size();
    while (at != end) {
        std::uint32_t number = 0;
        const auto read = std::from_chars(at, end, number);
        if (read.ec == std::errc::invalid_argument) {
            ++at;
            continue;
        }
        // A number too large for 32 bits leaves `number` at 0 and is stored so, which keeps the
        // cells behind it in their places.
        numbers.push_back(number);
        at = read.ptr;
    }
    return numbers;
}

// False for what is no number.
bool isBetween(float value, float low, float high) {
    return value >= low && value <= high;
}

}  // namespace

TileMapNode::TileMapNode(const std::string& path) {
    if (read(path)) return;
    // The failed reading may have stored some layers already, and the second one would add its own
    // behind them.
    mLayers.clear();
    if (the<Files>().fallBack(path) && read(path)) return;
    log::complain("no such tile map, or a broken one: " + path);
    mLayers.clear();
    setContentSize({});
}

bool TileMapNode::read(const std::string& path) {
    const std::string text = the<Files>().read(path);
    pugi::xml_document document;
    if (!document.load_buffer(text.data(), text.size())) return false;
    const pugi::xml_node map = document.child("map");
    const pugi::xml_node tiles = map.child("tileset");
    const pugi::xml_node image = tiles.child("image");
    mColumns = map.attribute("width").as_int();
    mRows = map.attribute("height").as_int();
    mTile = {map.attribute("tilewidth").as_float(), map.attribute("tileheight").as_float()};
    if (mColumns < 1 || mRows < 1 || mColumns > MostTilesASide || mRows > MostTilesASide ||
        mColumns * mRows > MostTiles || !isBetween(mTile.width, 1, LargestTile) ||
        !isBetween(mTile.height, 1, LargestTile))
        return false;
    setContentSize({mColumns * mTile.width, mRows * mTile.height});

    const auto folder = std::filesystem::path(path).parent_path();
    // The picture's path counts from the map's folder. It is normalized first because `Files`
    // refuses any "..": "res/maps" with "../tiles/a.png" becomes "res/tiles/a.png".
    mTexture = the<TextureCache>().get(
        (folder / image.attribute("source").as_string()).lexically_normal().generic_string());
    if (!mTexture) return false;
    mFirst = tiles.attribute("firstgid").as_uint(1);
    mSpacing = tiles.attribute("spacing").as_float();
    mMargin = tiles.attribute("margin").as_float();
    if (!isBetween(mSpacing, 0, LargestTile) || !isBetween(mMargin, 0, LargestTile)) return false;
    // The last tile of a row has no spacing behind it, so one is added before dividing. Tiles of
    // 32 with margin 1 and spacing 1 in a picture 67 wide give (67 - 2 + 1) / 33 = 2 columns.
    mPictureColumns = static_cast<int>((mTexture->size().width - 2 * mMargin + mSpacing) /
                                       (mTile.width + mSpacing));
    if (mPictureColumns < 1) return false;

    for (const pugi::xml_node layer : map.children("layer")) {
        if (!layer.attribute("visible").as_bool(true)) continue;
        mLayers.push_back(readNumbers(layer.child("data").text().get()));
        if (static_cast<int>(mLayers.back().size()) != mColumns * mRows) return false;
    }
    return true;
}

void TileMapNode::draw(Renderer& renderer) {
    if (mLayers.empty()) return;
    // Only the tiles under the screen are looked at.
    const Transform toMap = renderer.state().transform.inverse();
    constexpr Size screen = Director::DesignSize;
    Point low = toMap.apply({0, 0});
    Point high = low;
    // The map may be turned or mirrored on the screen, so the box has to enclose all four corners.
    for (const Point corner :
         {Point{screen.width, 0}, Point{0, screen.height}, Point{screen.width, screen.height}}) {
        const Point p = toMap.apply(corner);
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    // Clamps to the map before converting: with 10 columns of width 32, place 100 gives 3, -12
    // gives 0 and 500 gives 9.
    const auto index = [](float place, float side, int count) {
        return static_cast<int>(std::clamp(std::floor(place / side), 0.0f, count - 1.0f));
    };
    const float top = contentSize().height;
    const int left = index(low.x, mTile.width, mColumns);
    const int right = index(high.x, mTile.width, mColumns);
    // Rows count from the top while y grows upwards, so the high edge gives the first row. In a
    // map 320 high with tiles of 32, y from 100 to 300 covers rows 0 to 6.
    const int first = index(top - high.y, mTile.height, mRows);
    const int last = index(top - low.y, mTile.height, mRows);
    for (const auto& layer : mLayers) {
        for (int row = first; row <= last; ++row) {
            for (int column = left; column <= right; ++column) {
                const std::uint32_t cell = layer[row * mColumns + column];
                const std::uint32_t number = cell & TileNumber;
                // This also keeps the unsigned subtraction below from wrapping round.
                if (number < mFirst) continue;
                const int tile = static_cast<int>(number - mFirst);
                const Rect part = {mMargin + (tile % mPictureColumns) * (mTile.width + mSpacing),
                                   mMargin + (tile / mPictureColumns) * (mTile.height + mSpacing),
                                   mTile.width, mTile.height};
                // The number lies beyond the last full row of tiles in the picture.
                if (part.y + part.height > mTexture->size().height) continue;
                Rect box = {column * mTile.width, top - (row + 1) * mTile.height, mTile.width,
                            mTile.height};
                // The box starts at its other edge and runs back, so it covers the same place: x
                // 64 and width 32 become 96 and -32. With both bits set, both changes apply.
                if (cell & MirroredX) box = {box.x + box.width, box.y, -box.width, box.height};
                if (cell & MirroredY) box = {box.x, box.y + box.height, box.width, -box.height};
                renderer.picture(mTexture, part, box);
            }
        }
    }
}

}  // namespace engine

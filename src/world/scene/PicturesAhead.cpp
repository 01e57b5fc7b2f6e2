/*
 * Collects the textures of a coming map and its monsters in the constructor, then draws them one
 * by one as a node of the running scene. Ids that are missing from the tables, and maps without a
 * layout, add nothing.
 */
#include "src/world/scene/PicturesAhead.h"

#include <filesystem>

#include "engine/draw/TextureCache.h"
#include "engine/scene/Renderer.h"
#include "src/tables/Tables.h"
#include "src/world/scene/MapLayout.h"

namespace game {

using namespace engine;

PicturesAhead::PicturesAhead(const SceneCast& cast) {
    addMap(cast.mapId);
    for (const int id : cast.monsters) addMonster(id);
}

void PicturesAhead::addMap(int mapId) {
    const auto* ground = the<Tables>().ScenesGridAndDistributeData.find(mapId);
    const auto layout = ground ? MapLayout::read(ground->mapId) : std::nullopt;
    if (!layout) return;
    const TextureFormatScope fullColour;
    for (const MapLayout::Layer& layer : layout->layers) {
        for (const MapLayout::Element& element : layer.elements) {
            if (element.image.ends_with(".png")) hold(the<TextureCache>().preload(element.image));
        }
    }
}

/// The pixels come with the figure.
void PicturesAhead::addMonster(int monsterId) {
    const MonsterRow* monster = the<Tables>().TB_monster.find(monsterId);
    const auto* figure = monster ? the<Tables>().TB_armature.find(monster->armature) : nullptr;
    if (figure == nullptr) return;
    // A copy of the path, so changing its extension leaves the table's row as it is.
    std::filesystem::path sheet = figure->armatureFile;
    hold(the<TextureCache>().get(sheet.replace_extension(".png")));
}

void PicturesAhead::hold(std::shared_ptr<Texture> picture) {
    if (picture) mPictures.push_back(std::move(picture));
}

void PicturesAhead::draw(Renderer& renderer) {
    for (const auto& picture : mPictures) {
        // One that is still unread is passed over, so it does not hold up those behind it.
        if (picture->onCard || picture->isUnread()) continue;
        // Leaves after a single picture, which limits the work of a frame. The next frame starts
        // from the front again and skips those on the card by then.
        return renderer.picture(picture, {0, 0, 1, 1}, {0, 0, 1, 1});
    }
}

}  // namespace game

#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Texture.h"

namespace engine {

/// One texture of the graphics card: a big one that many small pictures share, or one picture
/// alone.
struct Sheet {
    int width = 0;
    int height = 0;
    TextureFormat format = TextureFormat::Rgba8888;
    /// A shared sheet begins with a few white pixels, so that plain rectangles need no sheet of
    /// their own.
    bool shared = false;
    /// What the renderer keeps for this sheet; ends with it.
    std::shared_ptr<void> onCard;

    struct Area {
        int x, y, width, height;
    };
    /// What is left of a shared sheet. Places that are given back are used again.
    std::vector<Area> free;
    int users = 0;
};

/// Decides where each texture lies on the card. Knows nothing of the card itself, so that the order
/// and number of drawing calls can be tested without one.
class Sheets {
public:
    /// No larger, because one picture that stays keeps its whole sheet on the card.
    static constexpr int SharedSide = 1024;
    static constexpr Point White = {2, 2};

    struct Place {
        std::shared_ptr<Sheet> sheet;
        Sheet::Area area;
        int version;
        /// Tells the places of an earlier renderer from this one's.
        std::shared_ptr<void> owner;
        ~Place();
    };

    /// Where `texture` lies; found when it is asked for the first time.
    const Place& place(const std::shared_ptr<Texture>& texture);
    /// A sheet with white pixels.
    const std::shared_ptr<Sheet>& white();

    /// Textures whose pixels have to go to the card before the next drawing call.
    std::vector<std::shared_ptr<Texture>>& changed() { return mChanged; }

private:
    std::shared_ptr<Sheet> addShared(TextureFormat format);
    void put(Place& place, int width, int height, TextureFormat format);

    std::shared_ptr<void> mOwner = std::make_shared<char>();
    std::vector<std::shared_ptr<Sheet>> mShared;
    std::vector<std::shared_ptr<Texture>> mChanged;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "src/world/scene/SceneRecords.h"

namespace game {

class MapScene;

/// The other players of a map. They wait here and are put on the ground one at a time, so that a
/// crowd does not stall a step; what the server says of one who waits is kept until he is there.
/// In town only so many are shown as the player wants, and all stay listed, so that one who was
/// hidden can come back.
class PlayerQueue {
public:
    explicit PlayerQueue(MapScene& map) : mMap(map) {}

    /// In place of an earlier record of the same player.
    void add(const Player::Record& record);
    void move(const MoveRecord& move);
    /// One who stands there leaves with `fight::PlayerLeft`.
    void remove(std::int64_t id);
    /// What is left out stays as it is.
    void update(std::int64_t id, const std::optional<HaloData>& halo,
                const std::optional<MountData>& mounts);
    /// For one who waits.
    void keepHp(const HpRecord& hp);

    /// Puts the one who has waited longest on the ground, if there is room.
    void loadOne();

private:
    struct Listed {
        Player::Record record;
        /// Where he goes from the line of newcomers, each time that he is put there.
        std::optional<engine::Point> move{};
        std::optional<HpRecord> hp{};
    };

    Listed* find(std::int64_t id);
    void forget(std::int64_t id);
    bool hasRoom() const;

    MapScene& mMap;
    std::vector<Listed> mListed;
};

}  // namespace game

#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Hears when the role has got equipment that is better than what it wears, and lets the player
/// choose. That would take the stick out of his hand in a fight, so there it waits for the town.
class CacheWearEquipTips : public engine::Owner {
public:
    /// The event of an offer: item id to {bag_index, add_fighting}.
    static constexpr const char* OFFERED = "onBetterPieces";

    void registerMsg();

    /// Offers what has been recommended, if the player is in town. Called whenever a map is shown.
    void offer();
    /// Keeps these for the next `offer`.
    void offerLater(const engine::Value& pieces);

private:
    void recvPushData(const engine::Value& message);

    /// What he has not been offered yet: item id to {bag_index, add_fighting}.
    engine::Value mRecommended;
};

}  // namespace game

#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// The open offer of better pieces, "UIWearEquipTips".
class BetterPieceScreen {
public:
    virtual ~BetterPieceScreen() = default;
    /// Takes up what the server recommends meanwhile.
    virtual void offer(const engine::Value& recommended) = 0;
};

/// Hears when the role has got equipment that is better than what it wears, and lets the player
/// choose. That would take the stick out of his hand in a fight, so there it waits for the town.
class CacheWearEquipTips : public engine::Owner {
public:
    void registerMsg();

    /// Offers what has been recommended, if the player is in town. Called whenever a map is shown.
    void offer();

private:
    void recvPushData(const engine::Value& message);

    /// What he has not been offered yet: item id to {bag_index, add_fighting}.
    engine::Value mRecommended;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <optional>
#include <set>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// A piece of the bag that is better than what the role wears in its place.
struct BetterPiece {
    int grid = 0;
    int itemID = 0;
    /// The fight power that it adds.
    std::int64_t gain = 0;
};

/// The open offer of better pieces, "UIWearEquipTips".
class BetterPieceScreen {
public:
    virtual ~BetterPieceScreen() = default;
    /// Takes up what the server recommends meanwhile.
    virtual void offer(const engine::Value& recommended) = 0;
};

/// Hears when the bag holds equipment that is better than what is worn, and lets the player choose.
class CacheWearEquipTips : public engine::Owner {
public:
    void registerMsg();

    /// The slots of the body that a recommendation is about: item id to {bag_index, add_fighting}.
    static std::set<int> slotsOf(const engine::Value& recommended);
    /// The piece that adds the most in one of these slots, by what the role has and wears now. None
    /// when nothing in the bag is better.
    static std::optional<BetterPiece> bestFor(const std::set<int>& slots);

private:
    void recvPushData(const engine::Value& message);
};

}  // namespace game

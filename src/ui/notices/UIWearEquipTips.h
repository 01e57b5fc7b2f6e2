#pragma once

#include <optional>
#include <set>

#include "src/state/bag/CacheWearEquipTips.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Offers equipment that is better than what the role wears: of all that is recommended the piece
/// that adds the most, then the next place of the body. The bag may change while the player thinks,
/// so each piece is compared anew when he takes it, and he never puts on another than he sees.
class UIWearEquipTips : public UIBase, public BetterPieceScreen {
public:
    /// As the server tells it: equipment id to {bag_index, add_fighting}.
    explicit UIWearEquipTips(const engine::Value& recommended);

    void offer(const engine::Value& recommended) override;

protected:
    void onEnter() override;

private:
    void waitForUnlock();
    void showBest();
    void onWear();

    /// Those that the player has not seen to yet.
    std::set<int> mSlots;
    std::optional<BetterPiece> mShown;
};

}  // namespace game

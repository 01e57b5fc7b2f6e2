#pragma once

#include <cstdint>
#include <map>

#include "src/ui/stack/UIBase.h"

namespace game {

/// Offers equipment that is better than what the role wears, as the server recommends it: one place
/// of the body after the other, and for each the piece that adds the most.
class UIWearEquipTips : public UIBase {
public:
    /// Equipment id to {bag_index, add_fighting}.
    explicit UIWearEquipTips(const engine::Value& recommended) { take(recommended); }

protected:
    void onEnter() override;
    void onExit() override;

private:
    struct Piece {
        int itemID = 0;
        int grid = 0;
        std::int64_t gain = 0;
    };

    void take(const engine::Value& recommended);
    /// What the server recommends meanwhile.
    void onOffered(const NotifyEvent& pieces);
    void waitForTurn();
    void showNext();
    /// Where it lies by now: he may have tidied up since it was told.
    static int gridOf(const Piece& piece);
    void onWear();

    /// By their place of the body. The first one is shown.
    std::map<int, Piece> mPieces;
};

}  // namespace game

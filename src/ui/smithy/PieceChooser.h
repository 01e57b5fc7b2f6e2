#pragma once

#include <functional>
#include <string>

#include "src/ui/bag/BagActions.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/common/lists/WornSlots.h"
#include "src/ui/smithy/CellPages.h"

namespace game {

/// The two views from which a piece is chosen: what is worn, and the equipment in the bag. Cells
/// move up whenever the bag changes, so what it tells is the piece and its place, never the cell.
class PieceChooser {
public:
    struct Names {
        /// The button and the panel of each view.
        TabGroup::Tab worn;
        TabGroup::Tab bag;
        /// Followed by 1 to 8.
        std::string slots;
        CellPages::Names pages;
    };
    struct Listeners {
        /// An empty slot or cell gives a record without a count.
        std::function<void(const PointedItem& piece, engine::Widget& cell)> tapped;
        std::function<void()> viewChanged{};
    };

    PieceChooser(const engine::Node& root, const Names& names, Listeners listeners);
    PieceChooser(const PieceChooser&) = delete;

    /// On the worn slots, with everything drawn anew.
    void begin();
    void drawWorn();
    void drawBag();
    /// Draws that one as it is said to be, before the server's word of it may have come.
    void draw(const PointedItem& piece);

private:
    void onCell(int index);

    const Listeners mListeners;
    WornSlots mSlots;
    CellPages mPages;
    TabGroup mViews;
};

}  // namespace game

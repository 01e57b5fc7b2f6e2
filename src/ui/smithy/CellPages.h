#pragma once

#include <functional>
#include <string>
#include <vector>

#include "src/rules/items/ItemRecord.h"
#include "src/ui/common/lists/Pager.h"

namespace game {

/// Pages of three by three cells that show pieces of equipment, packed from the first cell on, with
/// their arrows, their label and maybe a row of dots.
class CellPages {
public:
    /// As the layout has them; `dots` is followed by 1 to 5, or empty.
    struct Names {
        std::string view;
        std::string left;
        std::string right;
        std::string label;
        std::string dots{};
    };

    /// `tapped` hears of empty cells too, and counts from 0.
    CellPages(const engine::Node& root, const Names& names, std::function<void(int index)> tapped);
    CellPages(const CellPages&) = delete;

    /// On as many pages as they need, and at least `leastPages`.
    void show(const std::vector<ItemRecord>& pieces, int leastPages = 1);
    void showFirstPage() { mPager.turnTo(0); }
    engine::Widget& cell(int index) const { return *mCells.at(index); }

private:
    void showDots();

    engine::PageView& mView;
    const std::function<void(int)> mTapped;
    Pager mPager;
    std::vector<engine::Button*> mCells;
    std::vector<engine::Widget*> mDots;
    float mMiddleOfDots = 0;
};

}  // namespace game

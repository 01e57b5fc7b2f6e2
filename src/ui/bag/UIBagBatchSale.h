#pragma once

#include <map>
#include <vector>

#include "src/ui/bag/BagActions.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Offers to sell up to six pieces at once; a tap takes a piece out of the sale.
class UIBagBatchSale : public UIBase {
public:
    /// The grids of equipment that the role has outgrown, the poorest first. What is better than the
    /// piece that he wears in its place is none of it, nor is what the smith has worked on.
    static std::vector<int> outgrown();

    /// A list of grids.
    explicit UIBagBatchSale(const engine::Value& grids);

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch&) override { return false; }

private:
    void refresh();
    void takeOut(int slot);
    void sell();

    /// By their slot, from 1.
    std::map<int, PointedItem> mOffered;
};

}  // namespace game

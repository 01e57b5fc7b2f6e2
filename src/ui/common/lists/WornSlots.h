#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/widget/Widget.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// The eight places on the body, as the piece `worn` lays them out: each shows what is worn there,
/// or what belongs there.
class WornSlots {
public:
    /// The layout names them `prefix` and 1 to 8; they are tagged with that number.
    WornSlots(const engine::Node* root, const std::string& prefix,
              const std::function<void(int slot)>& tapped);

    /// All eight anew, of the own role or of another.
    void show(const std::map<int, ItemRecord>& worn);
    /// A record without a count leaves it empty. A slot that there is not changes nothing.
    void show(int slot, const ItemRecord& item);
    /// Frames that slot and no other; 0 frames none.
    void select(int slot);
    engine::Widget& slot(int number) const { return *mSlots.at(number - 1); }

private:
    std::vector<engine::Widget*> mSlots;
    int mSelected = 0;
};

}  // namespace game

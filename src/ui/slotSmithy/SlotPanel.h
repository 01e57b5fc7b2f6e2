#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "src/rules/growth/GrowthRecords.h"
#include "src/tables/Tables.h"
#include "src/ui/common/lists/WornSlots.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

/// What the three panels of the slot smithy share: the eight worn slots, of which one is always
/// selected, its piece on the anvil, and the rows that say what the next level costs and gives. A
/// panel draws its own detail and sends its own request; it checks no cost, the server judges.
class SlotPanel : public UIPanel {
public:
    /// Everything anew, from the role's record.
    virtual void updatePanel();

protected:
    struct Cost {
        std::int64_t money = 0;
        std::vector<ItemCount> materials;
        /// None where the layout has no line for it.
        std::optional<int> roleLevel{};
    };

    void onEnter() override;
    /// Called only while the selected slot holds a piece.
    virtual void updateDetailPanel() = 0;

    /// The row of the selected slot at that level; none at 0 and beyond the last.
    template <class Rows>
    auto rowAt(const Rows& table, int level) const {
        return table.find(keyAt(level));
    }
    /// The selected slot's entry in one list of the role's record.
    int levelIn(std::map<int, int> EquipUpData::*track) const;

    /// None at the last level.
    void showCost(const std::optional<Cost>& cost);
    /// The piece's own attributes with the whole bonus of this level, and with that of the next.
    template <class Row>
    void showAttributes(const Row* now, const Row* next) {
        showBonus(now ? &now->additive_attribute : nullptr,
                  next ? &next->additive_attribute : nullptr);
    }

    /// The hammer falls. When it lands `notice` is shown and the panel drawn anew.
    void playBlow(bool isGood, const std::string& notice, std::function<void()> atEnd = {});
    /// Whether a tap pays for what the player sees: not before the server has told of the piece and
    /// the role, nor until the hammer has landed.
    bool isReady() const;
    void setSlotsTouchable(bool isTouchable);

    int mCurSelectGridID = 1;
    /// What was drawn for that slot; 0 when it is empty.
    int mCurSelectEquipID = 0;

private:
    using Bonus = std::vector<AttributeValue>;

    int keyAt(int level) const;
    /// Shows what the role has and wears by now; what the hammer has made of it, when it lands.
    void onRoleChanged();
    void showSelection();
    void showMaterials(const std::vector<ItemCount>& materials);
    void showBonus(const Bonus* now, const Bonus* next);

    std::optional<WornSlots> mSlots;
    /// While the hammer falls. The new power is told when it lands.
    FightUpEffect::Hold mBlow;
};

}  // namespace game

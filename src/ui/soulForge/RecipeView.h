#pragma once

#include <string>
#include <vector>

#include "engine/widget/Widget.h"
#include "src/base/Tips.h"

namespace game {

struct EquipmentRow;
struct ItemCount;
struct PharmaceuticalRow;

/// All of the soul forge that tells of the chosen entry: what comes out of the cauldron, the souls
/// that go in, and beside them its attributes and its fee or its chance.
class RecipeView {
public:
    explicit RecipeView(const engine::Widget& root) : mRoot(root) {}

    /// Until the recipe is learned, it offers that in place of the attributes.
    void createForgeRightPage(const EquipmentRow& source) const;
    void createPharmaceuticalRightPage(const PharmaceuticalRow& pill) const;
    /// Question marks everywhere; `terms` stands where the fee or the chance would.
    void setDefaultInfo(const std::string& terms) const;

private:
    using Line = std::vector<TipLine>;

    void showRecipe(const std::string& name, int product, const std::vector<ItemCount>& souls,
                    bool isLearned) const;
    void showPanels(bool isLearned) const;
    engine::Widget& materialSlot(int index) const;
    void updateItemInfo(const EquipmentRow& target) const;
    void updatePharmaceuticalInfo(const PharmaceuticalRow& pill) const;
    void showAttributes(const std::vector<Line>& lines, float gapAfterFirst) const;

    const engine::Widget& mRoot;
};

}  // namespace game

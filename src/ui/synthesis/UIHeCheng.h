#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Synthesis: several lesser items become a better one. Each tab lists entries that unfold into
/// their recipes; the left half shows the recipe chosen last, whatever tab is open by then.
class UIHeCheng : public UIBase {
public:
    /// Begins with the recipe of `product`, if there is one.
    explicit UIHeCheng(const engine::Value& product = {});

protected:
    void onEnter() override;

private:
    /// A heading of the list.
    struct Entry {
        engine::Widget* row = nullptr;
        /// From the best down.
        std::vector<int> products;
        /// Product to its row, while the entry is unfolded.
        std::map<int, engine::Widget*> recipeRows{};
    };

    void onBagChanged();
    void countAvailable();
    bool isAnyAvailable(const std::vector<int>& products) const;
    void showMarks();

    void showMenu(int menu);
    void leadTo(int product);
    void toggle(Entry& entry);
    std::shared_ptr<engine::Widget> makeRecipeRow(int product);

    void choose(int product, engine::Widget& row);
    void showRecipe(int product);
    void showCost();
    void showGrid(int number, int itemId, const TipLine& caption);
    void synthesize(int times);
    void playSynthesized();

    int mWanted;
    std::optional<TabGroup> mTabs;
    std::vector<Entry> mEntries;
    engine::Weak<engine::Widget> mHighlight;
    /// The products that the materials sufficed for, once each.
    std::set<int> isSendHeList;
    /// The product that is shown; 0 before the first choice.
    int selectItmeId = 0;
};

}  // namespace game

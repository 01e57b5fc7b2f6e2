#pragma once

#include <optional>
#include <vector>

#include "src/state/growth/CacheRefineSoul.h"
#include "src/ui/common/lists/ChoiceList.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/ui/soulForge/RecipeView.h"
#include "src/ui/stack/UIBase.h"

namespace game {

enum class UIRefineSoulTabIndex { Forge = 1, Pharmaceutical = 2 };

/// The soul forge: a piece that is strengthened to its limit becomes its successor, for souls and
/// a fee, once its recipe is learned. A second tab, whose button is hidden, brews pills. All
/// requests are `CacheRefineSoul`'s, which the screen follows.
class UIRefineSoul : public UIBase {
public:
    /// {pos, gridId, itemID} names the piece to begin with; `pos` as in `ItemPlace`.
    explicit UIRefineSoul(const engine::Value& selectItem = {});

protected:
    void onEnter() override;

private:
    /// Lists the pieces anew. The chosen one stays chosen; when it is gone, what is in its place.
    void refresh();
    void onItemsChanged();
    void showUIByType(UIRefineSoulTabIndex tab);
    void initForgePage();
    void createForgeList(int cell);
    /// That piece, if it is listed.
    void choose(const ForgeCandidate& wanted);
    void createPharmaceuticalList(int quality);
    void initScrollView();
    void showEntry(int cell);

    /// None on the other tab and in an empty list.
    const ForgeCandidate* chosenPiece() const;
    void learn();
    void compose();
    void onForged() { playRefineSoulEffect(true); }
    void onBrewed(const NotifyEvent& isMade) { playRefineSoulEffect(isMade.data.flag()); }
    void playRefineSoulEffect(bool isMade);
    void showResult(bool isMade);
    void playEffectGetItem();

    std::optional<ForgeCandidate> mPreselected;
    std::optional<TabGroup> mTabs;
    std::optional<TabGroup> mClasses;
    std::optional<TabGroup> mQualities;
    std::optional<ChoiceList> mList;
    std::optional<RecipeView> mRecipe;

    UIRefineSoulTabIndex currentTabIndex = UIRefineSoulTabIndex::Forge;
    /// What can be chosen in the list that is shown: one of the two is empty.
    std::vector<ForgeCandidate> mPieces;
    std::vector<int> mPills;
    int mCell = 0;
    /// The piece or the pill that the cauldron was last asked for; 0 before the first.
    int resoulItemId = 0;
    /// While the cauldron works. A new power is told when it has burst.
    FightUpEffect::Hold mBrew;
};

}  // namespace game

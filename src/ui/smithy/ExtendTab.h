#pragma once

#include <optional>
#include <vector>

#include "src/base/Tips.h"
#include "src/rules/items/SmithyRules.h"
#include "src/ui/smithy/PieceChooser.h"
#include "src/ui/smithy/SlidingDetail.h"
#include "src/ui/smithy/Workbench.h"

namespace game {

/// The tab in which one piece inherits the level, the step or both of another, which is used up.
/// The player chooses that material first, then the heir, then a rune; a rune that he lacks he is
/// offered for ingots.
class ExtendTab : public engine::Owner {
public:
    explicit ExtendTab(const Workbench& bench);

    /// Each time that the tab is shown; nothing is chosen then.
    void initExtendUI();
    /// Something that is worn or carried has changed.
    void followItems();
    void playExtendEffect();

private:
    using Rune = smithy::Rune;

    void updateExtendBodyGrid();
    void updateExtendBagGrid();
    void touchExtendEquipGrid(const PointedItem& piece, engine::Widget& cell);
    void removeImgBox();
    void dropHeir();
    void dropBoth();
    bool areStillThere() const;
    void updateExtendEquipView();
    void updateExtendDetailView();
    void updateExtendMaterialPanel();

    void touchExtendCheckBox(Rune rune);
    /// The heir as that rune would make it.
    ItemRecord heirAfter(Rune rune) const;
    /// What that would add to its power.
    std::int64_t powerFrom(Rune rune) const;
    /// Whether that rune does anything for these two; tells why not. Asked before it is sold, too.
    bool isCanExtend(Rune rune) const;
    void selectExtendMatirial(std::optional<Rune> rune);
    void offerToBuy(Rune rune);
    void reqBuyExtendMatrial(Rune rune);
    /// Tells whoever hands on a piece that he wears why he would miss it; empty if he would not.
    std::vector<TipLine> questionBefore(Rune rune) const;
    void extend();
    void sendExtend(Rune rune);

    const Workbench& mBench;
    PieceChooser mChooser;
    SlidingDetail mDetail;
    engine::Weak<engine::Node> mImgBox;
    std::optional<PointedItem> mMaterial;
    std::optional<PointedItem> mHeir;
    std::optional<Rune> mCurSelectCheckBoxID;
    /// The rune that is being bought, until it is in the bag.
    std::optional<Rune> waitCheckBoxTag;
};

}  // namespace game

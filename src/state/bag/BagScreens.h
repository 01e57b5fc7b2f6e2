#pragma once

#include <vector>

#include "src/base/Tips.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// The open bag, "UIBag".
class BagScreen {
public:
    virtual ~BagScreen() = default;
    /// Plays the effect of using an item.
    virtual void playUseItem() = 0;
};

/// The open smithy, "UISmithy".
class SmithyScreen {
public:
    virtual ~SmithyScreen() = default;
    /// The strengthening of that item took, or it failed and the item is back at 0. Whatever is
    /// selected by now, the level shown for that item is the one that changes.
    virtual void showStrengthened(const ItemPlace& item, bool isTaken) = 0;
    /// Of every refusal; the notice is empty where its code has no text.
    virtual void showSmithyError(const std::vector<TipLine>& notice) = 0;
    virtual void playComposeEffect() = 0;
    virtual void playExtendEffect() = 0;
    virtual void playForgeEffect() = 0;
};

}  // namespace game

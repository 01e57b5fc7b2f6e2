#pragma once

#include "src/ui/common/motion/Countdown.h"
#include "src/ui/items/ItemDetail.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

/// The panel of a pop-up that describes an item. This is what all items have: cell, name, level,
/// the time that is left, and a price.
class ItemProfile : public UIPanel {
public:
    explicit ItemProfile(ItemDetail detail) : mDetail(std::move(detail)) {}

protected:
    void onEnter() override;

    const ItemDetail mDetail;

private:
    void showTimeLeft();
    void showPriceLine();
    /// Without a sign, the text moves to the left edge.
    void showPrice(const std::string& text, const std::string& sign);

    Countdown mTimeLeft;
};

class UIBagEquipProfile : public ItemProfile {
public:
    UIBagEquipProfile(ItemDetail detail, bool isWorn)
        : ItemProfile(std::move(detail)), mIsWorn(isWorn) {}

protected:
    void onEnter() override;

private:
    void showGrowth();
    /// What the smith has made of the place where it is worn: it serves every piece there.
    void showSlot();
    void showAttributes();
    void showSkills();

    const bool mIsWorn;
};

class UIBagItemProfile : public ItemProfile {
public:
    using ItemProfile::ItemProfile;

protected:
    void onEnter() override;
};

}  // namespace game

#pragma once

#include <memory>

#include "src/ui/items/ItemDetail.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// One item in detail over whatever is open: up to two panels, and a column of the opener's
/// buttons. It shows the moment of its opening and is not redrawn. Opened with `showItem`.
class ItemPopup : public UIBase {
public:
    explicit ItemPopup(ItemDetail detail) : mDetail(std::move(detail)) {}
    explicit ItemPopup(const engine::Value& arguments) : ItemPopup(ItemDetail::of(arguments)) {}

protected:
    void onEnter() override;
    /// Either may be none.
    void showPanels(std::shared_ptr<UIPanel> left, std::shared_ptr<UIPanel> right);

    const ItemDetail mDetail;

private:
    void addButton(const ItemPopupButton& wanted, int place);
};

/// For equipment.
class UIBagEquip : public ItemPopup {
public:
    using ItemPopup::ItemPopup;

protected:
    void onEnter() override;
};

/// For all other items, always with the ways to obtain them.
class UIBagItem : public ItemPopup {
public:
    using ItemPopup::ItemPopup;

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch&) override { return false; }
};

}  // namespace game

#pragma once

#include <string>
#include <vector>

#include "src/state/followers/RoleFollowers.h"
#include "src/ui/common/UIPanel.h"

namespace game {

/// The bar of the role's currencies, which screens lay over their upper edge with one line in their
/// `onEnter`, `UIBagMoney::addTo(*this)`. It keeps itself up to date. On the skill screens it shows
/// true qi alone, everywhere else ingots, bound ingots and coins.
class UIBagMoney : public UIPanel {
public:
    static UIBagMoney* addTo(UIBase& owner);

    explicit UIBagMoney(std::string ownerType);
    void updateLabel();

protected:
    void onEnter() override;

private:
    const std::string mUIName;
};

/// The bars that are shown.
class MoneyBars : public CurrencyBars {
public:
    void reg(UIBagMoney* bar);
    void refreshUI() override;

private:
    std::vector<engine::Weak<UIBagMoney>> mBars;
};

}  // namespace game

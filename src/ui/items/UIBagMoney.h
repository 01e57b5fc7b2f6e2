#pragma once

#include <string>

#include "src/ui/stack/UIBase.h"

namespace game {

/// The bar of the role's currencies, which screens lay over their upper edge with one line in their
/// `onEnter`, `UIBagMoney::addTo(*this)`. It keeps itself up to date. On the skill screens it shows
/// true qi alone, everywhere else ingots, bound ingots and coins.
class UIBagMoney : public UIPanel {
public:
    static UIBagMoney* addTo(UIBase& owner);

    explicit UIBagMoney(std::string ownerType);

protected:
    void onEnter() override;

private:
    void updateLabel();

    const std::string mUIName;
};

}  // namespace game

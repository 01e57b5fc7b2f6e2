/*
 * Lays a bar of currency amounts over another screen and rewrites them at every DTRole::CHANGED
 * notice. The owner's type name, kept from construction, decides once on entry which parts are
 * shown.
 */
#include "src/ui/items/UIBagMoney.h"

#include "src/base/NotifyMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

UIBagMoney* UIBagMoney::addTo(UIBase& owner) {
    constexpr int AboveAll = 1000;
    return owner.add(make<UIBagMoney>(owner.getType()), AboveAll);
}

UIBagMoney::UIBagMoney(std::string ownerType) : mUIName(std::move(ownerType)) {
    setPosition({735, 603});
}

void UIBagMoney::onEnter() {
    UIPanel::onEnter();
    if (mUIName == "UISkill" || mUIName == "UISkillInfo") {
        widget("Panel_gold")->setVisible(false);
        widget("Panel_sp")->setPosition({0, 0});
        widget("backSp")->setVisible(true);
    } else {
        widget("labSp")->setVisible(false);
        widget("Image_sp")->setVisible(false);
    }
    // The notice tells only of later changes, so the first amounts are written by the direct call
    // below.
    the<NotifyMgr>().reg(DTRole::CHANGED, callback<&UIBagMoney::updateLabel>(this));
    updateLabel();
}

// Fills all four labels whichever are visible, so it need not know the owner.
void UIBagMoney::updateLabel() {
    setText(root, "labGold", shortAmount(heldOf(Currency::Ingots)));
    setText(root, "labGoldBinding", shortAmount(heldOf(Currency::BoundIngots)));
    setText(root, "labMoney", shortAmount(heldOf(Currency::Coins)));
    setText(root, "labSp", shortAmount(heldOf(Currency::TrueQi)));
}

}  // namespace game

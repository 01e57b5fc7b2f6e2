/*
 * Builds the item pop-ups once, at entry, from the detail they were given. The base first wires
 * the close button and stacks the opener's buttons; the subclass then chooses its panels, for
 * equipment by the mode, and hands them to `showPanels`, which hides a side that has none.
 */
#include "src/ui/items/ItemPopups.h"

#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/items/ItemProfiles.h"
#include "src/ui/items/UIBagGetMethodProfile.h"

namespace game {

using namespace engine;

void ItemPopup::onEnter() {
    UIBase::onEnter();
    whenTapped("btnClose", [this] { close(); });
    for (int place = 0; place < std::ssize(mDetail.buttons); ++place) {
        addButton(mDetail.buttons[place], place);
    }
    tellGuide();
}

void ItemPopup::addButton(const ItemPopupButton& wanted, int place) {
    constexpr Point First{1023, 530};
    constexpr float Apart = 90;
    const std::string picture = wanted.isPlain ? "res/pieces/plain" : "res/pieces/yes";
    Button* const button =
        add(make<Button>(picture + "_N.png", picture + "_S.png", picture + "_D.png"), 1000);
    // The column grows downward from 530: the third button, at place 2, stands at 530 - 180 = 350.
    button->setPosition(First - Point{0, Apart * static_cast<float>(place)});
    button->setName("action");
    button->setContentSize({160, 60});
    button->setTitle(wanted.title);
    button->setTitleSize(30);
    button->titleText().setOutline(1);
    // The level is compared once, at opening: a button that waits for it is not looked at again if
    // the hero rises meanwhile. An equal level is enough.
    setBtnState(button, !wanted.needsLevel ||
                            the<DTBag>().getLv(mDetail.item.itemID) <= the<DTRole>().mLevel);
    addCallBackToGUIButton(button, [this, handler = wanted.handler](Widget&) { handler(*this); });
}

void ItemPopup::showPanels(std::shared_ptr<UIPanel> left, std::shared_ptr<UIPanel> right) {
    PageView* const leftView = widget<PageView>("pagEquip1");
    PageView* const rightView = widget<PageView>("pagEquip2");
    // A panel alone stands by the buttons.
    if (!right) leftView->setPosition(rightView->position());
    for (const auto& [view, panel] : {std::pair(leftView, left), std::pair(rightView, right)}) {
        view->setVisible(panel != nullptr);
        // Each view gets one page at most, so there is nothing to swipe to.
        view->setSwiping(false);
        if (!panel) continue;
        const auto page = make<Panel>(view->contentSize());
        page->addChild(panel);
        view->addPage(page);
    }
}

void UIBagEquip::onEnter() {
    ItemPopup::onEnter();
    const auto profileOf = [this](const ItemRecord& item, bool isWorn) {
        // Made without the buttons, which the pop-up itself has already added; a panel gets the
        // mode, the item and the offer.
        return make<UIBagEquipProfile>(ItemDetail{mDetail.mode, item, mDetail.offer}, isWorn);
    };
    const ItemRecord& item = mDetail.item;
    switch (mDetail.mode) {
        case ItemMode::WEAR: {
            // With nothing worn in that place the left panel is none, and the piece from the bag
            // is shown alone.
            const ItemRecord* worn =
                the<DTRole>().getBodyItem(the<DTBag>().getDressLocation(item.itemID));
            return showPanels(worn ? profileOf(*worn, true) : nullptr, profileOf(item, false));
        }
        case ItemMode::UNDRESS:
        case ItemMode::LOOKUP:
        case ItemMode::LOOKUPOTHER: return showPanels(profileOf(item, true), nullptr);
        case ItemMode::GETMETHOD:
            return showPanels(profileOf(item, false), make<UIBagGetMethodProfile>(item.itemID));
        // The modes left over share this layout; their difference lies in the price line, which
        // the profile writes by the mode.
        default: return showPanels(profileOf(item, false), nullptr);
    }
}

void UIBagItem::onEnter() {
    ItemPopup::onEnter();
    showPanels(make<UIBagItemProfile>(mDetail), make<UIBagGetMethodProfile>(mDetail.item.itemID));
}

}  // namespace game

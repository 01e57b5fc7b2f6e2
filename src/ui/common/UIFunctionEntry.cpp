/*
 * Draws the row of tabs and swaps the feature screen that belongs to them. A number counted from 1
 * is the key to it all: it picks the entry, names and places the tab, and is remembered as the
 * present page. Each change closes the old screen through `UIMgr` before the new one is made and
 * added to `root`. The shown screen is held weakly, so one that has gone by itself leaves
 * `upLayer` empty.
 */
#include "src/ui/common/UIFunctionEntry.h"

#include <array>

#include "src/base/NumberHelpers.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

struct Entry {
    std::string uitype;
    /// Of the main menu; only what has one gets a tab.
    std::string menuKey = {};
};

// The place in this list is the number callers pass, so the empty entries keep the later ones in
// place: "UISkill" is 11 because 8 and 10 are held open. New screens belong at the end.
const std::array Entries = {
    Entry{"UIRole", "juese"}, Entry{"UIBag", "beibao"},
    Entry{"UISmithy"},        Entry{"UIHeroBook"},
    Entry{"UITask"},          Entry{"UIPVP"},
    Entry{"UITollgate"},      Entry{""},
    Entry{"UIShopGold"},      Entry{""},
    Entry{"UISkill"},         Entry{"UILevelClearing"},
    Entry{"UIteamRoom"},      Entry{"UIMail"},
    Entry{"UIWorldEvent"},    Entry{"UIPet"},
    Entry{"UIChat"},          Entry{"UIVip"},
    Entry{"UISociaty"},
};

std::shared_ptr<UIBase> makeScreen(const std::string& type) {
    auto& screens = the<UIMgr>();
    const RoleRecord& role = the<DTRole>();
    if (type == "UIRole")
        return screens.getOpenUILayer(type, Value::table({{"playerId", the<DTRole>().mPlayerID}}));
    if (type == "UISmithy") return screens.getOpenUILayer(type, Value::table({{"back", -1}}));
    if (type == "UISociaty")
        return screens.getOpenUILayer(role.guildID == 0 ? "UISociatyWithoutJoin"
                                                        : "UISociatyAlreadyJoin");
    return type.empty() ? nullptr : screens.getOpenUILayer(type);
}

}  // namespace

UIFunctionEntry::UIFunctionEntry(const Value& firstTab)
    : nCurrentPageIndex(std::max(1, whole(firstTab))) {}

void UIFunctionEntry::onEnter() {
    UIBase::onEnter();
    btn_close = widget<Button>("btn_close");
    addCallBackToGUIButton(btn_close, callback<&UIFunctionEntry::close>(this));
    bool hasTab = false;
    for (int number = 1; number <= std::ssize(Entries); ++number) {
        const std::string& key = Entries[number - 1].menuKey;
        if (!the<OpenIconMgr>().checkIfInOpenList(key)) continue;
        addTab(number);
        hasTab = true;
    }
    if (hasTab) clickContentBtn(nCurrentPageIndex);
}

void UIFunctionEntry::addTab(int number) {
    const std::string picture = "res/icon/function/" + Entries[number - 1].menuKey;
    const auto tab = std::dynamic_pointer_cast<Button>(btn_close->clone());
    tab->setName("tab" + std::to_string(number));
    tab->setTag(number);
    tab->setTitle("");
    tab->setAnchor({0.5f, 0.5f});
    tab->setPictures(picture + "_N.png", picture + "_S.png", picture + "_S.png");
    // The place follows the number, not the count of tabs so far: number 1 stands at 70, number 2
    // at 175 even if 1 has no tab.
    tab->setPosition({70 + 105.0f * static_cast<float>(number - 1), 62});
    addCallBackToGUIButton(tab.get(), [this, number](Widget&) {
        // A second tap on the present tab is ignored while its screen is up, yet opens it again
        // once that has gone.
        if (number != nCurrentPageIndex || !upLayer) clickContentBtn(number);
    });
    root->addChild(tab, 10);
}

void UIFunctionEntry::clickContentBtn(int number) {
    check(number >= 1 && number <= std::ssize(Entries), "UIFunctionEntry: no such tab");
    nCurrentPageIndex = number;
    closeShown();
    if (const auto screen = makeScreen(Entries[number - 1].uitype)) upLayer = root->add(screen);
}

void UIFunctionEntry::closeShown() {
    if (upLayer) the<UIMgr>().closeWithUI(upLayer.get());
    upLayer.reset();
}

void UIFunctionEntry::close() {
    closeShown();
    UIBase::close();
}

void UIFunctionEntry::onExit() {
    UIBase::onExit();
    closeShown();
}

}  // namespace game

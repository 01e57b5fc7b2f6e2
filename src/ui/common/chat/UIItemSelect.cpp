/*
 * Keeps one menu for another player's name and opens private chat from it. A further call moves
 * the open menu and changes its player instead of stacking a second. The menu takes no touch
 * beside its buttons, so a screen below registers a listener that closes it.
 */
#include "src/ui/common/chat/UIItemSelect.h"

#include <algorithm>

#include "src/state/role/DTRole.h"
#include "src/state/social/ChatMgr.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

void WhisperScreen::open(const std::string& name) {
    constexpr int PrivateTab = 5;
    auto* const chat = dynamic_cast<WhisperScreen*>(the<UIMgr>().getTopUI());
    if (chat != nullptr) return chat->whisperTo(name);
    // One that other screens have covered would be no help.
    the<UIMgr>().openInTown("UIChat", Value::table({{"channel", PrivateTab}, {"name", name}}));
}

void UIItemSelect::showSelectView(const Player& player, Point place) {
    if (auto* menu = the<UIMgr>().get<UIItemSelect>()) {
        menu->mPlayer = player;
        menu->mPlace = place;
        menu->updateView();
    } else {
        the<UIMgr>().open<UIItemSelect>(player, place);
    }
}

void UIItemSelect::closeAtTouchOn(UIBase& screen) {
    Node* const aboveAll = screen.add(make<Node>(), 1);
    // Returning false leaves the touch unclaimed, so the widget under it can still react.
    the<Touches>().add(aboveAll, [](const Touch&) {
        closeSelectView();
        return false;
    });
}

void UIItemSelect::closeSelectView() {
    the<UIMgr>().closeIfOpen("UIItemSelect");
}

void UIItemSelect::onEnter() {
    UIBase::onEnter();
    whenTapped("BtnPrivateChat", [this] {
        close();
        // `mPlayer` is read after `close`, so the closed menu has to stay alive until this handler
        // returns.
        WhisperScreen::open(mPlayer.name);
    });
    whenTapped("BtnAddFriend", [this] { close(); });
    whenTapped("BtnShowInfo", [this] {
        close();
        if (mPlayer.id) the<DTRole>().sendGetOtherRole(*mPlayer.id);
    });
    updateView();
}

void UIItemSelect::updateView() {
    constexpr float Drop = 200;
    // A name at height 500 puts the menu at 300, one at 150 puts it at 0 rather than below the
    // edge.
    root->setPosition({mPlace.x, std::max(mPlace.y - Drop, 0.0f)});
    setBtnState(widget("BtnShowInfo"), mPlayer.id.has_value());
}

}  // namespace game

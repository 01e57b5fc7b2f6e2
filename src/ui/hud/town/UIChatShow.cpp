/*
 * Opens the chat on a tap, keeps the unread mark in step with ChatMgr and slides the panel between
 * two fixed spots.
 */
#include "src/ui/hud/town/UIChatShow.h"

#include "engine/scene/Actions.h"
#include "src/base/NotifyMgr.h"
#include "src/state/social/ChatMgr.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

constexpr Point ChatAtHome{348, 19};
constexpr Point ChatAside{0, 19};

}  // namespace

UIChatShow::UIChatShow() : HudPanel("res/ui/UIChatShow.json") {
    setPosition(ChatAtHome);
    addCallBackToGUIButton(widget("BtnChat"), [](Widget&) { the<UIMgr>().openByType("UIChat"); });
    the<NotifyMgr>().reg(ChatMgr::UNREAD, callback<&UIChatShow::showUnread>(this));
    showUnread();
}

void UIChatShow::moveChatMsgLayer(bool isAside) {
    // Ends a slide still under way, so that closing the menu right after opening it does not leave
    // two moves at odds.
    stopAllActions();
    runAction(act::moveTo(0.2, isAside ? ChatAside : ChatAtHome));
}

void UIChatShow::showUnread() {
    widget("IconTips")->setVisible(the<ChatMgr>().hasUnread());
}

}  // namespace game

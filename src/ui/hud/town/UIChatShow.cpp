#include "src/ui/hud/town/UIChatShow.h"

#include "engine/scene/Actions.h"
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
    addCallBackToGUIButton(widget("BtnChat"), callback<&UIChatShow::openChat>(this));
    the<NotifyMgr>().reg(ChatMgr::UnreadEvent, callback<&UIChatShow::onUnread>(this));
}

void UIChatShow::moveChatMsgLayer(bool isAside) {
    stopAllActions();
    runAction(act::moveTo(0.2, isAside ? ChatAside : ChatAtHome));
}

void UIChatShow::onUnread(const NotifyEvent&) {
    widget("IconTips")->setVisible(true);
}

void UIChatShow::openChat() {
    the<UIMgr>().openByType("UIChat");
    widget("IconTips")->setVisible(false);
}

}  // namespace game

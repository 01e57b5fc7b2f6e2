#include "src/ui/hud/UIMarqueeMsgShow.h"

#include "engine/scene/Actions.h"
#include "src/base/NotifyMgr.h"
#include "src/state/social/ChatMgr.h"
#include "src/ui/common/chat/ChatLines.h"

namespace game {

using namespace engine;

UIMarqueeMsgShow::UIMarqueeMsgShow(bool isInFight)
    : HudPanel("res/ui/UIMarqueeMsgShow.json"), holesClipper(widget("holesClipper")) {
    if (isInFight) holesClipper->setPosition(widget("pointInFight")->position());
    the<NotifyMgr>().reg(ChatMgr::MARQUEE, callback<&UIMarqueeMsgShow::onLine>(this));
}

void UIMarqueeMsgShow::onLine(const NotifyEvent& event) {
    updateMarqueeMsgTB(ChatMessage::of(event.data));
}

void UIMarqueeMsgShow::updateMarqueeMsgTB(const ChatMessage& line) {
    if (marqueeMsgTB.size() == MostWaiting) marqueeMsgTB.pop_front();
    marqueeMsgTB.push_back(line);
    if (!holesClipper->isVisible()) playNext();
}

void UIMarqueeMsgShow::playNext() {
    constexpr float Speed = 100;
    holesClipper->removeAllChildren();
    holesClipper->setVisible(!marqueeMsgTB.empty());
    if (marqueeMsgTB.empty()) return;

    Widget* line = holesClipper->add(getMarqueeWidget(marqueeMsgTB.front()));
    marqueeMsgTB.pop_front();
    const Size window = holesClipper->contentSize();
    const float width = line->contentSize().width;
    const float distance = width + window.width;
    line->setPosition({window.width + width / 2, window.height / 2});
    line->runAction(act::sequence(act::moveBy(distance / Speed, {-distance, 0}),
                                  act::call([this] { playNext(); })));
}

}  // namespace game

/*
 * Queues incoming lines and moves them through a clipped strip, one at a time. A MARQUEE notice is
 * turned into a ChatMessage and queued; playNext makes the first one a widget, and advance shifts
 * it until it has left and calls playNext again. The visibility of holesClipper doubles as the
 * sign that a line is passing.
 */
#include "src/ui/hud/UIMarqueeMsgShow.h"

#include "src/base/NotifyMgr.h"
#include "src/state/social/ChatMgr.h"
#include "src/ui/common/chat/ChatLines.h"

namespace game {

using namespace engine;

UIMarqueeMsgShow::UIMarqueeMsgShow(bool isInFight)
    : HudPanel("res/ui/UIMarqueeMsgShow.json"), holesClipper(widget("holesClipper")) {
    // Hidden before updates begin, because advance takes the first child of a visible strip
    // without asking whether there is one.
    holesClipper->setVisible(false);
    if (isInFight) holesClipper->setPosition(widget("pointInFight")->position());
    the<NotifyMgr>().reg(ChatMgr::MARQUEE, callback<&UIMarqueeMsgShow::onLine>(this));
    setUpdate([this](float seconds) { advance(seconds); });
}

void UIMarqueeMsgShow::onLine(const NotifyEvent& event) {
    updateMarqueeMsgTB(ChatMessage::of(event.data));
}

void UIMarqueeMsgShow::updateMarqueeMsgTB(const ChatMessage& line) {
    if (marqueeMsgTB.size() == MostWaiting) marqueeMsgTB.pop_front();
    marqueeMsgTB.push_back(line);
    // While a line passes, the new one only waits; advance will fetch it.
    if (!holesClipper->isVisible()) playNext();
}

void UIMarqueeMsgShow::playNext() {
    holesClipper->removeAllChildren();
    holesClipper->setVisible(!marqueeMsgTB.empty());
    if (marqueeMsgTB.empty()) return;

    Widget* line = holesClipper->add(getMarqueeWidget(marqueeMsgTB.front()));
    marqueeMsgTB.pop_front();
    const Size window = holesClipper->contentSize();
    // Starts just outside the right edge. With a window of 400 and a line of 100, x runs from 450
    // to -50, which takes 5 seconds at Speed 100.
    line->setPosition({window.width + line->contentSize().width / 2, window.height / 2});
}

void UIMarqueeMsgShow::advance(float seconds) {
    constexpr float Speed = 100;
    // In a cut-scene nobody could read it.
    if (!holesClipper->isShown()) return;
    Node& line = *holesClipper->children().front();
    line.setPosition(line.position() - Point{Speed * seconds, 0});
    // playNext removes this widget, so `line` must not be used after it.
    if (line.x() <= -line.contentSize().width / 2) playNext();
}

}  // namespace game

#pragma once

#include <deque>

#include "src/state/social/ChatMessage.h"
#include "src/ui/hud/HudPanel.h"

namespace game {

struct NotifyEvent;

/// The strip through which the system's lines and those of horns pass, one after the other. It is
/// hidden while none does, and in a fight it keeps to the upper edge. During a cut-scene they wait.
class UIMarqueeMsgShow : public HudPanel {
public:
    /// More would take minutes to pass; the oldest that waits gives way.
    static constexpr std::size_t MostWaiting = 30;

    explicit UIMarqueeMsgShow(bool isInFight);

    void updateMarqueeMsgTB(const ChatMessage& line);

private:
    void onLine(const NotifyEvent& event);
    void playNext();
    void advance(float seconds);

    engine::Widget* const holesClipper;
    /// Those that wait; a line becomes a widget only when its turn has come.
    std::deque<ChatMessage> marqueeMsgTB;
};

}  // namespace game

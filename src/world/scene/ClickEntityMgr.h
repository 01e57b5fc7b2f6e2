#pragma once

#include <string>

#include "engine/base/Geometry.h"

namespace game {

class Npc;

/// Turns a tap on somebody's body into a talk. The HUD hands it touches, in screen coordinates,
/// before its stick sees them; each operation says whether the touch is taken.
class ClickEntityMgr {
public:
    /// The NPC whose body is there; none on bare ground.
    Npc* getEntity(engine::Point point) const;
    /// Asks the server what this one has to say, which it tells `PlotMgr`. `opensUi` is false at the
    /// end of a quest's talk.
    static void npcDeal(const Npc& npc, bool opensUi = true);
    /// Whoever was asked last has been asked at the end of a quest's talk.
    bool isTalkBehind() const { return mIsTalkBehind; }

    bool onTouchBegan(engine::Point point);
    bool onTouchMoved(engine::Point point);
    /// A tap counts when it ends on the one that it began on.
    bool onTouchEnded(engine::Point point);
    bool onTouchCancelled();

private:
    bool isOnSelected(engine::Point point) const;
    void tintSelected(bool isTinted) const;

    std::string selectedEntityId;
    bool mIsTalkBehind = false;
};

}  // namespace game

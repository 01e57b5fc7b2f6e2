#pragma once

#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"
#include "engine/data/Value.h"

namespace game {

class Npc;

/// Turns a tap on somebody's body into a talk, and shows what the server says that people in town
/// have to say. The HUD hands it touches, in screen coordinates, before its stick sees them; each
/// operation says whether the touch is taken.
class ClickEntityMgr : public engine::Owner {
public:
    void registerMsg();

    /// The NPC whose body is there; none on bare ground.
    Npc* getEntity(engine::Point point) const;
    /// Asks the server what this one has to say. `opensUi` is false at the end of a quest's talk.
    static void npcDeal(const Npc& npc, bool opensUi = true);

    bool onTouchBegan(engine::Point point);
    bool onTouchMoved(engine::Point point);
    /// A tap counts when it ends on the one that it began on.
    bool onTouchEnded(engine::Point point);
    bool onTouchCancelled();

private:
    void responsePlot(const engine::Value& message);
    bool isOnSelected(engine::Point point) const;
    void tintSelected(bool isTinted) const;

    std::string selectedEntityId;
    /// Whoever was asked last has been asked at the end of a quest's talk.
    bool mIsTalkBehind = false;
};

}  // namespace game

/*
 * Plays an effect once and reports two moments, one at a frame event and one at the end. Both
 * reports pass through shared closures, so the order holds whether the event comes, is lacking or
 * nothing can be played.
 */
#include "src/ui/common/motion/Flourish.h"

#include <memory>
#include <utility>

#include "src/world/resources/Figures.h"
#include "src/world/resources/SoundMgr.h"

namespace game {

using namespace engine;

void Flourish::playOn(Node& parent) const {
    // All copies share one function, which is emptied before it is called; the frame event and the
    // end can both come here, and only the first has an effect.
    const auto tellEvent = [waiting = std::make_shared<std::function<void()>>(atEvent)] {
        if (const auto call = std::exchange(*waiting, {})) call();
    };
    const auto finish = [tellEvent, atEnd = atEnd] {
        tellEvent();
        if (atEnd) atEnd();
    };
    const auto made = createArmature("res/ui/effect/" + figure + "/" + figure + ".export", figure);
    if (!made || (movement.empty() ? made->movements().empty() : !made->hasMovement(movement))) {
        finish();
        return;
    }
    made->setPosition(place);
    made->setFrameHandler([tellEvent, event = event](Armature&, const FrameEvent& frame) {
        if (frame.text == event) tellEvent();
    });
    made->setMovementHandler([finish](Armature& played, MovementEvent what, const std::string&) {
        if (what != MovementEvent::Complete) return;
        // Removed before the end is told, so that atEnd finds the figure gone.
        played.removeFromParent();
        finish();
    });
    parent.addChild(made, z);
    made->play(movement, Armature::Loop::Once);
}

void ring() {
    constexpr int Sound = 26030061;
    the<SoundMgr>().playerSouncById("", Sound);
}

}  // namespace game

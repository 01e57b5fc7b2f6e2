/*
 * Dims a widget when a touch begins and turns it white at any later phase but Moved; Ended alone
 * calls tapped, after the colour is back.
 */
#include "src/ui/hud/town/PressedTint.h"

#include "src/base/Colors.h"
#include "src/base/NodeHelpers.h"

namespace game {

using namespace engine;

void tintWhilePressed(Widget& widget, std::function<void()> tapped) {
    whenTouched(&widget, [tapped = std::move(tapped)](Widget& touched, TouchPhase phase) {
        if (phase == TouchPhase::Moved) return;
        touched.setColor(phase == TouchPhase::Began ? colors::Dim : colors::White);
        if (phase == TouchPhase::Ended) tapped();
    });
}

}  // namespace game

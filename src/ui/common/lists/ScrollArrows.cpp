/*
 * Ties two arrows to a scroll view through a listener that hides the one whose end has been
 * reached.
 */
#include "src/ui/common/lists/ScrollArrows.h"

namespace game {

using namespace engine;

void showScrollArrows(ScrollView& view, Node& up, Node& down) {
    // Measured once; the listener keeps this answer even if the content grows later.
    const bool isLong = view.innerSize().height > view.contentSize().height;
    const auto show = [&up, &down, isLong](ScrollEvent at) {
        up.setVisible(isLong && at != ScrollEvent::Top && at != ScrollEvent::BounceTop);
        down.setVisible(isLong && at != ScrollEvent::Bottom && at != ScrollEvent::BounceBottom);
    };
    // The listener holds references, so both arrows have to live as long as it does.
    view.setScrollListener(show);
    show(ScrollEvent::Top);
}

}  // namespace game

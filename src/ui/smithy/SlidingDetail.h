#pragma once

#include <string_view>

#include "engine/scene/Actions.h"
#include "engine/widget/Widget.h"

namespace game {

/// A panel that slides in from the right, to where the layout has it, and covers the cells from
/// which its piece was chosen. While it moves the screen takes no touch.
class SlidingDetail {
public:
    /// It begins hidden.
    SlidingDetail(engine::Widget& root, std::string_view name);

    void slideIn();
    void slideOut();
    /// At once.
    void hide();

private:
    void slide(engine::ActionPtr move);
    engine::Point outside() const;

    engine::Widget& mRoot;
    engine::Widget& mPanel;
    const engine::Point mInside;
};

}  // namespace game

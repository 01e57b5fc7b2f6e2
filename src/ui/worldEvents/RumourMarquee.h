#pragma once

#include "engine/scene/Node.h"

namespace game {

/// When the events are renewed and what others have found in them, running from right to left
/// through its parent, which clips it.
class RumourMarquee : public engine::Node {
protected:
    void onEnter() override;

private:
    void showLines();
    void advance(float seconds);
};

}  // namespace game

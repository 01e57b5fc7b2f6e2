#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// The four challenges of every day, a tile each: elite copies, team copies, the labyrinth and the
/// world events. A tile that is unlocked opens its screen over this one.
class UIDailyChallenge : public UIBase {
protected:
    void onEnter() override;
};

}  // namespace game

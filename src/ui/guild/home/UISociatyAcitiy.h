#pragma once

#include "src/ui/stack/UIPanel.h"

namespace game {

/// What a guild does together. There is one entry, whatever the day: the way to the contest.
class UISociatyAcitiy : public UIPanel {
protected:
    void onEnter() override;
};

}  // namespace game

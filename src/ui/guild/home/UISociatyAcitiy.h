#pragma once

#include "src/ui/stack/UIPanel.h"

namespace game {

class UISociatyAlreadyJoin;

/// What a guild does together. There is one entry, whatever the day: the way to the contest.
class UISociatyAcitiy : public UIPanel {
public:
    explicit UISociatyAcitiy(UISociatyAlreadyJoin&) {}

protected:
    void onEnter() override;
};

}  // namespace game

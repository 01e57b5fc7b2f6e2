#pragma once

#include "engine/scene/Scheduler.h"
#include "engine/widget/Text.h"

namespace game {

/// What is left of a fight's time, counted down in a text. It is only shown: the server says when
/// the time is up, and counts on while the game stalls.
class TimeLimit {
public:
    explicit TimeLimit(engine::Text& text) : mText(text) {}

    /// Begins anew; without any time the text is hidden.
    void start(int seconds);

private:
    void show();

    engine::Text& mText;
    engine::Timer fightSchedule;
    double mEndsAt = 0;
    int mShown = -1;
};

}  // namespace game

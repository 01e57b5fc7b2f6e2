#pragma once

#include <functional>

#include "engine/base/Callback.h"
#include "engine/scene/Scheduler.h"
#include "engine/widget/Text.h"

namespace game {

/// The two large countdowns of a world boss's scene. The one before the fight holds it back:
/// nobody thinks and the player cannot steer until it is over. The one before the next boss is only
/// shown.
class WorldBossCountdown : public engine::Owner {
public:
    WorldBossCountdown(engine::Text& caption, engine::Text& time, std::function<void()> onStart);

    /// Counts down to the fight, anew if it has begun to. When the states of the bosses are not known
    /// yet it begins with the server's answer about them, whatever that says.
    void worldBossHandler();

private:
    void worldBossRef();
    void startCountdown();
    void countToStart();
    void countToNextBoss();
    void show(const std::string& caption, const std::string& time);
    void end();

    engine::Text& bigDesc;
    engine::Text& bigTime;
    const std::function<void()> mOnStart;
    engine::Timer updateBigObj;
    int readyTime = 0;
    double bigTimeClock = 0;
};

}  // namespace game

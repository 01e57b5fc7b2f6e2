#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// How often the role may still enter copies today.
class CacheDailyChallenge : public engine::Owner {
public:
    int eliteLeftTimes = 0;
    int teamLeftTimes = 0;

    void registerMsg();

private:
    void recvDailyData(const engine::Value& message);
};

}  // namespace game

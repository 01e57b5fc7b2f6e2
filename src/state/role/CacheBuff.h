#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/scene/Scheduler.h"
#include "src/state/followers/SceneFollowers.h"

namespace game {

/// The buffs that the server gives to players. They outlast a change of scene: a figure that comes
/// later begins with what is left of them.
class CacheBuff : public engine::Owner {
public:
    /// The event of every second that passes for the buffs.
    static constexpr const char* COUNTED = "onBuffsCounted";

    void registerMsg();
    /// The server gives and ends buffs; only a logout forgets them.
    void clean();

    /// With the seconds left by now; a buff without any stands until the server ends it.
    std::vector<ServerBuff> getBuffsByPlayerId(std::int64_t playerId) const;

private:
    void change(const engine::Value& message);
    void remove(const engine::Value& message);
    void countDown();

    /// Player to buff.
    std::map<std::int64_t, std::map<int, ServerBuff>> mBuffs;
    engine::Timer mCountdown;
};

}  // namespace game

#pragma once

#include "src/world/arena/PVPMgr.h"

namespace game {

/// Puts what the arena's fight wants shown onto the running scene and its heads-up display.
class ArenaDisplay : public ArenaHud {
public:
    void startCountdown(std::optional<int> seconds) override;
    void addRivalHpMpBar(const std::string& entityId) override;
    void createSettlementUI(const ArenaResult& result) override;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/base/Follower.h"
#include "src/world/scene/SceneGuests.h"

namespace game {

class Player;
struct NotifyEvent;

struct ArenaResult {
    bool win = false;
    std::int64_t arena_point = 0;
    std::int64_t exp = 0;
};

/// What the arena's fight has shown above the map. All of it ends with the scene.
class ArenaHud {
public:
    virtual ~ArenaHud() = default;
    virtual void startCountdown(std::optional<int> seconds) = 0;
    virtual void addRivalHpMpBar(const std::string& entityId) = 0;
    virtual void createSettlementUI(const ArenaResult& result) = 0;
};

/// The fight of two heroes in the arena, which nobody steers: after a salute both are handed to
/// minds. The server names the rival and decides the end. The rival's figure may be loaded before
/// or after any of that, so he is looked up each time and takes part from whenever he is there.
class PVPMgr : public ArenaFight, public engine::Owner {
public:
    void registerMsg();
    void updateRival(float seconds) override;
    void destroy() override;

    /// None before he is named and loaded.
    Player* getRival() const;

private:
    /// The rival may be named while the arena is still loading, and the duel decided.
    enum class Phase { Idle, Named, Salute, Fighting, Over };

    void onRivalIdAndTimeGet(const engine::Value& message);
    void onSettlementDataGet(const engine::Value& message);
    void salute();
    void createVSAnim();
    void beginFight();
    void playerDie(const NotifyEvent& event);
    void endFight();

    Phase mPhase = Phase::Idle;
    std::optional<std::int64_t> rivalId;
    std::optional<int> remainTime;
    /// Still to be shown.
    std::optional<ArenaResult> mResult;
    /// Whether he has his team and his bar.
    bool mIsRivalPrepared = false;
};

}  // namespace game

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Scheduler.h"
#include "src/world/components/SkillFrame.h"
#include "src/world/entity/Entity.h"

namespace game {

struct BarrierRecord {
    /// The server's, or a local one.
    std::int64_t id = 0;
    /// Its row of TB_barrier.
    int barrierId = 0;
    engine::Point position;
    ELEMENTDIRE direction = ELEMENTDIRE::LEFT;
};

/// Each is also the name of the movement that shows it.
enum class BarrierState { stand, trigger, attack, behit, cool, die };

/// A thing that stands in a fight: a jar to break, a gate that walls off a way, a trap that
/// strikes. Which of these it is, its row says. It keeps the tiles under it blocked until it dies,
/// moves off or is removed.
///
/// Its states are its own, so `isDead` is never true of it.
class Barrier : public Entity {
public:
    /// None without a row.
    static std::shared_ptr<Barrier> create(Stage& stage, const BarrierRecord& record);
    Barrier(Stage& stage, std::int64_t serverOrLocalId, const BarrierRow& row);

    /// None until it has entered.
    std::optional<BarrierState> curState() const { return mCurState; }

    Moved update(float seconds) override;
    /// Frees its tiles, and has the walk areas joined that it kept apart.
    void onRemoved() override;
    void animationCompleteEvent(const std::string& movement) override;
    /// By the name of one of its states.
    void turnTo(std::string_view newState, bool isForced = false) override;
    void turnToBeHit(Entity& attacker, BoxAttackType type, std::optional<double> pause) override;
    void beHitSpecial() override;

    /// Called once, when it dies.
    std::function<void()> onSelfDie;

protected:
    void onEnter() override;

private:
    void turnTo(BarrierState newState);
    bool isStateChangeValid(BarrierState newState) const;
    void startAttackTimers();
    void attack();
    void onAttackEnd();
    void unScheduleAllEntitys();
    std::vector<Tile> getAllObstructBlocks() const;
    void releaseBlocks();

    std::optional<BarrierState> mCurState;
    std::vector<Tile> mObstructBlocks;
    SkillFrame mSkillFrame{*this};
    engine::Timer mInterval;
    /// Until the one attack that follows being triggered, or fading in.
    engine::Timer mWindUp;
    engine::Timer mCooldown;
};

}  // namespace game

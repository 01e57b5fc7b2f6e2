#pragma once

#include <functional>

#include "practice/fight/Fight.h"
#include "practice/fight/Strikers.h"

namespace practice {

/// A world boss against all who come, of the level that they have. It appears when the first client
/// has counted down, and residents strike it too, hard enough that it falls in time whatever the
/// players do. A boss whose row has a `timing_monster` comes back after so many seconds until the
/// time is up.
class BossFight : public Fight {
public:
    /// What a client counts down before it lets its player fight.
    static constexpr int CountdownSeconds = 15;

    /// For somebody of that level, who is about to enter. `onChanged` is called when the boss has
    /// appeared and when all is over.
    BossFight(Server& server, const game::WorldbossServerRow& boss, int level,
              std::function<void()> onChanged);

    bool hasAppeared() const { return mHasAppeared; }
    /// Of the countdown.
    int secondsToWait() const;

private:
    void onMapBegun() override;
    void onTimeUp() override;
    double blowOf(std::int64_t mate, const Target& monster) override;
    void onStruck(std::int64_t striker, const Target& monster, double amount) override;
    void onCleared() override;
    void onWon(Role& role) override;
    void onLost(Role& role) override;
    std::vector<int> furtherMonsters() const override { return mBoss.monster; }

    bool comesBack() const { return mBoss.timing_monster > 0; }
    void sendBoss();
    /// By the role's place among the strikers; nothing for an onlooker.
    Prize prizeOf(const Role& role, bool isKilled) const;
    Value resultOf(const Prize& prize) const;
    /// Whoever has struck and gone has earned his share too.
    void sendPrizes(bool isKilled) const;
    void end(bool isKilled);

    const game::WorldbossServerRow& mBoss;
    const std::function<void()> mOnChanged;
    const game::MonsterRow* mMonster = nullptr;
    /// Of all residents together.
    double mPower = 0;
    bool mHasAppeared = false;
    Strikers mStrikers;
    std::int64_t mLastStriker = 0;
};

}  // namespace practice

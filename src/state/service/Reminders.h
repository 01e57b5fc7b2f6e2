#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// What the server says waits for the player on screens that are closed: the day's sign-in, cards
/// to turn, daily goals to claim. The town marks the ways there.
class Reminders : public engine::Owner {
public:
    /// The cards' number has changed; the data is the turns that are left.
    static constexpr const char* CARDS_CHANGED = "onTrunCardCountChange";
    static constexpr const char* GOALS_CHANGED = "onGoalRewardNumberChange";
    /// Nobody has to be reminded of the day's sign-in any more.
    static constexpr const char* SIGN_SEEN = "onSignReminderSeen";

    void registerMsg();

    /// Whether the role in play has been told that it may sign in, and has neither looked nor signed
    /// since.
    bool remindFlag() const;
    void clearRemindFlag();

    /// As last pushed; none before that, and once the cards' screen has forgotten it.
    std::optional<int> trunCardCount;
    /// Tells the town how many turns are left.
    static void trunCardBtnEffect(int turnsLeft);

    /// How many daily goals can be claimed.
    int rewardNumber = 0;

private:
    void recvCanSign(const engine::Value& message);
    void recCanTrunCard(const engine::Value& message);
    void recvUpdateGetTask(const engine::Value& message);

    /// The role that was told.
    std::optional<std::int64_t> mMaySignIn;
};

}  // namespace game

#pragma once

#include <map>
#include <string>

#include "engine/scene/Node.h"

namespace game {

struct NotifyEvent;

/// Keeps the player from being locked into a scene from which only the server can lead on. Whoever
/// waits for its word there says so here, and when it is late the player is offered a way out. The
/// waiting goes on: a server may well gather a team for longer. The watch is a child of the scene,
/// and ends with it.
class DeadEndWatch : public engine::Node {
public:
    /// The event that asks for the button by which a fight is left.
    static constexpr const char* FightStandsStill = "onFightStandsStill";

    /// From a fight the way out is its own button, from elsewhere the login.
    enum Awaited { NextScene = 1, DuelResult, Progress };

    static DeadEndWatch& ofRunningScene();

    /// It is due in so many seconds, and every half minute after that the player is asked whether he
    /// wants to go. Saying it again does not put it off.
    void await(Awaited what, double seconds = 0);
    /// For a duel with this limit from now on; 0 when none is known.
    void awaitDuelResult(int seconds);
    void stopAwaiting(Awaited what) { stopAction(what); }
    /// For a fight without a clock, whose way out the guide has taken away: awaits progress
    /// whenever the next move is the server's. A player may do nothing for as long as he likes.
    void followFight();

protected:
    void onExit() override;

private:
    void onHurtReported(const NotifyEvent& event);
    void lookAtFight();
    bool isServersMove();

    /// Those whose hurt is reported and not answered, with the hit points that they had then.
    std::map<std::string, double> mHurt;
};

}  // namespace game

#pragma once

#include <map>
#include <string>

#include "engine/scene/Node.h"

namespace game {

struct NotifyEvent;

/// Keeps the player from being locked into a scene from which only the server can lead on, when the
/// one message that does so is lost or unreadable. Heartbeats do not show that, so whoever waits
/// for such a message says so here. The watch is a child of the scene, and ends with it.
class DeadEndWatch : public engine::Node {
public:
    /// The event that asks for the button by which a fight is left.
    static constexpr const char* FightStandsStill = "onFightStandsStill";

    /// Without a scene or a duel's result the line counts as lost. A fight may stand still for
    /// reasons that the client does not know, so there the player is only offered the way out.
    enum Awaited { NextScene = 1, DuelResult, Progress };

    static DeadEndWatch& ofRunningScene();

    /// It is due in so many seconds and may be half a minute late. Saying it again does not put it
    /// off.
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

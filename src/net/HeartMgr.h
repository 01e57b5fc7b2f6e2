#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/scene/Scheduler.h"

namespace game {

/// Finds out when the line to the game server is dead. It sends a heartbeat every ten seconds,
/// whoever else talks: a fight reports all the time, and would never notice that nobody listens.
/// One that cannot be sent or is not answered in time counts as a lost line. Then the client stops
/// listening and a dialog leads the player back to the login.
class HeartMgr : public engine::Owner {
public:
    /// Something has been sent.
    void checkSendMsg();
    void timeOutOfLine();
    void stop();

private:
    void sendToServerHeat();
    void serverToClientHeat(const engine::Value& message);
    void backToLogin();

    engine::Timer mBeat;
    engine::Timer mAnswer;
    /// Whether anything has been sent since the last beat.
    bool mIsTalking = false;
};

}  // namespace game

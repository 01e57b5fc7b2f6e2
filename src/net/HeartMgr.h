#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/scene/Scheduler.h"

namespace game {

/// Finds out when the line to the game server is dead. Ten seconds after the last request, or after
/// the oldest that waits for an answer, it sends a heartbeat; one that cannot be sent or is not
/// answered in time counts as a lost line. Then the client stops listening and a dialog leads the
/// player back to the login.
class HeartMgr : public engine::Owner {
public:
    /// The next beat is due ten seconds from now.
    void checkSendMsg();
    void timeOutOfLine();
    void stop();

private:
    void sendToServerHeat();
    void serverToClientHeat(const engine::Value& message);
    void backToLogin();

    engine::Timer mBeat;
    engine::Timer mAnswer;
};

}  // namespace game

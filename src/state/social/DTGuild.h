#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// The open guild screen of a member, "UISociatyAlreadyJoin".
class GuildScreen {
public:
    virtual ~GuildScreen() = default;
    /// The role's new rank; 0 once it was sent away.
    virtual void beModifyPower(int power) = 0;
};

/// Keeps the guild in the role's record true: which one, its name and the role's rank.
class DTGuild : public engine::Owner {
public:
    void registerMsg();
    /// Asked once a login.
    void sendGetGuildInfo();

private:
    void recvGetGuildInfo(const engine::Value& message);
    void recvUpdateGuildInfo(const engine::Value& message);
};

}  // namespace game

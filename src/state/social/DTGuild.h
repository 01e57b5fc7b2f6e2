#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/net/Requests.h"

namespace game {

/// Keeps the guild in the role's record true: which one, its name and the role's rank. What the
/// player does to change these is asked here, so that it counts also when its screen has closed
/// before the answer. `answered` hears every answer, after the record has followed it.
class DTGuild : public engine::Owner {
public:
    /// The event when the server has changed the role's rank, which `DTRole` has by then.
    static constexpr const char* RANKED = "onGuildRank";
    /// The event of where he stands, told as an answer. He may have joined or left without having
    /// heard of it.
    static constexpr const char* TOLD = "onGuildTold";

    void registerMsg();
    /// Asked once a login, and when nobody knows what has become of a change.
    void sendGetGuildInfo();

    void sendCreate(const std::string& name, Requests::Answer answered);
    /// A new president makes the role a plain member.
    void sendAppoint(std::int64_t member, int power, Requests::Answer answered);
    /// By leaving or by dissolving: `message` says which, `success` is its code.
    void sendDeparture(int message, int success, Requests::Answer answered);

private:
    void recvGetGuildInfo(const engine::Value& message);
    void recvUpdateGuildInfo(const engine::Value& message);

    Requests mRequests;
};

}  // namespace game

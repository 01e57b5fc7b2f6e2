#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Under which conditions the running copy counts as passed, or the one that comes next.
class CacheClearanceDesc : public engine::Owner {
public:
    struct Desc {
        /// Seconds for the whole copy.
        int limit_time = 0;
        /// Of a fight between guilds: the server's time, from which its phase follows.
        std::int64_t guild_timestamp = 0;
        /// The condition in words, where the server has any.
        std::string content{};
        /// By the process clock.
        double toldAt = 0;
    };

    /// The event after the server has told them.
    static constexpr const char* TOLD = "onClearanceTold";

    void registerMsg();
    /// The fight that they were told for is over: the hero is in a town.
    void forget() { mDesc.reset(); }
    const std::optional<Desc>& getClearanceDesc() const { return mDesc; }

private:
    void recvData(const engine::Value& message);

    std::optional<Desc> mDesc;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/data/Value.h"
#include "src/base/TimeHelpers.h"
#include "src/rules/growth/GuildRules.h"

namespace practice {

/// One guild as the server keeps it. Members and applicants are saved roles or residents.
struct Guild {
    struct Member {
        int power = game::PlainMember;
        /// What is left to spend in the store.
        std::int64_t contribution = 0;
    };

    std::int64_t id = 0;
    std::string name{};
    std::int64_t exp = 0;
    std::int64_t bank = 0;
    std::string announcement{};
    /// As clients show it: "2024/5/1".
    std::string announcedOn{};
    std::map<std::int64_t, Member> members{};
    /// Who waits, and since when.
    std::map<std::int64_t, game::Time> applicants{};

    int level(const game::Tables& tables) const;
    int capacity(const game::Tables& tables) const;
    bool isFull(const game::Tables& tables) const;
    std::int64_t president() const;
    /// `NoGuild` for who is no member.
    int powerOf(std::int64_t roleId) const;
    bool isRunByResidents() const;

    engine::Value saved() const;
    static Guild read(std::int64_t id, const engine::Value& saved);
};

}  // namespace practice

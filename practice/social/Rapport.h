#pragma once

#include <cstdint>
#include <set>

#include "practice/role/Role.h"

namespace practice {

class Room;

/// What stands between a resident and the role that he speaks with.
struct Rapport {
    /// In the words of TB_retort, see `RetortRow::WhenIs`.
    std::set<int> holds;
    /// Where the role could join a team, with him if possible. None if nowhere.
    const Room* room = nullptr;
};

Rapport rapportOf(Role& role, std::int64_t resident);

}  // namespace practice

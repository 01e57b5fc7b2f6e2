#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "practice/role/Role.h"

namespace practice {

/// Who has done how much damage in a fight that ranks its members.
class Strikers {
public:
    void note(std::int64_t striker, double amount) { mHurts[striker] += amount; }
    void clear() { mHurts.clear(); }

    /// From 1 for the hardest; 0 for who has not struck.
    int placeOf(std::int64_t id) const;
    std::vector<std::int64_t> hardestFirst() const;
    /// {rank, self_hurt, total_hurt}, as that client is told.
    Value newsFor(Role& role) const;

private:
    double hurtOf(std::int64_t id) const;

    std::map<std::int64_t, double> mHurts;
};

}  // namespace practice

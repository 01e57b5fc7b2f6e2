#pragma once

#include <cstdint>
#include <map>

#include "engine/data/Value.h"

namespace game {

class Tables;
struct HaloRow;

// How far a role has come on the tracks that raise its attributes, as the server tells it of the
// own role and of others. What a message leaves out is 0.

struct HaloData {
    int step = 0;
    int lev = 0;
    std::int64_t exp = 0;
    /// The row of TB_halo that is shown around the role; 0 for none.
    int cur_halo_id = 0;

    static HaloData of(const engine::Value& fields);
    /// Whether it is trained to that level or beyond.
    bool hasReached(const HaloRow& level) const;
    bool operator==(const HaloData&) const = default;
};

/// The row of its step and level; none when the table has no such row.
const HaloRow* haloRowOf(const Tables& tables, const HaloData& halo);

struct MountRecord {
    int mount_id = 0;
    int lev = 0;
    std::int64_t exp = 0;
    /// 0 until it is activated.
    int star = 0;

    static MountRecord of(const engine::Value& fields);
    bool operator==(const MountRecord&) const = default;
};

struct MountData {
    /// The one that is ridden; 0 for none.
    int cur_mount_id = 0;
    std::map<int, MountRecord> all_mount{};

    static MountData of(const engine::Value& fields);
    bool operator==(const MountData&) const = default;
};

/// Body slot to level. Strengthening and refining belong to the slot, not to what is worn there.
struct EquipUpData {
    std::map<int, int> up_lev{};
    std::map<int, int> up_quality{};

    static EquipUpData of(const engine::Value& fields);
    bool operator==(const EquipUpData&) const = default;
};

/// The id of a slot's row in TB_qianghua and TB_jinglian: the three numbers written one after
/// another. 0 where that is no id.
int slotLevelId(int profession, int slot, int level);

/// Hero book to its experience. A book is activated when it is here.
using HeroBookExp = std::map<int, std::int64_t>;
/// Takes the map itself, or a record that holds it as `data`.
HeroBookExp heroBookExpOf(const engine::Value& books);

}  // namespace game

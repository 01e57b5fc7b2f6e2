/*
 * Turns the server's loosely typed records of halo, mounts, slot levels and hero books into plain
 * structs and maps that can be compared with `==`. It also finds the table rows that belong to
 * them, by a search for step and level or by an id composed of numbers.
 */
#include "src/rules/growth/GrowthRecords.h"

#include <utility>

#include "src/base/NumberHelpers.h"
#include "src/tables/Tables.h"

namespace game {

using engine::Value;

namespace {

// `emplace` keeps the first level that it meets for a slot, so where both 3 and "3" are present,
// the entry under the number wins.
std::map<int, int> levelsBySlot(const Value& slots) {
    std::map<int, int> levels;
    // Numbers come before texts, and what this client has noted itself stands under a number.
    for (const auto& [slot, level] : slots.entries()) levels.emplace(whole(slot), whole(level));
    return levels;
}

}  // namespace

HaloData HaloData::of(const Value& fields) {
    return {whole(fields["step"]), whole(fields["lev"]), fields["exp"].whole(),
            whole(fields["cur_halo_id"])};
}

// Pairs compare by step first, and by level only within the same step: step 3 level 1 has reached
// step 2 level 9.
bool HaloData::hasReached(const HaloRow& level) const {
    return std::pair(level.step, level.lev) <= std::pair(step, lev);
}

const HaloRow* haloRowOf(const Tables& tables, const HaloData& halo) {
    for (const HaloRow& row : tables.TB_halo) {
        if (row.step == halo.step && row.lev == halo.lev) return &row;
    }
    return nullptr;
}

MountRecord MountRecord::of(const Value& fields) {
    return {whole(fields["mount_id"]), whole(fields["lev"]), fields["exp"].whole(),
            whole(fields["star"])};
}

MountData MountData::of(const Value& fields) {
    MountData mounts{whole(fields["cur_mount_id"])};
    for (const auto& [id, record] : fields["all_mount"].entries()) {
        mounts.all_mount[whole(id)] = MountRecord::of(record);
    }
    return mounts;
}

EquipUpData EquipUpData::of(const Value& fields) {
    return {levelsBySlot(fields["up_lev"]), levelsBySlot(fields["up_quality"])};
}

int slotLevelId(int profession, int slot, int level) {
    // A minus sign would land in the middle of the digits.
    if (slot < 0 || level < 0) return 0;
    // Profession 1, slot 2 and level 30 give "1", "2" and "30", hence 1230.
    const std::int64_t id =
        engine::Key(std::to_string(profession) + std::to_string(slot) + std::to_string(level))
            .whole();
    // A number too large for an int becomes 0 instead of being cut to a wrong id.
    return std::in_range<int>(id) ? static_cast<int>(id) : 0;
}

HeroBookExp heroBookExpOf(const Value& books) {
    HeroBookExp read;
    for (const auto& [id, exp] : (books.has("data") ? books["data"] : books).entries()) {
        // Entries whose key reads as 0 are dropped, since being in the map means that the book is
        // activated.
        if (whole(id) != 0) read[whole(id)] = exp.whole();
    }
    return read;
}

}  // namespace game

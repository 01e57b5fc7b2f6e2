/*
 * Indexes the gains by slot and step while checking that the table is complete, then sums them up
 * on request. The constructor spreads each row over the slots it lists, so one row may fill
 * several entries.
 */
#include "src/tables/step_strengthen_excel.h"

#include "engine/base/Errors.h"
#include "src/tables/Tables.h"

namespace game {
namespace {

constexpr int HighestStep = 12;
constexpr int HighestLevel = 10;

[[noreturn]] void refuse(int position, int step) {
    throw engine::Error("错误的进阶强化配置:" + std::to_string(position) + ":" +
                        std::to_string(step));
}

}  // namespace

step_strengthen_excel::step_strengthen_excel(const Tables& tables) {
    for (const StepStrengthenRow& row : tables.TB_step_strengthen) {
        for (const int position : row.position) {
            const bool isNew =
                mGains.try_emplace({position, row.step}, Gain{row.step_add, row.strengthen_add})
                    .second;
            // try_emplace leaves an entry that is already there untouched, so a repeat is noticed
            // instead of silently replacing the first.
            if (!isNew) refuse(position, row.step);
        }
    }
    // Only slots that occur in the table are checked for gaps; one that has no row at all goes
    // unnoticed.
    for (const auto& [place, _] : mGains) {
        for (int step = 0; step <= HighestStep; ++step) {
            if (!mGains.contains({place.first, step})) refuse(place.first, step);
        }
    }
}

std::optional<int> step_strengthen_excel::step_and_strength(int position, int step,
                                                            int level) const {
    if (!mGains.contains({position, step})) return std::nullopt;
    // The level multiplies the gain of the current step only. Outside 1 to 10 this part is 0,
    // while the steps below still count.
    int sum = level >= 1 && level <= HighestLevel ? get_strength_add(position, step) * level : 0;
    // Steps add up from 0, but step 0 alone adds nothing. With step gains 5, 10 and 20 for steps 0
    // to 2, a strengthen gain of 3 and level 4, step 2 gives 3 * 4 + 35 = 47.
    for (int reached = 0; step >= 1 && reached <= step; ++reached)
        sum += get_step_add(position, reached);
    return sum;
}

int step_strengthen_excel::get_strength_add(int position, int step) const {
    return gainAt(position, step).strengthen;
}

int step_strengthen_excel::get_step_add(int position, int step) const {
    return gainAt(position, step).step;
}

step_strengthen_excel::Gain step_strengthen_excel::gainAt(int position, int step) const {
    const auto found = mGains.find({position, step});
    return found == mGains.end() ? Gain() : found->second;
}

}  // namespace game

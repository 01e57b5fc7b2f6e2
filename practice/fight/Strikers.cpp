/*
 * Ranks the strikers of a fight by the damage summed in mHurts. The order is not stored but sorted
 * anew by hardestFirst() at each question, so it follows every note() at once.
 */
#include "practice/fight/Strikers.h"

#include <algorithm>
#include <cmath>

#include "practice/residents/Rankings.h"
#include "practice/residents/Residents.h"

namespace practice {

int Strikers::placeOf(std::int64_t id) const {
    return placeIn(hardestFirst(), id);
}

Value Strikers::newsFor(Role& role) const {
    constexpr std::size_t Shown = 10;
    Value rank = Value::list({});
    double total = 0;
    // Goes on after the tenth row, since the total takes in all strikers. It adds the rounded
    // amounts, the same that the rows show.
    for (const std::int64_t id : hardestFirst()) {
        total += hurtOf(id);
        if (rank.length() == Shown) continue;
        rank.append(Value::table(
            {{"player_name", nameOf(role.server(), id)}, {"player_hurt", hurtOf(id)}}));
    }
    return Value::table({{"rank", rank}, {"self_hurt", hurtOf(role.id)}, {"total_hurt", total}});
}

std::vector<std::int64_t> Strikers::hardestFirst() const {
    Ranking ranking;
    for (const auto& [id, hurt] : mHurts) ranking.push_back(id);
    // The map yields ids in rising order and the sort is stable, so of two equal strikers the
    // lower id comes first.
    std::ranges::stable_sort(ranking, std::greater(), [this](auto id) { return mHurts.at(id); });
    return ranking;
}

double Strikers::hurtOf(std::int64_t id) const {
    return mHurts.contains(id) ? std::round(mHurts.at(id)) : 0;
}

}  // namespace practice

/*
 * Adds up attribute sets part by part and works out final values at the end. Sums keep flat and
 * percent apart, and `getValueWithOrginAttribute` joins them, so it belongs after the last
 * addition.
 */
#include "src/rules/fight/OriginAttributeSet.h"

namespace game {

namespace {

// 200 flat with 10 percent gives 220. Without a flat part the percent has nothing to act on and
// the result is 0.
double valueOfPair(const AttributePair& pair) {
    return pair.flat + pair.flat * pair.percent.value_or(0) / 100;
}

AttributePair bothPairs(const OriginAttributeSet& set, Attr own, Attr general) {
    AttributePair both = set.pair(own);
    return both += set.pair(general);
}

}  // namespace

AttributePair& AttributePair::operator+=(const AttributePair& other) {
    flat += other.flat;
    // The percent stays absent when neither side has one, which keeps "none" distinct from 0.
    if (other.percent) percent = percent.value_or(0) + *other.percent;
    return *this;
}

AttributePair OriginAttributeSet::pair(Attr key) const {
    const auto found = numbers.find(key);
    return found == numbers.end() ? AttributePair{} : found->second;
}

std::optional<double> OriginAttributeSet::getValueWithOrginAttribute(Attr key) const {
    if (const auto flag = flags.find(key); flag != flags.end()) return flag->second ? 1 : 0;
    // Must be asked before the energy rules: a set that holds just the general energy gives
    // nothing for a profession's key.
    if (!numbers.contains(key)) return std::nullopt;

    for (const int profession :
         {ROLE_PROFESSION_KNIFE, ROLE_PROFESSION_SWORD, ROLE_PROFESSION_DANCER}) {
        // The answer is used unchecked, so `energyKeysOf` has to know the professions listed
        // above.
        const EnergyKeys energy = *energyKeysOf(profession);
        if (key != energy.max && key != energy.recovery) continue;
        const double greatest = valueOfPair(bothPairs(*this, energy.max, Attr::maxEnergy));
        if (key == energy.max) return greatest;
        const AttributePair recovery = bothPairs(*this, energy.recovery, Attr::energyRecovery);
        // With a greatest energy of 200, a recovery of 5 flat and 3 percent comes to 5 + 6 = 11.
        return recovery.flat + greatest * recovery.percent.value_or(0) / 100;
    }
    return valueOfPair(pair(key));
}

OriginAttributeSet OriginAttributeSet::getNewOrginAttributeByRatio(double ratio) const {
    OriginAttributeSet scaled = *this;
    for (auto& [key, pair] : scaled.numbers) {
        pair.flat *= ratio;
        if (pair.percent) *pair.percent *= ratio;
    }
    return scaled;
}

OriginAttributeSet& OriginAttributeSet::operator+=(const OriginAttributeSet& other) {
    for (const auto& [key, pair] : other.numbers) numbers[key] += pair;
    for (const auto& [key, isSet] : other.flags) flags[key] |= isSet;
    return *this;
}

}  // namespace game

#pragma once

#include <map>
#include <optional>

#include "src/rules/fight/Attr.h"

namespace game {

/// A number in its two parts. A percent part of 0 is not equal to none.
struct AttributePair {
    double flat = 0;
    std::optional<double> percent{};

    AttributePair& operator+=(const AttributePair& other);
    bool operator==(const AttributePair&) const = default;
};

/// Attributes as their sources give them: a level, a piece of equipment, a buff, or the sum of all
/// these. Flat and percent parts are kept apart until everything is added up, so that the order of
/// the sources does not matter. A source that gives nothing is an empty set.
struct OriginAttributeSet {
    std::map<Attr, AttributePair> numbers{};
    std::map<Attr, bool> flags{};

    bool empty() const { return numbers.empty() && flags.empty(); }
    bool has(Attr key) const { return numbers.contains(key) || flags.contains(key); }
    /// Both parts of a number; 0 and none for a key that is not here.
    AttributePair pair(Attr key) const;
    /// What the parts come to, a flag as 1 or 0. A profession's greatest energy and its recovery
    /// take in the general ones, and the recovery's percent part is a share of the greatest energy.
    std::optional<double> getValueWithOrginAttribute(Attr key) const;
    /// Every part of every number times `ratio`.
    OriginAttributeSet getNewOrginAttributeByRatio(double ratio) const;

    /// Parts are added to their like; a flag is set when it is set in either.
    OriginAttributeSet& operator+=(const OriginAttributeSet& other);
    friend OriginAttributeSet operator+(OriginAttributeSet one, const OriginAttributeSet& other) {
        return one += other;
    }
    bool operator==(const OriginAttributeSet&) const = default;
};

}  // namespace game

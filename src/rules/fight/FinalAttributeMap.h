#pragma once

#include <array>
#include <bitset>
#include <initializer_list>
#include <utility>
#include <vector>

#include "src/rules/fight/Attr.h"

namespace game {

/// The attributes that a fighter has right now, hit points and energy among them: one number a key,
/// a flag being 1 or 0. Every fighter reads them in every step, so they lie in an array.
///
///     if (!attribute.is(Attr::unbeatable)) attribute.set(Attr::hp, attribute[Attr::hp] - hurt);
class FinalAttributeMap {
public:
    FinalAttributeMap() = default;
    FinalAttributeMap(std::initializer_list<std::pair<Attr, double>> values) {
        for (const auto& [key, value] : values) set(key, value);
    }

    /// 0 for a key that the fighter does not have.
    double operator[](Attr key) const { return mValues[place(key)]; }
    /// Whether a flag is set.
    bool is(Attr flag) const { return mValues[place(flag)] != 0; }
    bool has(Attr key) const { return mHeld[place(key)]; }
    bool empty() const { return mHeld.none(); }
    std::vector<Attr> keys() const;

    /// Does not clamp; `AttributeMgr::reviseInRangeOnce` does.
    void set(Attr key, double value) {
        mValues[place(key)] = value;
        mHeld[place(key)] = true;
    }

    bool operator==(const FinalAttributeMap&) const = default;

private:
    static std::size_t place(Attr key) { return static_cast<std::size_t>(key); }

    std::array<double, MostAttributes> mValues{};
    std::bitset<MostAttributes> mHeld;
};

}  // namespace game

#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

/// A chance or a weight in parts of a million.
struct ChancePerMillion {
    static constexpr int certain = 1'000'000;
    int parts = 0;

    double percent() const { return parts / 10'000.0; }
    bool operator==(const ChancePerMillion&) const = default;
};

/// Whole numbers that belong together, written "14020301|2".
struct PipeText {
    std::vector<std::int64_t> numbers;

    bool operator==(const PipeText&) const = default;
};

/// A tile of a scene's ground, written "89_6": column and row, both counted from 1 at the lower
/// left.
struct GridCell {
    int column = 0;
    int row = 0;

    auto operator<=>(const GridCell&) const = default;
    std::string text() const { return std::to_string(column) + "_" + std::to_string(row); }
};

/// Numbers under the names of attributes: the base values of a monster, a level or a barrier.
class Attributes {
public:
    /// 0 for an attribute that is not named.
    double operator[](std::string_view name) const;
    /// The number under `name`, made when missing.
    double& at(std::string_view name);

    auto begin() const { return mNumbers.begin(); }
    auto end() const { return mNumbers.end(); }

private:
    std::vector<std::pair<std::string, double>> mNumbers;
};

}  // namespace game

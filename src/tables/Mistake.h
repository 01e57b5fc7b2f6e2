#pragma once

#include <string>

namespace game {

/// What would be right in a field, and what is wrong: "price: expected a price, but it costs
/// nothing". Without a field it is the whole row that is wrong.
struct Mistake {
    std::string field;
    std::string right;
    std::string wrong;

    std::string text() const {
        return field + (field.empty() ? "" : ": ") + "expected " + right + ", but " + wrong;
    }
};

/// Behind a mistake that is told once: ", here and in 3 more rows"; nothing for 0.
inline std::string andMore(std::size_t rows) {
    if (rows == 0) return "";
    return ", here and in " + std::to_string(rows) + (rows == 1 ? " more row" : " more rows");
}

}  // namespace game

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

}  // namespace game

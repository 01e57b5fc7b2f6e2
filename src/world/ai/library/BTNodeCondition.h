#pragma once

#include <functional>
#include <string>
#include <vector>

namespace game {

/// A question that a tree asks. It keeps nothing between two askings, so it is a value that may
/// stand at many places. Asking may note what was found or draw a number: `&&` and `||` therefore
/// ask from left to right and stop as soon as the answer is known.
class BTNodeCondition {
public:
    /// No question. It must not be asked.
    BTNodeCondition() = default;
    explicit BTNodeCondition(std::function<bool()> test) : mTest(std::move(test)) {}

    bool isSet() const { return static_cast<bool>(mTest); }
    bool condition() const;

    /// With a name, its answers are written to the debug output where it stands as a leaf.
    std::string logInfo;

private:
    std::function<bool()> mTest;
};

/// Holds for none, too.
BTNodeCondition BTNodeConditionAnd(std::vector<BTNodeCondition> conditions);
/// Does not hold for none.
BTNodeCondition BTNodeConditionOr(std::vector<BTNodeCondition> conditions);
BTNodeCondition BTNodeConditionNot(const BTNodeCondition& origin);

inline BTNodeCondition operator&&(const BTNodeCondition& first, const BTNodeCondition& second) {
    return BTNodeConditionAnd({first, second});
}
inline BTNodeCondition operator||(const BTNodeCondition& first, const BTNodeCondition& second) {
    return BTNodeConditionOr({first, second});
}
inline BTNodeCondition operator!(const BTNodeCondition& origin) {
    return BTNodeConditionNot(origin);
}

}  // namespace game

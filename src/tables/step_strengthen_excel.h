#pragma once

#include <map>
#include <optional>
#include <utility>

namespace game {

class Tables;

/// What steps and strengthening add to a piece of equipment, found by body slot and step. Only the
/// game server's rules use it; the client shows what the server has worked out.
class step_strengthen_excel {
public:
    /// Stops with an error when a slot has a step twice, or lacks one of 0 to 12.
    explicit step_strengthen_excel(const Tables& tables);

    /// All that a piece gains on this slot; nothing for a slot or step that is not in the table.
    /// Only strengthening levels 1 to 10 add something.
    std::optional<int> step_and_strength(int position, int step, int level) const;
    int get_strength_add(int position, int step) const;
    int get_step_add(int position, int step) const;

private:
    struct Gain {
        int step = 0;
        int strengthen = 0;
    };
    Gain gainAt(int position, int step) const;

    std::map<std::pair<int, int>, Gain> mGains;
};

}  // namespace game

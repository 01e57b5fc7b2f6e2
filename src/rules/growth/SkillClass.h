#pragma once

namespace game {

/// A row of TB_skill_lev is numbered by its skill's class plus its level.
constexpr int skillClassOf(int row) {
    return row / 100 * 100;
}

}  // namespace game

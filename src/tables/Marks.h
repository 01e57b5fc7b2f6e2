#pragma once

namespace game {

/// The figures that warn of a blow. The program knows them by their ids; `checkMarks` holds the
/// ground that they cover against what the blow reaches.
struct Marks {
    /// Where a projectile will land.
    static constexpr const char* Landing = "13030051";
    /// Red ground before a great blow.
    static constexpr const char* Danger = "13030501";
};

}  // namespace game

#pragma once

#include <array>
#include <optional>

#include "src/base/TimeHelpers.h"

namespace game {

struct GuildbloodRow;

/// How far the contest of the guilds is. Each stage has a preparation, which is even, and a fight.
enum ContestStatus {
    SOCIATY_IN_TIME_START = -1,
    SOCIATY_IN_SIGN_UP_TIME = 1,
    SOCIATY_IN_FIRST_READY_BATTLE = 2,
    SOCIATY_IN_FIRST_BATTLE = 3,
    SOCIATY_IN_SECOND_READY_BATTLE = 4,
    SOCIATY_IN_SECOND_BATTLE = 5,
    SOCIATY_IN_THIRD_READY_BATTLE = 6,
    SOCIATY_IN_THIRD_BATTLE = 7,
    SOCIATY_IN_TIME_END = 8,
};
constexpr int ContestStages = 3;
constexpr int ContestSlots = 8;

/// 1 to 3 while a stage is prepared or fought, 0 before and 4 afterwards.
constexpr int stageOf(int status) {
    return status / 2;
}
constexpr bool isStage(int status) {
    return status > SOCIATY_IN_SIGN_UP_TIME && status < SOCIATY_IN_TIME_END;
}
constexpr bool isPreparation(int status) {
    return isStage(status) && status % 2 == 0;
}

/// When each status from 1 to 8 begins.
struct ContestTimes {
    std::array<Time, SOCIATY_IN_TIME_END> begins{};

    /// In seconds of the day. None unless the row has three rounds and its times follow each other.
    static std::optional<ContestTimes> of(const GuildbloodRow& row);

    Time beginOf(int status) const { return begins.at(status - 1); }
    int statusAt(Time time) const;
    ContestTimes later(Time seconds) const;
};

}  // namespace game

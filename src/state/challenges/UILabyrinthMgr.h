#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/base/TimeHelpers.h"
#include "src/net/Requests.h"

namespace game {

struct MazeRow;

/// What the role has done on one floor: its two feats, once and for all, and the best of today.
struct MazeFloorState {
    bool wasQuick = false;
    bool wasUnhurt = false;
    std::int64_t bestToday = 0;
};

struct MazeState {
    /// The deepest floor that was cleared today, and ever.
    int today_lev = 0;
    int history_lev = 0;
    std::int64_t total_point = 0;
    /// When the ranking is paid, by the device's clock.
    Time rewardAt = 0;
    std::map<int, MazeFloorState> maze;
};

/// How deep the role has come in the labyrinth: fetched once a login, and again when the ranking was
/// paid, and kept up to date by the server from then on.
class UILabyrinthMgr : public engine::Owner {
public:
    /// The event that follows every change of `MazeData`.
    static constexpr const char* CHANGED = "onLabyrinthChange";
    /// The events at the end of a floor's fight, and when its time is over, with what was told.
    static constexpr const char* PASSED = "onLabyrinthPassed";
    static constexpr const char* TIME_OVER = "onLabyrinthTimeOver";

    /// None until it has been fetched.
    std::optional<MazeState> MazeData;

    void registerMsg();
    void cleanData() { MazeData.reset(); }

    /// A refusal closes "UILabyrinth".
    void sendGetData();

    /// Floors count from 1. None for one that there is not.
    static const MazeRow* floorRow(int floor);
    /// From that floor to the next one with a boss and his reward.
    static int floorsToReward(int floor);

private:
    void recvMazeGetData(const engine::Value& message);
    void mazeUpdate(const engine::Value& message);
    void mazeTimeOut(const engine::Value& message);
    void mazePass(const engine::Value& message);
    void take(const engine::Value& news);

    Requests mRequests;
};

}  // namespace game

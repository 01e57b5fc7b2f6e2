/*
 * Keeps the role's progress in the labyrinth. `sendGetData` lays the foundation: its answer
 * creates `MazeData`, and later pushes are merged into it by the same `take`. Timeouts and passed
 * floors are handed on as events without touching the state.
 */
#include "src/state/challenges/UILabyrinthMgr.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/tables/Tables.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void UILabyrinthMgr::registerMsg() {
    cleanData();
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::MAZE_TIME_OUT, callback<&UILabyrinthMgr::mazeTimeOut>(this));
    line.reg(protocolno::MAZE_PASS, callback<&UILabyrinthMgr::mazePass>(this));
    line.reg(protocolno::MAZE_UPDATE, callback<&UILabyrinthMgr::mazeUpdate>(this));
}

const MazeRow* UILabyrinthMgr::floorRow(int floor) {
    for (const MazeRow& row : the<Tables>().TB_maze) {
        if (row.lev == floor) return &row;
    }
    return nullptr;
}

// A floor that is itself a multiple of five counts to the next one: 3 gives 2, 5 gives 5, and 0 or
// less gives 5.
int UILabyrinthMgr::floorsToReward(int floor) {
    constexpr int FloorsABoss = 5;
    return FloorsABoss - std::max(floor, 0) % FloorsABoss;
}

void UILabyrinthMgr::sendGetData() {
    mRequests.send(protocolno::MAZE_GET_DATA, {}, callback<&UILabyrinthMgr::recvMazeGetData>(this));
}

void UILabyrinthMgr::recvMazeGetData(const Value& message) {
    if (!isCallbackSuccess(message)) return the<Screens>().closeIfOpen("UILabyrinth");
    // `emplace` starts from an empty state, so floors of an earlier fetch are gone. `reward_time`
    // is a span, which the device's clock turns into a moment.
    MazeData.emplace().rewardAt = getSystemTime() + whole(message["p"]["reward_time"]);
    take(message["p"]);
}

void UILabyrinthMgr::mazeUpdate(const Value& message) {
    // An update before the first fetch is dropped, because `take` dereferences `MazeData`.
    if (MazeData && message["p"].isTable()) take(message["p"]);
}

void UILabyrinthMgr::take(const Value& news) {
    MazeData->today_lev = countOf(news["today_lev"]);
    MazeData->history_lev = countOf(news["history_lev"]);
    MazeData->total_point = amountOf(news["total_point"]);
    // Only floors that the news names are overwritten; the others keep their state. Floors without
    // a row in TB_maze are logged and left out.
    for (const auto& [key, state] : news["maze"].entries()) {
        const int floor = whole(key);
        if (floorRow(floor) == nullptr) {
            engine::log::complain("the labyrinth has no floor " + std::to_string(floor));
            continue;
        }
        MazeData->maze[floor] = {whole(state[1]) == 1, whole(state[2]) == 1, amountOf(state[3])};
    }
    the<NotifyMgr>().push(CHANGED);
}

void UILabyrinthMgr::mazeTimeOut(const Value& message) {
    the<NotifyMgr>().push(TIME_OVER, message["p"]);
}

void UILabyrinthMgr::mazePass(const Value& message) {
    the<NotifyMgr>().push(PASSED, message["p"]);
}

}  // namespace game

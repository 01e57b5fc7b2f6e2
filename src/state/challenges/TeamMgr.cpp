/*
 * Passes news of the player's team room on as events and turns the server's record of a room into
 * `TeamRoomData`. Nothing is stored between messages. A room goes out as the raw table, for the
 * listener to read with `TeamRoomData::of`, whereas readiness is unpacked here. Both ways check
 * seats through `teamSeatOf`, so no seat outside 1 to 3 gets through.
 */
#include "src/state/challenges/TeamMgr.h"

#include <optional>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"

namespace game {

using namespace engine;

namespace {

// The seat stands in the entry's `key` field, not in its place in the list. Anything outside the
// range is logged and yields none, which callers must skip.
std::optional<int> teamSeatOf(const Value& entry) {
    const auto seat = wholeIn(entry["key"], 1, TeamRoomData::Seats);
    if (!seat) log::complain("a team's room has no seat " + entry["key"].text());
    return seat;
}

}  // namespace

TeamRoomData TeamRoomData::of(const Value& record) {
    TeamRoomData room;
    room.room_id = record["room_id"].whole();
    room.fb_id = whole(record["fb_id"]);
    room.p_seat = whole(record["p_seat"]);
    for (const auto& [place, member] : record["player_info"].entries()) {
        const auto seat = teamSeatOf(member);
        if (!seat) continue;
        // If two entries name the same seat, the later one wins. Of the keys 1, 3 and 4, the first
        // two are stored and 4 is dropped.
        room.player_info[*seat] = {.name = member["name"].text(),
                                   .lv = whole(member["lv"]),
                                   .profession = whole(member["profession"]),
                                   .fight = member["fight"].whole(),
                                   .energy = member["energy"].whole(),
                                   .isCaptain = whole(member["common"]) == 1,
                                   .isReady = whole(member["ready"]) == 1};
    }
    return room;
}

void TeamMgr::registerMsg() {
    auto& line = the<GnetMgr>();
    line.reg(protocolno::TEAM_CHANGE, callback<&TeamMgr::updataTeamRoom>(this));
    line.reg(protocolno::TEAM_CHANGE_READY, callback<&TeamMgr::updataTeamReadyState>(this));
    line.reg(protocolno::TEAM_CHANGE_OPEN_CLOSE, callback<&TeamMgr::updataTeamSeatState>(this));
    line.reg(protocolno::TEAM_LEVE_ROOM, callback<&TeamMgr::qiuteTeam>(this));
}

void TeamMgr::updataTeamRoom(const Value& message) {
    if (message["p"].isTable()) the<NotifyMgr>().push(ROOM_CHANGED, message["p"]);
}

void TeamMgr::updataTeamReadyState(const Value& message) {
    for (const auto& [place, news] : message["p"]["ready"].entries()) {
        if (const auto seat = teamSeatOf(news)) {
            const bool isReady = whole(news["state"]) == 1;
            // One event goes out for each member with a valid seat, so a message about two of them
            // makes listeners run twice.
            the<NotifyMgr>().push(READY_CHANGED,
                                  Value::table({{"seat", *seat}, {"isReady", isReady}}));
        }
    }
}

/// No screen shows whether a seat is open.
void TeamMgr::updataTeamSeatState(const Value&) {}

void TeamMgr::qiuteTeam(const Value&) {
    the<NotifyMgr>().push(LEFT);
}

}  // namespace game

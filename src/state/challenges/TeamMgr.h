#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// A room in which up to three gather for a dungeon, as the server describes it to one of them.
struct TeamRoomData {
    static constexpr int Seats = 3;

    struct Member {
        std::string name;
        int lv = 0;
        int profession = 0;
        std::int64_t fight = 0;
        std::int64_t energy = 0;
        bool isCaptain = false;
        bool isReady = false;
    };

    std::int64_t room_id = 0;
    /// A row of TB_teamdata.
    int fb_id = 0;
    /// The own seat.
    int p_seat = 0;
    /// By seat, from 1.
    std::map<int, Member> player_info;

    /// A member on a seat that there is not is left out.
    static TeamRoomData of(const engine::Value& record);
};

/// Tells what the server says of the player's room. It keeps nothing: without the room's screen he
/// is in none, and nobody hears the news.
class TeamMgr : public engine::Owner {
public:
    /// The event of the room as it is: what `TeamRoomData` is read from.
    static constexpr const char* ROOM_CHANGED = "onTeamRoom";
    /// A member is ready or not: {seat, isReady}.
    static constexpr const char* READY_CHANGED = "onTeamReady";
    /// The player has no seat any more.
    static constexpr const char* LEFT = "onTeamLeft";

    void registerMsg();

private:
    void updataTeamRoom(const engine::Value& message);
    void updataTeamReadyState(const engine::Value& message);
    void updataTeamSeatState(const engine::Value& message);
    void qiuteTeam(const engine::Value& message);
};

}  // namespace game

#pragma once

#include <cstdint>
#include <optional>

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"
#include "src/ui/team/SeatRequest.h"
#include "src/ui/team/TeamPages.h"

namespace game {

/// A room's line in the hall.
struct TeamRoomSummary {
    std::int64_t room_id = 0;
    int fb_id = 0;
    /// The lowest level that may join.
    int lv = 0;
    int n_people = 0;
};

/// The hall of the team dungeons: the open rooms, three ways into one, and a tab that makes a new
/// one. It refuses nothing itself; the server knows who may join.
class UIteamRoom : public UIBase {
public:
    UIteamRoom() : UIBase("res/ui/TeamRoom.json") {}

    /// Asks for the rooms anew and lists them, if their tab is open; else that does when chosen.
    void countRooms();

protected:
    void onEnter() override;
    void onExit() override;

private:
    void showRole();
    void changeBtn(int tab);
    void ResaveFnum(const engine::Value& answer);
    void ResaveFdata(const engine::Value& answer);
    /// None for a dungeon that no row has.
    std::shared_ptr<engine::Widget> createFitem(const TeamRoomSummary& room);
    void join(int request, const engine::Value& payload);

    std::optional<TabGroup> mTabs;
    std::optional<TeamPages> mPages;
    int mRoomCount = 0;
    SeatRequest mSeat;
};

}  // namespace game

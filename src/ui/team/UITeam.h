#pragma once

#include <optional>

#include "src/state/challenges/TeamMgr.h"
#include "src/ui/stack/UIBase.h"
#include "src/ui/team/TeamCopies.h"

namespace game {

/// The room in which a team gathers. The captain starts and sends away, the others say when they
/// are ready. The server owns the room: this only asks, and draws what it is told.
class UITeam : public UIBase {
public:
    /// In place of any other room, since a player sits in one at a time.
    static void open(TeamRoomData room);

    explicit UITeam(TeamRoomData room) : roomdata(std::move(room)), myPoint(roomdata.p_seat) {}

    /// Whoever comes back to the hall finds its rooms as they are now.
    void close() override;

protected:
    void onEnter() override;

private:
    void updataTeam(const NotifyEvent& room);
    void updataTeamReady(const NotifyEvent& member);
    void qiuteTeam();
    void setReady(int seat, bool isReady);
    TeamRoomData::Member* memberOn(int seat);
    bool isCaptain();
    engine::Widget* readyMark(int seat) const;
    void showSeats();
    /// To start, to be ready or to take that back: one of the three.
    void showOwnButton();
    void toggleReady();
    void start();
    void askToKick(int seat);
    void leave();

    TeamRoomData roomdata;
    const int myPoint;
    /// When he became captain; none for whoever made the room.
    std::optional<double> mLeadsSince;
    std::optional<TeamCopies> mCopies;
    std::map<int, engine::Widget*> roleviewPool;
};

}  // namespace game

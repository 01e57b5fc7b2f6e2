/*
 * Draws a team room from a local copy of the server's data and sends the player's wishes back.
 * onEnter builds the seat views once, then the notifications keep them up to date: a changed room
 * replaces roomdata and redraws the seats, a changed readiness touches one member. Buttons depend
 * on the member in seat myPoint, which decides between captain and follower. Requests change the
 * local copy, if at all, after the server has agreed.
 */
#include "src/ui/team/UITeam.h"

#include "engine/base/Clock.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/team/UIteamRoom.h"
#include "src/world/story/FindWayMgr.h"

namespace game {

using namespace engine;

namespace {

void fillSeat(Widget& seat, const TeamRoomData::Member& member) {
    setText(&seat, "rolename", member.name);
    setText(&seat, "TfLv", "LV  " + std::to_string(member.lv));
    setText(&seat, "TfFight", member.fight);
    setText(&seat, "energy", member.energy);
    partOf<Picture>(&seat, "headIcon")
        ->setPicture(DTRole::getProfessionHeadByProfession(member.profession));
    partOf<Picture>(&seat, "portrait")
        ->setPicture(DTRole::getProfessionPortrait(member.profession));
    partOf(&seat, "captain")->setVisible(member.isCaptain);
}

}  // namespace

void UITeam::open(TeamRoomData room) {
    the<UIMgr>().closeIfOpen("UITeam");
    the<UIMgr>().open<UITeam>(std::move(room));
}

void UITeam::close() {
    UIBase::close();
    // There is no hall to refresh when UIfindTeam led here, because it closes the hall before it
    // opens the room.
    if (auto* const hall = the<UIMgr>().get<UIteamRoom>()) hall->countRooms();
}

void UITeam::onEnter() {
    UIBase::onEnter();
    // Another town would take him out of sight of the room, and not out of the room.
    the<FindWayMgr>().changeTask();
    // Given no tap handler, the pictures merely show which copy the room is for.
    mCopies.emplace(*root, "pagenum");
    mCopies->select(roomdata.fb_id);
    setText(root, "roomnum", "房号:" + std::to_string(roomdata.room_id));
    if (const TeamdataRow* copy = the<Tables>().TB_teamdata.find(roomdata.fb_id)) {
        setText(root, "copyTale", copy->gamecopydec);
        setText(root, "needEnergy", copy->energy);
    }

    whenTapped("ReadyBtn", [this] { toggleReady(); });
    whenTapped("cancleBtn", [this] { toggleReady(); });
    whenTapped("starBtn", [this] { start(); });
    whenTapped("returnBtn", [this] { leave(); });
    whenTapped("leaveBtn", [this] { leave(); });

    for (int seat = 1; seat <= TeamRoomData::Seats; ++seat) {
        roleviewPool[seat] =
            widget("roleview" + std::to_string(seat))->add(loadPart("res/ui/TeamRole.json"));
        addCallBackToGUIButton(roleviewPool[seat], [this, seat](Widget&) { askToKick(seat); });
        // Set once is enough: myPoint never changes, and fillSeat writes the name without touching
        // its colour.
        if (seat == myPoint)
            partOf<Text>(roleviewPool[seat], "rolename")->setTextColor(colors::Green);
    }
    showSeats();
    for (const auto& [seat, member] : roomdata.player_info) {
        if (member.isCaptain) readyMark(seat)->setVisible(false);
    }
    // Registered after the seat views exist, because showSeats, which updataTeam calls, walks
    // roleviewPool and would draw nothing without them.
    the<NotifyMgr>().reg(TeamMgr::ROOM_CHANGED, callback<&UITeam::updataTeam>(this));
    the<NotifyMgr>().reg(TeamMgr::READY_CHANGED, callback<&UITeam::updataTeamReady>(this));
    the<NotifyMgr>().reg(TeamMgr::LEFT, callback<&UITeam::qiuteTeam>(this));
}

// Null for an empty seat. The pointer is good until updataTeam replaces roomdata, so look the
// member up again in callbacks instead of keeping it.
TeamRoomData::Member* UITeam::memberOn(int seat) {
    const auto found = roomdata.player_info.find(seat);
    return found == roomdata.player_info.end() ? nullptr : &found->second;
}

bool UITeam::isCaptain() {
    const auto* self = memberOn(myPoint);
    return self != nullptr && self->isCaptain;
}

Widget* UITeam::readyMark(int seat) const {
    return widget("ready" + std::to_string(seat));
}

void UITeam::showSeats() {
    for (const auto& [seat, view] : roleviewPool) {
        const auto* member = memberOn(seat);
        view->setVisible(member != nullptr);
        // A captain can send the others away.
        view->setTouchEnabled(member != nullptr && isCaptain() && seat != myPoint);
        // A captain never says that he is ready, and is marked as long as he has not.
        readyMark(seat)->setVisible(member != nullptr && member->isReady != member->isCaptain);
        // An empty seat keeps its old texts, which do not show because the view is hidden.
        if (member != nullptr) fillSeat(*view, *member);
    }
    showOwnButton();
}

// Without a member in the own seat the player counts as a follower who is not ready, and ReadyBtn
// is the one on offer.
void UITeam::showOwnButton() {
    const auto* self = memberOn(myPoint);
    const bool isReady = self != nullptr && self->isReady;
    offer(*widget("starBtn"), isCaptain());
    offer(*widget("ReadyBtn"), !isCaptain() && !isReady);
    offer(*widget("cancleBtn"), !isCaptain() && isReady);
}

void UITeam::updataTeam(const NotifyEvent& room) {
    // Has to be read before roomdata is replaced; otherwise the change to captain could not be
    // noticed below.
    const bool wasCaptain = isCaptain();
    roomdata = TeamRoomData::of(room.data);
    if (!wasCaptain && isCaptain()) mLeadsSince = the<Clock>().processClock();
    showSeats();
}

void UITeam::updataTeamReady(const NotifyEvent& member) {
    setReady(whole(member.data["seat"]), member.data["isReady"].flag());
}

/// Mostly the captain has sent him away.
void UITeam::qiuteTeam() {
    showNotice("您已不在队伍中", LongTip);
    close();
}

void UITeam::setReady(int seat, bool isReady) {
    auto* member = memberOn(seat);
    // The captain's mark follows the opposite rule in showSeats, so a readiness message must not
    // change it.
    if (member == nullptr || member->isCaptain) return;
    member->isReady = isReady;
    readyMark(seat)->setVisible(isReady);
    showOwnButton();
}

void UITeam::toggleReady() {
    const auto* self = memberOn(myPoint);
    // This is the state to ask for, the reverse of the present one: a ready member asks with 0,
    // one who is not ready with 1.
    const bool isReady = self == nullptr || !self->isReady;
    ask(protocolno::TEAM_READY_ROOM, Value::list({isReady ? 1 : 0}),
        [this, isReady](const Value& answer) {
            // A refusal leaves mark and button as they were, since nothing was changed ahead of
            // the answer.
            if (isCallbackSuccess(answer)) setReady(myPoint, isReady);
        });
}

/// Not for a moment after the captain has left: 准备 stood there, and his finger was on its way.
void UITeam::start() {
    constexpr double Moment = 1;
    // Captain since 20.0, a tap at 20.6 is dropped and one at 21.0 goes through. Whoever was
    // captain from the start has no mLeadsSince and never waits.
    if (mLeadsSince && the<Clock>().processClock() - *mLeadsSince < Moment) return;
    ask(protocolno::TEAM_START_FIGHT, Value::list({}), isCallbackSuccess);
}

void UITeam::askToKick(int seat) {
    // Reading the name needs somebody in the seat. showSeats ensures that by letting only occupied
    // seats take touches.
    askThen(this, "是否将该玩家踢出队伍?", [this, seat, name = memberOn(seat)->name] {
        // Somebody else may have sat down there meanwhile.
        const auto* member = memberOn(seat);
        if (member == nullptr || member->name != name) return;
        // Nothing is redrawn here; the seat empties when updataTeam receives the changed room.
        send(protocolno::TEAM_TICK_PEOPLE, Value::list({seat}));
    });
}

void UITeam::leave() {
    // Any other refusal keeps the screen open, as the player still has his seat on the server.
    const bool isAsked = ask(protocolno::TEAM_EXIT, Value::list({}), [this](const Value& answer) {
        // Whose room is gone has left it.
        if (isCallbackSuccess(answer) || whole(answer["r"]) == msgno::TEAM_NOT_ROOM) close();
    });
    // A server that does not answer keeps nobody here who asks twice.
    if (!isAsked) close();
}

}  // namespace game

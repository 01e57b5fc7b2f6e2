/*
 * Shows the player's own data, a paged list of rooms and a tab for making one. The list loads in
 * two steps: countRooms asks how many there are, ResaveFnum makes the pages, and ResaveFdata fills
 * them from a second answer. Entering a room, by the quick button or by a tapped cell, goes
 * through join and one SeatRequest, which onExit withdraws. UITeam calls countRooms again when it
 * closes.
 */
#include "src/ui/team/UIteamRoom.h"

#include "src/base/NumberHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Asking.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/team/UITeam.h"
#include "src/ui/team/UIcreateTeam.h"
#include "src/ui/team/UIfindTeam.h"

namespace game {

using namespace engine;

namespace {

constexpr int RoomColumns = 3;
constexpr int RoomsAskedFor = 20;
constexpr int MostRoomsCounted = 300;

}  // namespace

void UIteamRoom::onEnter() {
    UIBase::onEnter();
    showRole();
    for (const char* event : {DTRole::CHANGED, DTRole::POWER_CHANGED})
        the<NotifyMgr>().reg(event, callback<&UIteamRoom::showRole>(this));

    whenTapped("returnBtn", [this] { close(); });
    whenTapped("TfBtn", [] { the<UIMgr>().open<UIfindTeam>(); });
    whenTapped("QtBtn", [this] { join(protocolno::TEAM_INTO, {}); });
    whenTapped("btn_refresh", [this] { countRooms(); });
    mPages.emplace(*widget<PageView>("FPagePool"), *widget<Text>("TfPage"), RoomColumns);
    // CtBtn names no panel, since changeBtn makes that one itself when it is first needed.
    mTabs.emplace(root, std::vector<TabGroup::Tab>{{"roomBtn", "Panel_room"}, {"CtBtn"}},
                  [this](int tab) { changeBtn(tab); });
    // Comes last, because choosing the tab leads to countRooms, whose answer needs mPages.
    mTabs->choose(0);
}

void UIteamRoom::onExit() {
    mSeat.withdraw();
    UIBase::onExit();
}

void UIteamRoom::showRole() {
    const DTRole& role = the<DTRole>();
    setText(root, "rolename", role.name);
    setText(root, "TfLv", role.mLevel);
    setText(root, "TfFight", role.mFight);
    setPicture(root, "headIcon", DTRole::getProfessionHeadByProfession(role.profession));
    setPicture(root, "portrait", DTRole::getProfessionPortrait(role.profession));
}

void UIteamRoom::changeBtn(int tab) {
    const bool isCreating = tab == 1;
    Node* panel = findNodeByName(root, "Panel_create");
    // Made on the first visit and merely hidden afterwards, so a chosen copy and level survive a
    // change of tabs.
    if (panel == nullptr && isCreating) {
        panel = widget("pageNewsBg")->add(make<UIcreateTeam>());
        panel->setName("Panel_create");
    }
    if (panel != nullptr) panel->setVisible(isCreating);
    if (!isCreating) countRooms();
}

void UIteamRoom::countRooms() {
    // UITeam may call this while the other tab is open; the list is then left alone, and changeBtn
    // loads it on the way back.
    if (!widget("Panel_room")->isVisible()) return;
    fetch(protocolno::TEAM_SHOW_NUM, {}, [this](const Value& answer) { ResaveFnum(answer); });
}

void UIteamRoom::ResaveFnum(const Value& answer) {
    const Value& hall = answer["p"];
    if (!hall.isTable()) return tellRefusal(answer);
    setText(root, "lb_leftChallengeCount", countOf(hall["left_challenge_count"]));
    mRoomCount = countOf(hall["team_num"], MostRoomsCounted);
    // Clears the old cells as well, so the pages stay blank until the list arrives. At six cells a
    // page, 300 rooms make 50 pages.
    mPages->makeRoomFor(mRoomCount);
    widget("noRoom")->setVisible(mRoomCount == 0);
    fetch(protocolno::TEAM_SHOW, Value::list({1, RoomsAskedFor}),
          [this](const Value& list) { ResaveFdata(list); });
}

void UIteamRoom::ResaveFdata(const Value& answer) {
    if (!isCallbackSuccess(answer)) return;
    for (int index = 0; index < mRoomCount; ++index) {
        // The answer's list counts from 1 and the places on the pages from 0.
        const Value& room = answer["p"][index + 1];
        const auto cell = createFitem({.room_id = room["room_id"].whole(),
                                       .fb_id = whole(room["fb_id"]),
                                       .lv = whole(room["lv"]),
                                       .n_people = whole(room["n_people"])});
        // A room whose copy is not in the table leaves its place blank, and the rooms after it
        // keep theirs.
        if (cell) mPages->put(index, cell);
    }
}

std::shared_ptr<Widget> UIteamRoom::createFitem(const TeamRoomSummary& room) {
    const TeamdataRow* copy = the<Tables>().TB_teamdata.find(room.fb_id);
    if (copy == nullptr) return nullptr;
    auto cell = loadPart("res/ui/fubenitem.json");
    setText(cell.get(), "needlv", "LV:" + std::to_string(room.lv));
    setText(cell.get(), "FbName", copy->gamecopyname);
    setText(cell.get(), "roomnum", "房号:" + std::to_string(room.room_id));
    setText(cell.get(), "maxPeoplNum", TeamRoomData::Seats);
    setText(cell.get(), "hasPeoplNum", room.n_people);
    for (const char* count : {"maxPeoplNum", "hasPeoplNum", "peopleNum", "Label_10"}) {
        // A full room has its counts in red, though it can still be tapped; the server decides
        // about entry.
        partOf<Text>(cell.get(), count)
            ->setTextColor(room.n_people == TeamRoomData::Seats ? colors::Red : colors::White);
    }
    auto* const picture = partOf<Button>(cell.get(), "fubenBgBtn");
    picture->setPictures(copy->gamecopyicon, "", "");
    // The number is copied, because the summary is gone by the time of the tap.
    addCallBackToGUIButton(picture, [this, number = room.room_id](Widget&) {
        askThen(this, "是否进入房间",
                [this, number] { join(protocolno::TEAM_INSERT, Value::list({number})); });
    });
    return cell;
}

void UIteamRoom::join(int request, const Value& payload) {
    // The hall stays open beneath the room, which is why UITeam::close can find it and refresh the
    // list.
    mSeat.send(request, payload, UITeam::open);
}

}  // namespace game

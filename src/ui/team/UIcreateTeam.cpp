/*
 * Lets the player pick a copy and a level, then asks the server for a room. itemTouch is the one
 * place where the choice changes, and it moves frame, level, text and monster together. On success
 * UITeam opens with the new room.
 */
#include "src/ui/team/UIcreateTeam.h"

#include "src/base/NumberHelpers.h"
#include "src/state/role/DTRole.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/team/UITeam.h"

namespace game {

using namespace engine;

void UIcreateTeam::onEnter() {
    UIPanel::onEnter();
    whenTapped("createBtn", [this] { createRoom(); });
    InputLv = widget<EditBox>("InputLv");
    InputLv->setEditListener([this](EditBox&, EditEvent event) {
        if (event == EditEvent::Return) checkLevel();
    });
    mMonster.emplace(*widget("teamBgArmature"));
    mCopies.emplace(*root, "pageNum", [this](const TeamdataRow& copy) { itemTouch(copy); });
    // Chooses copy 1 to begin with. Should the table lack it, mCopy stays null and both checkLevel
    // and createRoom do nothing until a picture is tapped.
    if (const TeamdataRow* first = the<Tables>().TB_teamdata.find(1)) itemTouch(*first);
}

void UIcreateTeam::onExit() {
    mSeat.withdraw();
    UIPanel::onExit();
}

void UIcreateTeam::itemTouch(const TeamdataRow& copy) {
    mCopy = &copy;
    mCopies->select(copy.id);
    InputLv->setText(std::to_string(copy.fubenlv));
    setText(root, "monsterDec", copy.gamecopydec);
    mMonster->show(copy.monsterid, copy.monsterdata);
}

void UIcreateTeam::checkLevel() {
    if (mCopy == nullptr) return;
    const auto level = wholeIn(Value(InputLv->text()), mCopy->fubenlv, the<DTRole>().mLevel);
    if (!level) showRedNotice("请输入小于自身等级的数字");
    // For a copy from level 30 and a player of level 45, an entry of 50 is refused and the box
    // returns to 30.
    InputLv->setText(std::to_string(level.value_or(mCopy->fubenlv)));
}

void UIcreateTeam::createRoom() {
    if (mCopy == nullptr) return;
    if (the<DTRole>().mLevel < mCopy->fubenlv) {
        return showRedNotice("等级不足 副本未开启!!! ", 1.5);
    }
    mSeat.send(protocolno::TEAM_CREATE, Value::list({whole(Value(InputLv->text())), mCopy->id}),
               [](TeamRoomData room) {
                   // Whoever makes the room sits in seat 1. This must be set before open, because
                   // UITeam copies p_seat into myPoint for good.
                   room.p_seat = 1;
                   UITeam::open(std::move(room));
               });
}

}  // namespace game

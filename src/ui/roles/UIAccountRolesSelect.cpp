/*
 * Lists the account's roles, enters the game with the selected one, deletes it, or leads to the
 * screen where another is made. The figures load first; only then are the buttons wired and the
 * roles asked for. An answer fills accountRolesData, the cells are built from it, and
 * curSelectedCell is an index into it. The answer to a deletion takes the same path. List, cells
 * and selection therefore have to be renewed together and in that order.
 */
#include "src/ui/roles/UIAccountRolesSelect.h"

#include "engine/draw/TextureCache.h"
#include "engine/layout/Layouts.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NumberHelpers.h"
#include "src/base/config.h"
#include "src/net/htHelper.h"
#include "src/state/role/DTRole.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/login/CliffView.h"
#include "src/ui/roles/UICreateRole.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

// The list is filled up to this number with empty cells: two roles leave two of them, four or more
// leave none.
constexpr std::size_t Cells = 4;
const std::string Folder = "res/ui/UIAccountRoles/";

}  // namespace

void UIAccountRolesSelect::onEnter() {
    UIBase::onEnter();
    add(make<CliffView>(CliffView::Front::Ledge), -1);
    mFigures.load(widget("panel_role"), whileAlive(this, [this] { onFiguresLoaded(); }));
    the<htHelper>().sendLoginStepLog(PRESERVE_CREATEROLE);
}

void UIAccountRolesSelect::onFiguresLoaded() {
    fetchRoles();
    addCallBackToGUIButton(widget("returnBtn"),
                           [](Widget&) { the<UIMgr>().openLoginAgain(false); });
    whenTapped("deleteBtn", [this] { onDelete(); });
    whenTouched(widget("enterGameButton"), [this](Widget&, TouchPhase phase) {
        Picture* face = widget<Picture>("startGameImg");
        if (phase == TouchPhase::Began) face->setPicture(Folder + "beginBtnN.png");
        // A cancelled touch gives the button its face back just as a lifted finger does, but only
        // the latter enters the game.
        if (phase != TouchPhase::Ended && phase != TouchPhase::Cancelled) return;
        face->setPicture(Folder + "beginBtnS.png");
        if (phase == TouchPhase::Ended) enterSelected();
    });
}

void UIAccountRolesSelect::fetchRoles() {
    fetch(protocolno::ACCOUNT_ROLES_GET, Value::list({"00001"}),
          [this](const Value& answer) { onRoles(answer); });
}

void UIAccountRolesSelect::onRoles(const Value& answer) {
    // A refused or failed answer leaves the roles, the cells and the selection as they were.
    if (whole(answer["r"]) == msgno::FAILED || !isCallbackSuccess(answer)) return;
    accountRolesData.clear();
    const Value& payload = answer["p"];
    int preselected = 0;
    for (const auto& [key, role] : payload["listrole"].entries()) {
        if (role["playerid"].whole() == payload["player_id"].whole()) {
            // The size before the push is the index this role is about to get. If no role has the
            // id named in the answer, the first one stays preselected.
            preselected = static_cast<int>(accountRolesData.size());
        }
        accountRolesData.push_back({whole(role["lv"]), role["playerid"].whole(),
                                    role["name"].text(), whole(role["profession"])});
    }
    showCells();
    select(accountRolesData.empty() ? -1 : preselected);
    // An account may have more heroes than the list shows at once.
    const auto last = static_cast<float>(accountRolesData.size()) - 1;
    // With five roles and the third preselected, this is 100 * 2 / 4, or 50 percent. `last` is -1
    // for no roles and 0 for one, and both skip the division. It is made a float before 1 is taken
    // away, since an unsigned size of 0 would wrap round.
    if (last > 0) widget<ListView>("rolesListView")->jumpToPercent(100 * preselected / last);
}

void UIAccountRolesSelect::showCells() {
    // The old index means nothing among the new cells; select() would otherwise try to dim the
    // cell that now has it.
    curSelectedCell = -1;
    widget<ListView>("rolesListView")->removeAllItems();
    for (const AccountRoleEntry& role : accountRolesData) addRoleCell(role);
    for (std::size_t i = accountRolesData.size(); i < Cells; ++i) addEmptyCell();
}

Widget* UIAccountRolesSelect::addCell() {
    // This object lives until the function returns, so it is in force while the layout below is
    // loaded.
    const TextureFormatScope fullColour;
    const auto cell = the<Layouts>().load("res/ui/UIAccountRolesSelect_roleCell.json");
    if (!cell) return nullptr;
    widget<ListView>("rolesListView")->append(cell);
    partOf(cell.get(), "roleBg_select")->setVisible(false);
    return cell.get();
}

void UIAccountRolesSelect::addRoleCell(const AccountRoleEntry& role) {
    Widget* cell = addCell();
    if (cell == nullptr) return;
    setText(cell, "roleName", role.name);
    setText(cell, "level", "LV." + std::to_string(role.lv));
    partOf<Picture>(cell, "roleHeadIcon")
        ->setPicture(Folder + (role.profession == 1 ? "head_icon_dvk.png" : "head_icon_qorv.png"));
    // The index is the distance from the start of the list, 2 for the third role. So `role` has to
    // be the element in accountRolesData itself; a copy would give a meaningless number.
    const int index = static_cast<int>(&role - accountRolesData.data());
    whenTouched(partOf(cell, "roleBg"), [this, index](Widget&, TouchPhase phase) {
        if (phase == TouchPhase::Began) select(index);
    });
}

void UIAccountRolesSelect::addEmptyCell() {
    Widget* cell = addCell();
    if (cell == nullptr) return;
    for (const char* name : {"roleName", "level"}) setText(cell, name, "");
    partOf(cell, "invitation")->setVisible(true);
    whenTouched(partOf(cell, "roleBg"),
                [this, cell](Widget&, TouchPhase phase) { onEmptyCell(*cell, phase); });
}

void UIAccountRolesSelect::onEmptyCell(Widget& cell, TouchPhase phase) {
    // The mark is lit by the touch that begins and put out by whatever phase comes next, a move
    // included.
    partOf(&cell, "roleBg_select")->setVisible(phase == TouchPhase::Began);
    // Two fingers may lift from two cells.
    if (phase != TouchPhase::Ended || the<UIMgr>().get<UIAccountRolesSelect>() != this) return;
    close();
    the<UIMgr>().open<UICreateRole>();
}

// Moves the mark from the old cell to the new one and shows the figure that goes with it. The old
// cell is dimmed first, so that selecting the same cell again leaves it lit. An index of -1 dims
// the old one and hides the figures.
void UIAccountRolesSelect::select(int index) {
    const auto highlight = [this](int cell, bool on) {
        Widget* shown = widget<ListView>("rolesListView")->item(cell);
        if (shown != nullptr) partOf(shown, "roleBg_select")->setVisible(on);
    };
    if (curSelectedCell >= 0) highlight(curSelectedCell, false);
    curSelectedCell = index;
    if (index >= 0) highlight(index, true);
    const AccountRoleEntry* role = selected();
    mFigures.show(role ? role->profession : 0);
    if (role == nullptr) widget<Picture>("role")->setPicture("res/ui/GenericUI/com_ pixel.png");
}

// The pointer leads into accountRolesData and holds only until the next answer refills it. What is
// needed later, as in onDelete(), has to be copied.
const UIAccountRolesSelect::AccountRoleEntry* UIAccountRolesSelect::selected() const {
    return curSelectedCell < 0 ? nullptr : &accountRolesData[curSelectedCell];
}

// A new list may arrive before the player answers, and choose another role.
void UIAccountRolesSelect::onDelete() {
    const AccountRoleEntry* role = selected();
    std::string question = "是否确定删除角色";
    if (role != nullptr) question += "\n" + role->name + "  LV." + std::to_string(role->lv);
    // The id is fixed when the question is put, so the role named in it is the one deleted.
    // Without a selection it is 0, and a yes sends nothing.
    askThen(this, question, [this, id = role ? role->pid : 0] {
        if (id == 0) return;
        ask(protocolno::ACCOUNT_ROLES_DEL, Value::table({{"playerid", id}}),
            [this](const Value& answer) {
                // Without an answer it is open whether the role is gone, so the list is asked for
                // again. An answer that did come is read as a new list.
                if (isUnanswered(answer)) {
                    fetchRoles();
                } else {
                    onRoles(answer);
                }
            });
    });
}

// Sends the choice, then looks at mPlayerID: only if it is this role's id are the name and
// profession known from the list put into the player's own record.
void UIAccountRolesSelect::enterSelected() {
    const AccountRoleEntry* role = selected();
    if (role == nullptr) return;
    DTRole& own = the<DTRole>();
    own.sendUseRole(role->pid);
    // Another one may be on his way.
    if (own.mPlayerID != role->pid) return;
    // The rest of his record may come after the first scene, whose story asks who he is.
    own.take(Value::table({{"name", role->name}, {"profession", role->profession}}));
}

}  // namespace game

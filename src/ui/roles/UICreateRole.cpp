/*
 * Makes a new role out of a name, drawn or written, and a profession. Once the figures are loaded,
 * the name box is made before the first name is drawn, since the name is written into it. The name
 * is checked here, then sent together with selectTag. From then until the answer, btnState keeps
 * the create and profession buttons from acting. A success leads back to the selection screen, and
 * so does an unclear answer if the role turns up in the account's list.
 */
#include "src/ui/roles/UICreateRole.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/text/Font.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NumberHelpers.h"
#include "src/base/StringHelpers.h"
#include "src/state/social/ChatText.h"
#include "src/tables/Screening.h"
#include "src/tables/Tables.h"
#include "src/ui/login/CliffView.h"
#include "src/ui/roles/UIAccountRolesSelect.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

// The button at index i stands for profession i + 1.
constexpr std::array ProfessionButtons{"knifeMan", "swordMan"};
const std::string CreationFolder = "res/ui/UICreateRole/";

bool isAscii(char byte) {
    // Where char is signed, a byte above 127 is negative and would pass the comparison without the
    // cast.
    return static_cast<unsigned char>(byte) < 128;
}

void notice(const std::string& text) {
    ConfirmContent content;
    content.textContent = text;
    the<UIMgr>().openConfirm("", content);
}

}  // namespace

void UICreateRole::onEnter() {
    UIBase::onEnter();
    add(make<CliffView>(CliffView::Front::Ledge), -1);
    mFigures.load(widget("panel_role"), whileAlive(this, [this] { onFiguresLoaded(); }));
}

void UICreateRole::onFiguresLoaded() {
    makeNameBox();
    showProfessions();
    whenTapped("diceBtn", [this] { drawRandomName(); });
    whenTapped("returnBtn", [this] { backToSelection(); });
    whenTouched(widget("createBtn"), [this](Widget&, TouchPhase phase) {
        // Touches are dropped while a request is under way, so one name is not sent twice.
        if (!btnState) return;
        widget<Picture>("createRoleImg")
            ->setPicture(CreationFolder +
                         (phase == TouchPhase::Began ? "createBtnN.png" : "createBtnS.png"));
        if (phase == TouchPhase::Ended) onCreate();
    });
    drawRandomName();
    selectProfession(1);
}

// The layout's field only lends its place, anchor and size to the real edit box and is itself
// hidden. A field 300 wide at scale 1 gives a box 250 wide. The limit of 6 is counted by
// countInChinese, not in bytes.
void UICreateRole::makeNameBox() {
    constexpr float Narrower = 50;
    Widget* field = widget("inputWords");
    field->setVisible(false);
    const Size size = field->contentSize();
    auto box =
        make<EditBox>(Size{size.width * field->scaleX() - Narrower, size.height * field->scaleY()});
    box->setName("EditName");
    box->setPosition(field->position());
    box->setAnchor(field->anchor());
    box->setFontSize(27);
    box->setMaxLength(6);
    box->setMeasure(countInChinese);
    mName = field->parent()->add(box, 10);
}

void UICreateRole::showProfessions() {
    const int offered = static_cast<int>(the<Tables>().TB_createRole.size());
    for (int i = 0; i < static_cast<int>(ProfessionButtons.size()); ++i) {
        Widget* button = widget(ProfessionButtons[i]);
        // With one row in the table, only the first button is offered.
        offer(*button, i < offered);
        addCallBackToGUIButton(button, [this, i](Widget&) {
            if (btnState) selectProfession(i + 1);
        });
    }
}

void UICreateRole::selectProfession(int profession) {
    selectTag = profession;
    for (int i = 0; i < static_cast<int>(ProfessionButtons.size()); ++i) {
        // The chosen profession's button is the one that is not bright.
        widget(ProfessionButtons[i])->setBright(i + 1 != profession);
    }
    mFigures.show(profession);
    // Only the first profession can be made so far; the second one is there to look forward to.
    const bool canCreate = profession == 1;
    widget("createBtn")->setTouchEnabled(canCreate);
    widget<Picture>("createRoleImg")
        ->setPicture(CreationFolder + (canCreate ? "createBtnN.png" : "img_jqqd.png"));
}

// A name lasts a second: a finger that slips on the dice does not throw away what it has just
// drawn.
void UICreateRole::drawRandomName() {
    Random dice;
    // Each draw starts a new generator from the clock without its fraction, so equal whole numbers
    // lead to equal names.
    dice.seed(static_cast<std::uint64_t>(the<Clock>().wallClock()));
    std::string name;
    // Row 1 gives the front part of the name and row 2 the rest. A row that is missing or empty
    // adds nothing.
    for (const int row : {1, 2}) {
        const auto* parts = the<Tables>().TB_name.find(row);
        if (parts == nullptr || parts->name.empty()) continue;
        name += dice.oneOf(parts->name);
    }
    mName->setText(name);
    mName->selectAll();
    // It stays marked until he writes another.
    mName->setEditListener([name](EditBox& box, EditEvent event) {
        if (event == EditEvent::Return && box.text() == name) box.selectAll();
    });
}

double UICreateRole::nameLength(const std::string& name) {
    // Two ASCII characters make up one: "abcd" has length 2 and is just long enough, "abc" has 1.5
    // and is too short.
    return countChar(name) / 2.0;
}

// Only the first fault found is told, length before content, so the order of the checks decides
// what the player reads.
std::string UICreateRole::nameFault(const std::string& name) {
    if (nameLength(name) < 2) return "名称不能少于两个字符";
    if (nameLength(name) > 6) return "名称不能超过六个字符";
    // A guild's notices are spoken under that name.
    if (name == "公告" || getScreeningMsg(name).found) return "你的名字含有敏感词";
    // Among ASCII characters only letters and digits pass, so a space or an underscore is odd.
    // Other bytes are not judged here but by isLegible() and canBeDrawn().
    const bool odd = std::any_of(name.begin(), name.end(), [](char byte) {
        return isAscii(byte) && std::isalnum(static_cast<unsigned char>(byte)) == 0;
    });
    return odd || !isLegible(name) || !canBeDrawn(name) ? "你的名字含有特殊符号" : "";
}

void UICreateRole::onCreate() {
    const std::string name = mName->text();
    // Mostly another takes its place; from all else that is refused something is taken away.
    if (nameLength(name) < 2) mName->selectAll();
    if (const std::string fault = nameFault(name); !fault.empty()) return notice(fault);
    // When ask() yields true the buttons are shut, and onCreated() opens them again. The name goes
    // along with the request because the box may hold another by the time the answer comes.
    btnState = !ask(protocolno::ACCOUNT_ROLES_CREATE,
                    Value::table({{"name", name}, {"profession", selectTag}}),
                    [this, name](const Value& answer) { onCreated(name, answer); });
}

// Looks for the name among the account's roles. If it is there, the role was made after all and
// the screen is left; if not, the player stays and may try again.
void UICreateRole::lookWhetherCreated(const std::string& name) {
    fetch(protocolno::ACCOUNT_ROLES_GET, Value::list({"00001"}), [this, name](const Value& answer) {
        for (const auto& [key, role] : answer["p"]["listrole"].entries()) {
            if (role["name"].text() == name) return backToSelection();
        }
    });
}

void UICreateRole::onCreated(const std::string& name, const Value& answer) {
    // This comes before all the returns below, so that the buttons work again whatever the answer
    // was.
    btnState = true;
    switch (whole(answer["r"])) {
        case msgno::ACCOUNT_ROLS_CREATE_NAME_LEN: return notice("角色名字长度不能超过20个字符");
        case msgno::ACCOUNT_ROLS_CREATE_FAIL: return notice("创建账号角色失败");
        case msgno::ACCOUNT_ROLS_CREATE_NAME_USED:
            // A name written in the meantime is left unmarked, as it is not the one refused.
            if (mName->text() == name) mName->selectAll();
            return notice("角色名字被使用了");
        default: break;
    }
    // Only those three say for certain that he is not there.
    if (!isCallbackSuccess(answer)) return lookWhetherCreated(name);
    // btnState is already true again, so hiding the button is what prevents a second creation
    // during the half second before leaving.
    widget("createBtn")->setVisible(false);
    runAction(act::sequence(act::wait(0.5), act::call([this] { backToSelection(); })));
}

// The return button, the delayed step after a success and the search in the account's list all end
// here, so a second call has to do nothing.
void UICreateRole::backToSelection() {
    // Somebody may have left already, while the server's answer was under way.
    if (the<UIMgr>().get<UICreateRole>() != this) return;
    close();
    the<UIMgr>().open<UIAccountRolesSelect>();
}

}  // namespace game

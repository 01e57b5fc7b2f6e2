/*
 * Shows friends, visitors and applicants from the contact lists, and a search for other players,
 * on four tabs. Rows are known by player id, and the record is looked up again whenever a row is
 * filled or a menu button is tapped, because the lists can change in between. A change in
 * CacheFriend runs through onChanged to showContacts, which redraws the open tab and the badges. A
 * change of tab goes through showTab, which first clears the menu, the selection and the player
 * found.
 */
#include "src/ui/friends/UIFriend.h"

#include "src/state/role/DTRole.h"
#include "src/state/social/ChatText.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/chat/UIItemSelect.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;
using enum CacheFriend::FriendAction;

namespace {

std::vector<RowList::Id> contactIds(const CacheFriend::Contacts& contacts) {
    std::vector<RowList::Id> ids;
    for (const ContactRecord& contact : contacts) ids.push_back(contact.id);
    return ids;
}

/// The row of somebody who has left the list meanwhile is hidden.
void fillContact(Widget& row, const ContactRecord* contact) {
    row.setVisible(contact != nullptr);
    if (contact == nullptr) return;
    setPicture(&row, "img_icon", DTRole::getProfessionHeadByProfession(contact->profession));
    setText(&row, "lb_lv", contact->lv);
    setText(&row, "lb_name", contact->name);
    setText(&row, "lb_fight", contact->fight);
}

void offerLookAt(Widget& row, std::int64_t player) {
    // The id is captured by value, so the button does not depend on the record that filled the
    // row.
    whenTappedIn(&row, "btn_view", [player] { the<DTRole>().sendGetOtherRole(player); });
}

}  // namespace

void UIFriend::onEnter() {
    UIBase::onEnter();
    whenTapped("btn_exit", [this] { close(); });
    initFriends();
    initVisitors();
    initApplicants();
    initSearch();
    // The lists are set up before the tabs, because choosing a tab leads through showTab into the
    // list of friends.
    mTabs.emplace(root,
                  std::vector<TabGroup::Tab>{{"btn_friend", "panel_friend"},
                                             {"btn_visitor", "panel_visitor"},
                                             {"btn_apply", "panel_apply"},
                                             {"btn_search", "panel_search"}},
                  [this](int tab) { showTab(tab); });
    mTabs->choose(Friends);
    // Registered last: onChanged needs the tabs and the three lists in place.
    the<NotifyMgr>().reg(CacheFriend::CHANGED, callback<&UIFriend::onChanged>(this));
}

void UIFriend::showTab(int tab) {
    mMenu->setVisible(false);
    mFriends->select({});
    widget("item_search")->setVisible(false);
    // The clearing above belongs to a change of tab alone. onChanged calls showContacts directly,
    // so news from the server does not by itself close an open menu or hide a player just found.
    showContacts(tab);
}

// The search tab matches none of the three, so for it only the badges are renewed.
void UIFriend::showContacts(int tab) {
    if (tab == Friends) showFriends();
    if (tab == Visitors) showVisitors();
    if (tab == Applicants) showApplicants();
    showBadges();
}

void UIFriend::onChanged() {
    showContacts(mTabs->current());
}

// Both badges are set whichever tab is open, so a new applicant is marked while he looks at his
// friends.
void UIFriend::showBadges() const {
    setBadge(mTabs->button(Visitors), !mContacts.getVisitorList().empty(), "VisitorFlag");
    setBadge(mTabs->button(Applicants), !mContacts.getApplyList().empty(), "ApplyFlag");
}

// Friends

void UIFriend::initFriends() {
    mMenu = widget("Image_touchMenu");
    auto* list = widget<ListView>("listView_friend");
    // The menu is placed beside a row once and does not move with it, so scrolling would leave it
    // next to somebody else.
    list->setScrollListener([this](ScrollEvent) { mMenu->setVisible(false); });
    // The list hears a tap on a row before the row does, which then opens the menu there.
    for (const char* beside : {"veil", "listView_friend"}) {
        widget(beside)->setTouchListener(onTap([this] { mMenu->setVisible(false); }));
    }
    mFriends.emplace(*list, *widget("item_friend"),
                     [this](Widget& row, Id id, int) { fillFriend(row, id); });
    mFriends->whenSelected([this](Id id) { showMenu(id); }, "bg_hightLight");

    whenChosenInMenu("btn_chat",
                     [](const ContactRecord& chosen) { WhisperScreen::open(chosen.name); });
    whenChosenInMenu(
        "btn_view", [](const ContactRecord& chosen) { the<DTRole>().sendGetOtherRole(chosen.id); });
    whenChosenInMenu("btn_delete", [this](const ContactRecord& chosen) {
        askThen(this,
                std::vector<TipLine>{{"您确定要删除好友"}, {chosen.name, colors::Green}, {"吗？"}},
                [this, id = chosen.id] { mContacts.sendDeleteFriend(id); });
    });
}

void UIFriend::showFriends() {
    const CacheFriend::Contacts& friends = mContacts.getFriendList();
    mFriends->show(contactIds(friends));
    setText(root, "lb_friendNum", std::to_string(friends.size()) + "/100");
    widget("labNoFriends")->setVisible(friends.empty());
}

void UIFriend::fillFriend(Widget& row, Id id) {
    fillContact(row, mContacts.getFriendById(id));
    // The visit button is off for a friend that getVisitorFriendById finds.
    setBtnState(partOf(&row, "btn_visit"), !mContacts.getVisitorFriendById(id));
    whenTappedIn(&row, "btn_visit", [this, id] { mContacts.sendVisitFriend(id); });
}

void UIFriend::showMenu(Id id) const {
    constexpr Point Offset{175, 50};
    Widget* row = mFriends->rowOf(id);
    // No row, no place for the menu: it stays as it was.
    if (row == nullptr) return;
    const Widget* icon = partOf(row, "img_icon");
    // The icon's position counts within its parent. It goes through world coordinates so that it
    // can be compared inside the list and then set inside the menu's own parent.
    const Point head = icon->parent()->toWorld(icon->position());
    const Widget* list = widget("listView_friend");
    // In a list 400 high, a head at 120 is below the middle at 200, so the menu goes 50 above it;
    // a head at 300 gets it 50 below. Either way it stands 175 to the right, and the menu leans
    // towards the middle of the list.
    const bool isLow = list->toNode(head).y < list->contentSize().height / 2;
    mMenu->setPosition(
        mMenu->parent()->toNode(head + Point{Offset.x, isLow ? Offset.y : -Offset.y}));
    mMenu->setVisible(true);
}

void UIFriend::whenChosenInMenu(std::string_view button,
                                std::function<void(const ContactRecord&)> act) {
    whenTappedIn(mMenu, button, [this, act] {
        // The selection is read at the tap, not when the handler is set. If nobody is selected, or
        // the friend has left the list since, act is not called, but the menu still closes.
        const std::optional<Id> id = mFriends->selected();
        if (const ContactRecord* chosen = id ? mContacts.getFriendById(*id) : nullptr) act(*chosen);
        mMenu->setVisible(false);
    });
}

// Visitors

void UIFriend::initVisitors() {
    mVisitors.emplace(*widget<ListView>("listView_visitor"), *widget("item_visitor"),
                      [this](Widget& row, Id id, int) {
                          fillContact(row, mContacts.getVisitorById(id));
                          offerLookAt(row, id);
                      });
    whenTapped("btn_reward", [this] { mContacts.sendGetReward(); });
}

void UIFriend::showVisitors() {
    const CacheFriend::Contacts& visitors = mContacts.getVisitorList();
    mVisitors->show(contactIds(visitors));
    // Today's number is kept apart from the list, so it need not equal the count of rows.
    setText(root, "lb_visitorNum", mContacts.getTodayVisitorNum());
    setBtnState(widget("btn_reward"), !visitors.empty());
    widget("labNoVisitors")->setVisible(visitors.empty());
}

// Applicants

void UIFriend::initApplicants() {
    // One filler for each row: the answers capture the id by value, so they go to this applicant
    // even if the list has moved on.
    const auto fill = [this](Widget& row, Id id, int) {
        fillContact(row, mContacts.getApplyerById(id));
        whenTappedIn(&row, "btn_agree", [this, id] { mContacts.sendAskingAddFriend(id, AGREE); });
        whenTappedIn(&row, "btn_refuse", [this, id] { mContacts.sendAskingAddFriend(id, REFUSE); });
    };
    mApplicants.emplace(*widget<ListView>("listView_apply"), *widget("item_apply"), fill);
    whenTapped("btn_oneKeyAgree", [this] { mContacts.sendOneKeyOperate(AGREE); });
    whenTapped("btn_oneKeyRefuse", [this] { mContacts.sendOneKeyOperate(REFUSE); });
}

void UIFriend::showApplicants() {
    const CacheFriend::Contacts& applicants = mContacts.getApplyList();
    mApplicants->show(contactIds(applicants));
    // With nobody waiting there is nothing to answer at once, so both buttons are off.
    setBtnState(widget("btn_oneKeyAgree"), !applicants.empty());
    setBtnState(widget("btn_oneKeyRefuse"), !applicants.empty());
    widget("labNoApplicants")->setVisible(applicants.empty());
}

void UIFriend::askBeforeRefusing(const ContactRecord& applicant) {
    askThen(
        this,
        std::vector<TipLine>{{"您确定要拒绝添加"}, {applicant.name, colors::Green}, {"为好友吗？"}},
        [this, id = applicant.id] { mContacts.sendAskingAddFriend(id, REFUSE); });
}

// Search

void UIFriend::initSearch() {
    auto* const box = widget<EditBox>("textField_search");
    // The length that isTooLong judges is counted by this measure, which the search relies on
    // before it sends.
    box->setMeasure(countInChinese);
    // Whoever stands below is not the one whose name is written now.
    box->setEditListener([this](EditBox&, EditEvent event) {
        if (event == EditEvent::Changed) widget("item_search")->setVisible(false);
    });
    whenTapped("btn_searchMan", [this] { sendSearchPlayer(); });
    whenTapped("btn_quickAddFriends", [this] {
        ask(protocolno::QUICK_ADD_FRIEND, {}, [](const Value& answer) {
            if (isCallbackSuccess(answer)) showNotice("已向周围玩家发送好友请求");
        });
    });
}

void UIFriend::sendSearchPlayer() {
    const auto* const box = widget<EditBox>("textField_search");
    // A copy of the text, because the box can be edited before the answer comes.
    const std::string wanted = box->text();
    if (wanted.empty()) return showRedNotice("请输入需要查找的角色名或者ID");
    if (box->isTooLong()) return showRedNotice("角色名不超过10个字");
    ask(protocolno::FIND_FRINED_BY_COLUMN, Value::table({{"find_column", wanted}}),
        [this, box, wanted](const Value& answer) {
            // An answer counts only if the box still holds what was asked. If he searched for A
            // and has since written AB, the player found for A is dropped, as he would stand under
            // the wrong name.
            if (isCallbackSuccess(answer) && box->text() == wanted)
                showFound(ContactRecord::of(answer["p"]));
        });
}

void UIFriend::showFound(const ContactRecord& player) {
    Widget& row = *widget("item_search");
    // This also makes the row visible again, after a change of tab or an edit has hidden it.
    fillContact(row, &player);
    offerLookAt(row, player.id);
    // The id is copied because the record passed in lasts no longer than this call.
    whenTappedIn(&row, "btn_add", [id = player.id] { the<CacheFriend>().sendAddFriend(id); });
}

}  // namespace game

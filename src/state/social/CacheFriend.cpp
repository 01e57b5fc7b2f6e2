/*
 * Keeps friends, applicants, visitors and the visits made today in step with the server. Messages
 * become records through ContactRecord::of and enter the lists through the add methods, which hold
 * each id once per list. The requests change the lists when their answer comes, not when they are
 * sent, and CHANGED is pushed after the lists have followed. Visits and collected rewards are
 * stored with a day number, so they lapse by comparison with GetRelaDayNo() and need no timer.
 * registerMsg() empties everything and connects the handlers, so it comes before any use in a new
 * login.
 */
#include "src/state/social/CacheFriend.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Log.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/TableText.h"
#include "src/base/TimeHelpers.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatText.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

// The pointer goes straight into the vector, so adding to that list or removing from it can leave
// it dangling. nullptr means that no record has this id.
const ContactRecord* find(const CacheFriend::Contacts& list, std::int64_t id) {
    const auto found = std::ranges::find(list, id, &ContactRecord::id);
    return found == list.end() ? nullptr : &*found;
}

// The first record of an id wins: if id 7 is listed with lv 10, adding it with lv 12 changes
// nothing. New records go to the end, which keeps the order of arrival.
void add(CacheFriend::Contacts& list, const ContactRecord& contact) {
    if (find(list, contact.id) == nullptr) list.push_back(contact);
}

// An id that is not listed is passed over, so callers need not check first.
void remove(CacheFriend::Contacts& list, std::int64_t id) {
    const auto found = std::ranges::find(list, id, &ContactRecord::id);
    if (found != list.end()) list.erase(found);
}

void tellOfChange() {
    the<NotifyMgr>().push(CacheFriend::CHANGED);
}

void tellStaminaGained(int amount) {
    the<Tips>().showRoleTips({{"获得"}, {std::to_string(amount), colors::Green}, {"体力"}});
}

Value aboutPlayer(std::int64_t id) {
    return Value::table({{"target_player_id", id}});
}

}  // namespace

ContactRecord ContactRecord::of(const Value& values) {
    return {.id = values["id"].whole(),
            .name = tamed(values["name"].text(), LongestName),
            .lv = whole(values["lv"]),
            .profession = whole(values["profession"]),
            .fight = values["fight"].whole()};
}

void CacheFriend::registerMsg() {
    mRequests.clear();
    // The handlers add to the lists, so without this the contacts of an earlier login would mix
    // with the new ones.
    init();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::CONTACT_LIST, callback<&CacheFriend::recvGetFriendData>(this));
    line.reg(protocolno::PUSH_ASKING_FRIEND, callback<&CacheFriend::pushAddFriendApply>(this));
    line.reg(protocolno::PUSH_ACTION_FRIEND, callback<&CacheFriend::pushActionFriend>(this));
    line.reg(protocolno::PUSH_VISIT_INFO, callback<&CacheFriend::pushVisitorInfo>(this));
    line.reg(protocolno::ADD_FRIEND, callback<&CacheFriend::recvAddFriend>(this));
}

void CacheFriend::init() {
    mFriends.clear();
    mApplicants.clear();
    mVisitors.clear();
    mCollected.clear();
    mVisited.clear();
}

void CacheFriend::recvGetFriendData(const Value& message) {
    enum Asking { Friend = 0, Applicant = 1 };
    enum Visit { Waiting = 1, Claimed = 2 };
    if (!isCallbackSuccess(message)) return;
    const Value& lists = message["p"];
    // What was told before stays: a long list comes in parts.
    for (const auto& [place, values] : lists["friend_list"].entries()) {
        // The fallback -1 matches neither case. With 0, an entry that lacks the field would count
        // as a friend.
        const auto asking = values["asking"].whole(-1);
        if (asking == Friend) addFriend(ContactRecord::of(values));
        if (asking == Applicant) addApplyer(ContactRecord::of(values));
    }
    for (const auto& [place, values] : lists["be_vistor_list"].entries()) {
        const auto visit = values["is_vistor"].whole();
        if (visit == Waiting) addVisitor(ContactRecord::of(values));
        // A claimed visit has no place among the visitors, but with today's number it still counts
        // in getTodayVisitorNum().
        if (visit == Claimed) mCollected[values["id"].whole()] = GetRelaDayNo();
    }
    // Unlike the lists above, the visits are replaced: a message that names none leaves none.
    mVisited.clear();
    for (const auto& [place, id] : lists["vistor_friend"].entries()) addVisitorFriend(id.whole());
    tellOfChange();
}

void CacheFriend::pushAddFriendApply(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    print_r(message["p"], "--------------推送好友申请--------------");
    addApplyer(ContactRecord::of(message["p"]));
    tellOfChange();
}

void CacheFriend::pushActionFriend(const Value& message) {
    constexpr int Agreed = 1;
    if (!isCallbackSuccess(message)) return;
    print_r(message["p"], "--------------推送好友操作--------------");
    // Other actions leave the lists as they are, and just the event follows.
    if (message["p"]["action"].whole() == Agreed) {
        const ContactRecord contact = ContactRecord::of(message["p"]);
        addFriend(contact);
        the<Tips>().showRoleTips({{contact.name, colors::Yellow}, {" 已成为你的好友"}}, LongTip);
    }
    tellOfChange();
}

void CacheFriend::pushVisitorInfo(const Value& message) {
    if (!isCallbackSuccess(message)) return;
    engine::log::debug("--------------推送访客请求--------------");
    // The message is read for the id alone and the record is copied from the friends, so a visitor
    // who is not a friend is not listed. The pointer into mFriends holds, since addVisitor changes
    // another list.
    const ContactRecord* visitor = getFriendById(message["p"]["target_player_id"].whole());
    if (visitor != nullptr) addVisitor(*visitor);
    tellOfChange();
}

void CacheFriend::sendAddFriend(std::int64_t id) {
    // The role's own id is turned down here, before anything is sent.
    if (id == the<DTRole>().mPlayerID)
        return the<Tips>().showRoleTips({{"不能加自己为好友", colors::Red}});
    the<GnetMgr>().send(protocolno::ADD_FRIEND, aboutPlayer(id).set("friend_type", 1),
                        callback<&CacheFriend::recvAddFriend>(this));
}

void CacheFriend::recvAddFriend(const Value& message) {
    // Somebody who had asked before is a friend at once.
    if (whole(message["r"]) == msgno::ADD_FRIEND_SUCCESS && message["p"].has("id")) {
        addFriend(ContactRecord::of(message["p"]));
        tellOfChange();
        the<Tips>().showRoleTips({{"添加好友成功"}});
    } else if (isCallbackSuccess(message)) {
        the<Tips>().showRoleTips({{"已向玩家发送好友请求"}});
    }
}

/// Some of it may have been done all the same.
void CacheFriend::onAnswered(const Value& answer) {
    tellRefusal(answer);
    tellOfChange();
}

void CacheFriend::sendDeleteFriend(std::int64_t id) {
    const auto follow = [this](const Value& done) {
        // The id comes from the answer, and one that has left the list by then does no harm.
        deleteFriend(done["target_player_id"].whole());
    };
    mRequests.sendAndFollow(protocolno::DEL_FRIEND, aboutPlayer(id), follow,
                            callback<&CacheFriend::onAnswered>(this));
}

void CacheFriend::sendVisitFriend(std::int64_t id) {
    // About midnight it is answered on the next day, whose visit is still to come.
    const auto follow = [this, id, day = GetRelaDayNo()](const Value& answer) {
        const int code = whole(answer["r"]);
        if (msgno::isSuccess(code)) tellStaminaGained(1);
        // Two refusals also mark the friend as visited, though without stamina: the visits are
        // used up, or this one was made before.
        if (msgno::isSuccess(code) || code == msgno::MAX_VISTOR_NUM ||
            code == msgno::FRIEND_VISITED)
            mVisited[id] = day;
        if (code == msgno::FRIEND_GONE) deleteFriend(id);
        // Comes last, because it pushes CHANGED and the listeners should find the lists already
        // updated.
        onAnswered(answer);
    };
    mRequests.send(protocolno::VISIT_FRIEND, aboutPlayer(id), follow);
}

void CacheFriend::sendGetReward() {
    const auto follow = [this](const Value& gained) {
        tellStaminaGained(countOf(gained["sp_count"]));
        // Every visitor listed when the answer arrives is taken as rewarded, not just those listed
        // at the time of asking.
        clearVisitor();
    };
    mRequests.sendAndFollow(protocolno::VISITOR_GETAWARD_FRIEND, {}, follow,
                            callback<&CacheFriend::onAnswered>(this));
}

void CacheFriend::sendAskingAddFriend(std::int64_t id, FriendAction action) {
    const Value wish = aboutPlayer(id).set("action", static_cast<int>(action));
    mRequests.send(protocolno::ASKING_ACTION_FRIEND, wish, [this, id, action](const Value& answer) {
        // FRIEND_ALREADY settles the applicant like a success, as otherwise the entry would stay
        // in the list with nothing left to decide.
        const int code = whole(answer["r"]);
        if (msgno::isSuccess(code) || code == msgno::FRIEND_ALREADY)
            settleApplicant(id, static_cast<int>(action));
        onAnswered(answer);
    });
}

void CacheFriend::sendOneKeyOperate(FriendAction action) {
    const Value wish = Value::table({{"action", static_cast<int>(action)}});
    // Who applies before the answer comes was not among them.
    mRequests.send(protocolno::BATCH_ASKING_ACTION_FRIEND, wish,
                   [this, asked = mApplicants](const Value& answer) {
                       const Value& done = answer["p"];
                       // On success all who were listed when asking are settled, otherwise those
                       // the answer names. With applicants 7, 8 and 9 and a refusal that names 7
                       // and 9, only 8 goes on waiting.
                       if (msgno::isSuccess(whole(answer["r"]))) {
                           for (const ContactRecord& applicant : asked)
                               settleApplicant(applicant.id, done["action"]);
                       } else {
                           // Some may be offline, or be more than there is room for.
                           for (const auto& [place, id] : done["target_player_ids"].entries())
                               settleApplicant(id.whole(), done["action"]);
                       }
                       onAnswered(answer);
                   });
}

// An applicant who has left the list meanwhile is not made a friend from here, since the record to
// copy is gone. Both answers, yes and no, end the application.
void CacheFriend::settleApplicant(std::int64_t id, const Value& action) {
    const ContactRecord* applicant = getApplyerById(id);
    // addFriend already removes the applicant, so the pointer is stale afterwards. The next line
    // therefore works with the id, and finds nothing left to remove after an agreement.
    if (applicant != nullptr && action.whole() == AGREE) addFriend(*applicant);
    deleteApplyer(id);
}

// Adds the waiting visits to those collected today. With 2 waiting, 3 collected today and 1
// collected yesterday it gives 5.
int CacheFriend::getTodayVisitorNum() const {
    const auto collected = std::ranges::count(mCollected | std::views::values, GetRelaDayNo());
    return static_cast<int>(std::ssize(mVisitors) + collected);
}

const ContactRecord* CacheFriend::getFriendById(std::int64_t id) const {
    return find(mFriends, id);
}

const ContactRecord* CacheFriend::getApplyerById(std::int64_t id) const {
    return find(mApplicants, id);
}

const ContactRecord* CacheFriend::getVisitorById(std::int64_t id) const {
    return find(mVisitors, id);
}

std::optional<std::int64_t> CacheFriend::getVisitorFriendById(std::int64_t id) const {
    const auto visit = mVisited.find(id);
    // Entries of earlier days stay in the map but count as no visit.
    if (visit == mVisited.end() || visit->second != GetRelaDayNo()) return {};
    return id;
}

void CacheFriend::addFriend(const ContactRecord& contact) {
    // The copy has to be made first: `contact` may be an element of mApplicants, as in
    // settleApplicant, and deleteApplyer would erase it.
    add(mFriends, contact);
    deleteApplyer(contact.id);
}

void CacheFriend::addApplyer(const ContactRecord& contact) {
    add(mApplicants, contact);
}

void CacheFriend::addVisitor(const ContactRecord& contact) {
    add(mVisitors, contact);
}

void CacheFriend::addVisitorFriend(std::int64_t id) {
    // Overwrites the day of an earlier visit, so one entry per friend is enough.
    mVisited[id] = GetRelaDayNo();
}

void CacheFriend::deleteFriend(std::int64_t id) {
    remove(mFriends, id);
}

void CacheFriend::deleteApplyer(std::int64_t id) {
    remove(mApplicants, id);
}

void CacheFriend::clearVisitor() {
    // The stamps are set before the list is emptied, so the day's count survives collecting: 3
    // waiting and none collected becomes none waiting and 3 collected, still 3.
    for (const ContactRecord& visitor : mVisitors) mCollected[visitor.id] = GetRelaDayNo();
    mVisitors.clear();
}

}  // namespace game

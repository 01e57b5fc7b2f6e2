/*
 * Holds the mailbox as a map from mail id to record and lets the server's answers change it.
 * MAIL_SHOW replaces the whole box, MAIL_SEND_TO_PLAYER puts in a single letter and calls the
 * listeners. Collecting and deleting go through mRequests, and the box follows the answer before
 * ANSWERED is pushed; opening is noted at once. The requests for all letters remember which ids
 * were in the box when they were sent, so that later arrivals are left out.
 */
#include "src/state/social/CacheMail.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/social/ChatText.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

Value aboutMail(std::int64_t id) {
    return Value::table({{"mail_id", id}});
}

}  // namespace

// The sender, title and words are cut to a longest length by tamed, and the words alone keep their
// line breaks.
MailRecord MailRecord::of(const Value& values) {
    constexpr std::size_t LongestTitle = 40, LongestWords = 2000;
    MailRecord mail{.type = tamed(values["type"].text(), LongestName),
                    .title = tamed(values["title"].text(), LongestTitle),
                    .words = tamed(values["words"].text(), LongestWords, LineBreaks::Kept),
                    .time = values["time"].whole(),
                    .state = whole(values["state"]),
                    .read_state = whole(values["read_state"]),
                    .isCollected = false,
                    .gold = values["gold"].whole(),
                    .money = values["money"].whole(),
                    .lock_gold = values["lock_gold"].whole(),
                    .pvp_point = values["pvp_point"].whole(),
                    .item = {}};
    for (const auto& [place, item] : values["item"].entries()) {
        mail.item.push_back({whole(item["itemRefId"]), whole(item["itemCount"])});
    }
    // A server may go on naming what was collected long ago.
    if (!mail.isWaiting() && mail.hasAttachments()) mail.clearAllrewardItemData();
    return mail;
}

bool MailRecord::hasAttachments() const {
    return gold != 0 || money != 0 || lock_gold != 0 || pvp_point != 0 || !item.empty();
}

// Setting read_state to 0 ends isWaiting(), which makes the letter deletable. isCollected keeps
// the trace that something was there.
void MailRecord::clearAllrewardItemData() {
    gold = money = lock_gold = pvp_point = 0;
    item.clear();
    read_state = 0;
    isCollected = true;
}

void CacheMail::registerMsg() {
    // mListeners is not emptied with the rest, so listeners added before a login go on hearing of
    // new mail.
    mRequests.clear();
    mMails.clear();
    mHasNews = false;
    auto& line = the<GnetMgr>();
    line.reg(protocolno::MAIL_SHOW, callback<&CacheMail::getMailDataCallBack>(this));
    line.reg(protocolno::MAIL_SEND_TO_PLAYER, callback<&CacheMail::mail_SendCallBack>(this));
}

void CacheMail::getMailDataCallBack(const Value& message) {
    // The box is emptied whatever the code says, so a refusal leaves it empty, and TOLD is pushed
    // in both cases.
    mMails.clear();
    if (whole(message["r"]) == msgno::MAIL_SHOW_SUCCESS) {
        for (const auto& [id, values] : message["p"].entries()) {
            mMails[id.whole()] = MailRecord::of(values);
        }
    }
    the<NotifyMgr>().push(TOLD);
}

void CacheMail::mail_SendCallBack(const Value& message) {
    const Value& mail = message["p"]["mail"];
    if (!mail.isTable()) return;
    // A letter with an id already in the box replaces the old one. The reference stays valid while
    // others are inserted, as std::map does not move its elements.
    const MailRecord& letter = mMails[message["p"]["mail_id"].whole()] = MailRecord::of(mail);
    if (letter.isWaiting()) {
        the<Tips>().showRoleTips({{letter.title + "："}, {"东西在邮件里", colors::Yellow}},
                                 LongTip);
    }
    mHasNews = true;
    // A listener may add others.
    for (const Listener& listener : std::vector(mListeners)) listener();
}

void CacheMail::sendOpen(std::int64_t id) {
    // The id must be in the box, as at() throws otherwise. The state changes without waiting for
    // an answer.
    mMails.at(id).state = 1;
    the<GnetMgr>().send(protocolno::MAIL_OPEN, aboutMail(id));
}

void CacheMail::onAnswered(const Value& answer) {
    tellRefusal(answer);
    the<NotifyMgr>().push(ANSWERED);
}

void CacheMail::sendRead(std::int64_t id) {
    mRequests.send(protocolno::MAIL_READ, aboutMail(id), [this, id](const Value& answer) {
        const int code = whole(answer["r"]);
        // REWARD_TAKEN means that nothing is left to collect, so the letter is cleared as after a
        // success. This happens before onAnswered, whose listeners read the box.
        if (msgno::isSuccess(code) || code == msgno::REWARD_TAKEN) noteCollected(id);
        onAnswered(answer);
    });
}

void CacheMail::sendReadAll() {
    // An answer that was still to come may have collected some, and others come only now.
    const auto ids = std::views::keys(mMails);
    const auto follow = [this, asked = std::set(ids.begin(), ids.end())](const Value& done) {
        for (const auto& [place, id] : done.entries()) noteCollected(id);
        // Asked with letters 1, 2 and 3 waiting, an answer naming 1 and 3 leaves 2, and the player
        // is told that the bag is full. Letter 4, which came meanwhile, does not count.
        const auto isLeft = [&](const auto& mail) {
            return mail.second.isWaiting() && asked.contains(mail.first);
        };
        // What he has asked for alone is answered by itself, perhaps only now.
        const bool isKnown = !mRequests.isWaiting(protocolno::MAIL_READ);
        if (isKnown && std::ranges::any_of(mMails, isLeft)) printErrorCode(msgno::BAG_FULL);
    };
    mRequests.sendAndFollow(protocolno::MAIL_READ_ALL, Value::list({}), follow,
                            callback<&CacheMail::onAnswered>(this));
}

void CacheMail::noteCollected(const Value& id) {
    // Looks the id up with find, since operator[] would create an empty letter for one that was
    // deleted before the answer.
    const auto mail = mMails.find(id.whole());
    if (mail != mMails.end()) mail->second.clearAllrewardItemData();
}

void CacheMail::sendDelete(std::int64_t id) {
    const auto follow = [this](const Value& done) { mMails.erase(done["mail_id"].whole()); };
    mRequests.sendAndFollow(protocolno::MAIL_DELET, aboutMail(id), follow,
                            callback<&CacheMail::onAnswered>(this));
}

void CacheMail::sendDeleteAll() {
    // What hangs on them may be collected by an answer that is still to come, but what comes only
    // now is not meant.
    const auto ids = std::views::keys(mMails);
    const auto follow = [this, asked = std::set(ids.begin(), ids.end())](const Value&) {
        // What is deletable is worked out when the answer comes. If 1 was collected meanwhile and
        // 3 has just arrived, 1 goes and 3 stays. deletable() returns its own list, so erasing
        // from the map does not disturb the loop.
        for (const std::int64_t id : deletable()) {
            if (asked.contains(id)) mMails.erase(id);
        }
    };
    mRequests.sendAndFollow(protocolno::MAIL_DEL_ALL, Value::list({}), follow,
                            callback<&CacheMail::onAnswered>(this));
}

bool CacheMail::isGetMail() const {
    return std::ranges::any_of(mMails, [](const auto& mail) { return mail.second.isWaiting(); });
}

std::vector<std::int64_t> CacheMail::deletable() const {
    std::vector<std::int64_t> ids;
    for (const auto& [id, mail] : mMails) {
        if (!mail.isWaiting()) ids.push_back(id);
    }
    return ids;
}

void CacheMail::addNoticeListener(const Listener& listener) {
    // Listeners whose owner has ended are dropped here, at the next adding, so the list does not
    // grow with each reopened screen.
    std::erase_if(mListeners, [](const Listener& held) { return !held; });
    if (std::ranges::find(mListeners, listener) == mListeners.end()) mListeners.push_back(listener);
}

}  // namespace game

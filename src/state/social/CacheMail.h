#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/net/Requests.h"
#include "src/tables/Tables.h"

namespace game {

struct MailRecord {
    /// Who sent it.
    std::string type;
    std::string title;
    std::string words;
    /// Seconds since 1970.
    std::int64_t time = 0;
    /// 1 once it was opened.
    int state = 0;
    /// 1 while something hangs on it.
    int read_state = 0;
    /// Something hung on it once.
    bool isCollected = false;
    std::int64_t gold = 0;
    std::int64_t money = 0;
    std::int64_t lock_gold = 0;
    std::int64_t pvp_point = 0;
    std::vector<ItemCount> item;

    static MailRecord of(const engine::Value& values);
    bool isWaiting() const { return read_state == 1; }
    bool hasAttachments() const;
    /// What hung on it has been collected.
    void clearAllrewardItemData();
};

/// The role's mailbox. It stands after a logout, until the next login. Collecting and deleting are
/// asked here, so that they count also when the mail screen has closed before the answer, or has
/// been opened again.
class CacheMail : public engine::Owner {
public:
    using Mails = std::map<std::int64_t, MailRecord>;
    using Listener = engine::Callback<>;
    /// The server has told the whole box.
    static constexpr const char* TOLD = "onMailboxTold";
    /// The event of every answer, after the box has followed it.
    static constexpr const char* ANSWERED = "onMailAnswered";

    void registerMsg();

    /// The player has opened that letter for the first time.
    void sendOpen(std::int64_t id);
    void sendRead(std::int64_t id);
    void sendReadAll();
    void sendDelete(std::int64_t id);
    /// All on which nothing waits by now.
    void sendDeleteAll();

    /// The box itself.
    const Mails& getInstance() const { return mMails; }
    /// Whether something can be collected.
    bool isGetMail() const;
    /// Whether a letter has come since the box was last looked into.
    bool hasNews() const { return mHasNews; }
    void noteSeen() { mHasNews = false; }
    /// The ids of those on which nothing waits.
    std::vector<std::int64_t> deletable() const;
    /// Calls it at every new mail, in the order of adding, until its owner has ended. The same
    /// operation of the same object is listed once.
    void addNoticeListener(const Listener& listener);

private:
    void getMailDataCallBack(const engine::Value& message);
    void mail_SendCallBack(const engine::Value& message);
    void noteCollected(const engine::Value& id);
    void onAnswered(const engine::Value& answer);

    Mails mMails;
    bool mHasNews = false;
    std::vector<Listener> mListeners;
    Requests mRequests;
};

}  // namespace game

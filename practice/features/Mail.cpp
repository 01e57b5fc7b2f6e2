/*
 * Keeps a role's mails in one table under "mail", from id to mail, and sends it at login. The
 * handlers take that table, change it and keep it again as a whole. What hangs on a mail is paid
 * out once, by reading it singly or with all others, and only after that can the mail be deleted.
 */
#include <array>
#include <ctime>

#include "practice/Features.h"
#include "practice/Purse.h"

namespace practice {

namespace {

constexpr std::array Currencies = {"gold", "money", "lock_gold"};

// A `read_state` of 1 means that the mail has not been collected yet. Opening it changes only
// `state`, so an opened mail can still be waiting.
bool isWaiting(const Value& mail) {
    return mail["read_state"].whole() == 1;
}

void welcome(Session& session) {
    // Asks whether the role has a "mail" entry at all, not whether any mail is in it.
    if (session.player().has("mail")) return;
    const Value mail = Value::table({
        {"type", "系统"},
        {"title", "欢迎来到江湖"},
        {"words", "少侠远道而来，这点盘缠请收下。"},
        {"time", std::time(nullptr)},
        {"state", 0},
        {"read_state", 1},
        {"gold", 0},
        {"money", 5000},
        {"lock_gold", 100},
        {"pvp_point", 0},
        {"item", Value::list({})},
    });
    session.keep("mail", Value::table({{session.world().newId(), mail}}));
}

void tellMail(Session& session) {
    // Comes first, so that the list sent next already holds the welcome mail.
    welcome(session);
    session.push(protocolno::MAIL_SHOW, session.kept("mail"), msgno::MAIL_SHOW_SUCCESS);
}

void open(Session& session, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value mails = session.kept("mail");
    // An id that is not there changes nothing and is still answered with success.
    if (mails.has(id)) mails.at(id).set("state", 1);
    session.keep("mail", mails);
    session.reply(request, msgno::SUCCESS);
}

/// Hands out what hangs on the mail.
void collect(Session& session, Value& mail) {
    // The amounts are gathered and earned in one call: the welcome mail gives 0 gold, 5000 money
    // and 100 lock_gold. Only the given mail is altered, so the caller has to keep the table
    // afterwards.
    Value amounts = Value::table();
    for (const char* currency : Currencies) {
        amounts.set(currency, mail[currency]);
        mail.set(currency, 0);
    }
    mail.set("read_state", 0);
    earn(session, amounts);
}

void read(Session& session, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value mails = session.kept("mail");
    // collect() clears the waiting state, so a second request for the same mail ends here and pays
    // nothing.
    if (!isWaiting(mails[id])) {
        session.reply(request, msgno::FAILED);
        return;
    }
    collect(session, mails.at(id));
    session.keep("mail", mails);
    session.reply(request, msgno::SUCCESS, Value::table({{"mail_id", id}}));
}

void readAll(Session& session, const Request& request) {
    Value mails = session.kept("mail");
    // The ids that were paid out. It stays empty, with success all the same, when none was
    // waiting.
    Value collected = Value::list({});
    for (const auto& [id, mail] : mails.entries()) {
        if (!isWaiting(mail)) continue;
        collect(session, mails.at(id));
        collected.append(id.whole());
    }
    session.keep("mail", mails);
    session.reply(request, msgno::SUCCESS, collected);
}

void remove(Session& session, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value mails = session.kept("mail");
    // A waiting mail is refused, or its money would be lost with it.
    if (!mails.has(id) || isWaiting(mails[id])) {
        session.reply(request, msgno::FAILED);
        return;
    }
    session.keep("mail", mails.set(id, {}));
    session.reply(request, msgno::SUCCESS, Value::table({{"mail_id", id}}));
}

void removeAll(Session& session, const Request& request) {
    // Mails still waiting are carried over into a new table, which replaces the old one.
    Value waiting = Value::table();
    for (const auto& [id, mail] : session.kept("mail").entries()) {
        if (isWaiting(mail)) waiting.set(id, mail);
    }
    session.keep("mail", waiting);
    session.reply(request, msgno::SUCCESS);
}

}  // namespace

void addMail(Features& features) {
    features.atLogin(tellMail);
    features.inGame(protocolno::MAIL_OPEN, open);
    features.inGame(protocolno::MAIL_READ, read);
    features.inGame(protocolno::MAIL_READ_ALL, readAll);
    features.inGame(protocolno::MAIL_DELET, remove);
    features.inGame(protocolno::MAIL_DEL_ALL, removeAll);
}

}  // namespace practice

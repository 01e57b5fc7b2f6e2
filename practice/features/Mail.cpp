#include <array>
#include <ctime>

#include "practice/Features.h"

namespace practice {

namespace {

constexpr std::array Currencies = {"gold", "money", "lock_gold"};

bool isWaiting(const Value& mail) {
    return mail["read_state"].whole() == 1;
}

void welcome(Session& session) {
    if (session.player().has("mail")) return;
    const std::int64_t id = session.world().newId();
    session.kept("mail").set(id, Value::table({{"type", "系统"},
                                               {"title", "欢迎来到江湖"},
                                               {"words", "少侠远道而来，这点盘缠请收下。"},
                                               {"time", std::time(nullptr)},
                                               {"state", 0},
                                               {"read_state", 1},
                                               {"gold", 0},
                                               {"money", 5000},
                                               {"lock_gold", 100},
                                               {"pvp_point", 0},
                                               {"item", Value::list({})}}));
}

void tellMail(Session& session) {
    welcome(session);
    session.push(protocolno::MAIL_SHOW, session.kept("mail"), msgno::MAIL_SHOW_SUCCESS);
}

void open(Session& session, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value& mails = session.kept("mail");
    if (mails.has(id)) mails.at(id).set("state", 1);
    session.reply(request, msgno::SUCCESS);
}

/// Hands out what hangs on the mail and tells the new totals.
void collect(Session& session, std::int64_t id) {
    Value& mail = session.kept("mail").at(id);
    Value totals = Value::table();
    for (const char* currency : Currencies) {
        const std::int64_t amount = mail[currency].whole();
        if (amount == 0) continue;
        Value& basic = session.player().at("basic");
        basic.set(currency, basic[currency].whole() + amount);
        totals.set(currency, basic[currency]);
        mail.set(currency, 0);
    }
    mail.set("read_state", 0);
    session.push(protocolno::PLAYER_UPDATE_BASIC, totals);
}

void read(Session& session, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    if (!isWaiting(session.kept("mail")[id])) {
        session.reply(request, msgno::FAILED);
        return;
    }
    collect(session, id);
    session.reply(request, msgno::SUCCESS, Value::table({{"mail_id", id}}));
}

void readAll(Session& session, const Request& request) {
    Value collected = Value::list({});
    for (const auto& [id, mail] : session.kept("mail").entries()) {
        if (!isWaiting(mail)) continue;
        collect(session, id.whole());
        collected.append(id.whole());
    }
    session.reply(request, msgno::SUCCESS, collected);
}

void remove(Session& session, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value& mails = session.kept("mail");
    if (!mails.has(id) || isWaiting(mails[id])) {
        session.reply(request, msgno::FAILED);
        return;
    }
    mails.set(id, {});
    session.reply(request, msgno::SUCCESS, Value::table({{"mail_id", id}}));
}

void removeAll(Session& session, const Request& request) {
    Value& mails = session.kept("mail");
    for (const auto& [id, mail] : mails.entries()) {
        if (!isWaiting(mail)) mails.set(id, {});
    }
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

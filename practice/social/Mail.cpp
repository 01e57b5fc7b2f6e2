/*
 * Stores a role's letters under `mail`, a table from letter id to letter, and answers the client's
 * requests to open, collect and delete them. Handlers take that table with `role.kept`, change it
 * and put it back with `role.keep`. What other features send is stored first and then pushed to
 * the client. At login the stored letters go out, after a welcome has been added for a role that
 * has no mail yet.
 */
#include "practice/social/Mail.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/data/MessagePack.h"
#include "practice/bag/Belongings.h"
#include "practice/growth/Souls.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/items/ItemCatalogue.h"

namespace practice {

namespace {

// Keys under which a letter holds its money. Sending, collecting and the test for a parcel go
// through this same list.
constexpr std::array Currencies = {"gold", "money", "lock_gold"};

// Two flags follow a letter: `state` turns 1 once it has been opened, `read_state` is 1 as long as
// something can be collected. The latter starts at 1, so a letter with nothing attached needs it
// set to 0, as fitOutMail and deliver do.
Value letter(Role& role, const std::string& title, const std::string& words) {
    return Value::table({{"type", "系统"},
                         {"title", title},
                         {"words", words},
                         {"time", role.now()},
                         {"state", 0},
                         {"read_state", 1},
                         {"gold", 0},
                         {"money", 0},
                         {"lock_gold", 0},
                         {"pvp_point", 0},
                         {"item", Value::list({})}});
}

Value attached(const game::ItemCount& item) {
    return Value::table({{"itemRefId", item.id}, {"itemCount", item.count}});
}

bool isWaiting(const Value& mail) {
    return mail["read_state"].whole() == 1;
}

void welcome(Role& role) {
    // As soon as anything is kept under `mail`, the welcome is no longer added, so this can run at
    // each login.
    if (role.record().has("mail") || role.server().settings().firstFights) return;
    Value mail = letter(role, "欢迎来到江湖", "少侠远道而来，这点盘缠请收下。");
    mail.set("money", 5000).set("lock_gold", 100).set("gold", 100);
    role.keep("mail", Value::table({{role.world().newId(), mail}}));
}

void tellOf(Role& role, std::int64_t id, const Value& mail) {
    role.push(protocolno::MAIL_SEND_TO_PLAYER, Value::table({{"mail_id", id}, {"mail", mail}}));
}

/// What one frame cannot hold follows letter by letter.
void tellMail(Role& role) {
    constexpr std::size_t MostBytes = 48000;
    // Has to come before the mails are read, or a new role would not see its welcome in this
    // answer.
    welcome(role);
    const Value mails = role.kept("mail");
    Value first = Value::table();
    std::size_t bytes = 0;
    for (const auto& [id, mail] : mails.entries()) {
        // The sum also grows by letters that no longer fit, so after the first one too many the
        // later ones stay out as well. With sizes of 30000, 20000 and 1000 the sums are 30000,
        // 50000 and 51000: the first goes into the frame, the other two follow singly.
        bytes += engine::packMessage(mail).size();
        if (bytes <= MostBytes) first.set(id, mail);
    }
    role.push(protocolno::MAIL_SHOW, first, msgno::MAIL_SHOW_SUCCESS);
    for (const auto& [id, mail] : mails.entries()) {
        if (!first.has(id)) tellOf(role, id.whole(), mail);
    }
}

/// Beside the welcome: a parcel, and a letter with nothing to collect.
void fitOutMail(Role& role) {
    constexpr game::Time Day = 24 * 60 * 60;
    const game::Time now = role.now();
    Value parcel = letter(role, "驿站代存的包裹",
                          "少侠出门这些日子，有人留下两只传音喇叭，说是想听听你的消息。\n"
                          "    驿站地方小，还请早些取走。");
    parcel.set("type", "驿站").set("money", 2000).set("time", now - Day);
    parcel.at("item").append(attached({game::Horn, 2}));
    Value note = letter(role, "花开了", "崖上风大，花落得快。得空回来坐坐，茶还温着。");
    note.set("type", "石伯").set("read_state", 0).set("time", now - 3 * Day);
    // Must run before the two letters are stored: once there is mail, welcome does nothing.
    welcome(role);
    for (const Value& mail : {parcel, note}) {
        role.keep("mail", role.kept("mail").set(role.world().newId(), mail));
    }
}

void open(Role& role, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value mails = role.kept("mail");
    // An unknown id changes nothing and is still answered with success.
    if (mails.has(id)) mails.at(id).set("state", 1);
    role.keep("mail", mails);
    request.reply(msgno::SUCCESS);
}

/// Hands out what hangs on the mail. False, and all of it stays, when the bag is too full.
bool collect(Role& role, Value& mail) {
    Belongings items(role);
    std::vector<game::ItemCount> souls;
    // Things go three ways: souls are gathered for later, items that are gone are set apart, and
    // the rest must find room in the bag. The first one without room ends the attempt before
    // settle, giveSouls, earn and the change of `read_state`, so a letter is handed out whole or
    // not at all.
    for (const auto& [place, thing] : mail["item"].entries()) {
        const game::ItemCount item{whole(thing["itemRefId"]), whole(thing["itemCount"])};
        if (role.tables().TB_soul.has(item.id)) {
            souls.push_back(item);
        } else if (items.isGone(item.id)) {
            items.setApart({.itemID = item.id, .itemCount = item.count});
        } else if (!items.add(item.id, item.count)) {
            return false;
        }
    }
    Value amounts = Value::table();
    for (const char* currency : Currencies) amounts.set(currency, mail[currency]);
    // What hung on it stays named: by that the client knows a letter from which he has taken it.
    mail.set("read_state", 0);
    items.settle();
    giveSouls(role, souls);
    earn(role, amounts);
    return true;
}

void read(Role& role, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value mails = role.kept("mail");
    // A letter that is not there counts as not waiting either, so it gets the same answer as one
    // already collected.
    if (!isWaiting(mails[id])) {
        request.reply(msgno::REWARD_TAKEN);
    } else if (!collect(role, mails.at(id))) {
        request.reply(msgno::BAG_FULL);
    } else {
        // The flag that collect has cleared is in `mails` alone until this line. Without it the
        // same letter could be collected again.
        role.keep("mail", mails);
        request.reply(msgno::SUCCESS, Value::table({{"mail_id", id}}));
    }
}

/// As many as the bag has room for.
void readAll(Role& role, const Request& request) {
    Value mails = role.kept("mail");
    Value collected = Value::list({});
    bool isFull = false;
    for (const auto& [id, mail] : mails.entries()) {
        // Skips what has been collected before. A letter that finds no room doesn't end the loop,
        // since a smaller one after it may still fit.
        if (!isWaiting(mail)) continue;
        if (collect(role, mails.at(id))) {
            collected.append(id.whole());
        } else {
            isFull = true;
        }
    }
    // A full bag is reported only if nothing at all could be collected. With some letters
    // collected, the client gets their ids; with none waiting, an empty list and success.
    if (isFull && collected.size() == 0) return request.reply(msgno::BAG_FULL);
    role.keep("mail", mails);
    request.reply(msgno::SUCCESS, collected);
}

void deleteLetter(Role& role, const Request& request) {
    const std::int64_t id = request.payload["mail_id"].whole();
    Value mails = role.kept("mail");
    // One that is no longer there has been deleted already.
    if (isWaiting(mails[id])) return request.reply(msgno::FAILED);
    role.keep("mail", mails.set(id, {}));
    request.reply(msgno::SUCCESS, Value::table({{"mail_id", id}}));
}

void removeAll(Role& role, const Request& request) {
    Value waiting = Value::table();
    for (const auto& [id, mail] : role.kept("mail").entries()) {
        if (isWaiting(mail)) waiting.set(id, mail);
    }
    role.keep("mail", waiting);
    request.reply(msgno::SUCCESS);
}

/// From so many letters on, the oldest on which nothing waits go before the next one comes.
void makeRoom(Value& mails) {
    constexpr std::size_t MostLetters = 500;
    for (const auto& [id, mail] : mails.entries()) {
        // With 500 letters, one that isn't waiting goes and the loop stops at 499, so that the new
        // one makes 500 again. Waiting letters are passed over, so a box full of them grows beyond
        // that number.
        if (mails.size() < MostLetters) return;
        if (!isWaiting(mail)) mails.set(id, {});
    }
}

/// A letter on which nothing hangs has nothing that could be collected first.
void deliver(Role& role, Value mail) {
    const auto hangsOn = [&](const char* currency) { return mail[currency].whole() != 0; };
    const bool isParcel = mail["item"].length() > 0 || std::ranges::any_of(Currencies, hangsOn);
    // Replaces the 1 that letter() has set. Left at 1, a letter of mere words would count as
    // waiting and could not be deleted.
    mail.set("read_state", isParcel ? 1 : 0);
    const std::int64_t id = role.world().newId();
    Value mails = role.kept("mail");
    // Room is made before the new letter goes in, so that it can't be among those removed.
    makeRoom(mails);
    role.keep("mail", mails.set(id, mail));
    tellOf(role, id, mail);
}

/// Hangs it onto a letter, which has to fit into so many free cells of the bag. False when it is
/// full.
bool takes(Value& mail, const game::ItemCount& item, int mostInOneCell) {
    constexpr std::size_t MostCells = 8;
    Value& things = mail.at("item");
    for (const auto& [place, thing] : things.entries()) {
        const std::int64_t count = thing["itemCount"].whole() + item.count;
        // A stack is topped up only if the whole count fits; it is never split. With 99 as the
        // most in one cell, 10 more don't go onto 95, as that makes 105, and need an entry of
        // their own.
        if (whole(thing["itemRefId"]) != item.id || count > mostInOneCell) continue;
        things.at(place).set("itemCount", count);
        return true;
    }
    if (things.length() >= MostCells) return false;
    things.append(attached(item));
    return true;
}

}  // namespace

void sendMail(Role& role, int letterId, const std::vector<game::ItemCount>& items,
              const Value& amounts, const std::vector<Value>& words) {
    // An unknown letter id doesn't stop the sending: title and text are then empty, but the things
    // still arrive.
    const game::MailRow* row = role.tables().TB_mail.find(letterId);
    std::string text = row ? row->details : "";
    for (const Value& word : words) {
        // `npos` is the largest value of its type, so the smaller of the two is the nearer blank,
        // and `npos` only when neither is left. "%s: %d" with the words "A" and "5" becomes "A:
        // %d" and then "A: 5". Surplus words are dropped.
        const std::size_t blank = std::min(text.find("%d"), text.find("%s"));
        if (blank != std::string::npos) text.replace(blank, 2, word.text());
    }
    Value mail = letter(role, row ? row->mailTittle : "", text);
    for (const char* currency : Currencies) mail.set(currency, amounts[currency].whole());
    for (const game::ItemCount& item : items) mail.at("item").append(attached(item));
    deliver(role, mail);
}

void keepInMail(Role& role, const std::vector<game::ItemCount>& items) {
    constexpr int NoRoom = 3;
    const game::MailRow* row = role.tables().TB_mail.find(NoRoom);
    const Belongings bag(role);
    std::vector<game::ItemCount> left;
    std::set<std::int64_t> fuller;
    Value mails = role.kept("mail");
    for (const game::ItemCount& item : items) {
        // Read anew for each item, so that the search sees what the items before it have added.
        const auto letters = mails.entries();
        // The search itself does the filling: takes changes the letter and comes last among the
        // conditions, so that only waiting letters with the right title are touched. The first
        // that takes the item ends the search. Without a row for the title, everything goes into a
        // new letter.
        const auto taker = std::ranges::find_if(letters, [&](const Value::Entry& entry) {
            return row != nullptr && isWaiting(entry.second) &&
                   entry.second["title"].text() == row->mailTittle &&
                   takes(mails.at(entry.first), item, bag.mostInOneGrid(item.id));
        });
        if (taker == letters.end()) {
            left.push_back(item);
        } else {
            fuller.insert(taker->first.whole());
        }
    }
    // A letter that got more counts as new and unopened again. As a set, `fuller` has it once,
    // however many items it took, so the client is told of it once.
    for (const std::int64_t id : fuller) mails.at(id).set("time", role.now()).set("state", 0);
    // Must be kept before sendMail below, which reads the stored mails again and adds its letter
    // to them. Kept afterwards, this table would wipe out that letter.
    role.keep("mail", mails);
    for (const std::int64_t id : fuller) tellOf(role, id, mails[id]);
    if (!left.empty()) sendMail(role, NoRoom, left);
}

void addMail(Features& features) {
    features.atOutfit(fitOutMail);
    features.atLogin(tellMail);
    features.inGame(protocolno::MAIL_OPEN, open);
    features.inGame(protocolno::MAIL_READ, read);
    features.inGame(protocolno::MAIL_READ_ALL, readAll);
    features.inGame(protocolno::MAIL_DELET, deleteLetter);
    features.inGame(protocolno::MAIL_DEL_ALL, removeAll);
}

}  // namespace practice

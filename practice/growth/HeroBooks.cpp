// A role's hero books, kept as "books": each activated book to its experience.

#include "practice/bag/Belongings.h"
#include "practice/growth/Tracks.h"
#include "practice/role/Sheets.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// Sent at login; later changes reach the client in the replies of activateBook() and trainBook().
void tellBooks(Role& role) {
    role.push(protocolno::TPROMOTE_QUERY_LIST, role.kept("books"));
}

/// The client shows a quest as met once the story has come to it, so that is enough.
bool hasComeTo(Role& role, int questId) {
    const auto* quest = role.tables().TB_plotQuest.find(questId);
    const Value done = role.kept("questLog")["done"];
    // A quest that the tables do not know, or one with nothing before it, holds no book back.
    return quest == nullptr ||
           std::ranges::all_of(quest->preQuestId, [&](int before) { return done.has(before); });
}

void activateBook(Role& role, const Request& request) {
    const auto* book = role.tables().TB_herobook.find(whole(request.payload["tid"]));
    Value books = role.kept("books");
    // A book that is active already must be refused, because activating sets its experience to 0.
    if (book == nullptr || books.has(book->id)) return request.reply(msgno::FAILED);
    if (!hasComeTo(role, book->task_id)) return request.reply(msgno::TPROMOTE_NOT_TASK);
    const game::AttributeSources& rules = role.server().shared<Sheets>().sources();
    // Book 1 has none before it. Book 3 needs book 2 to be active and at the `pre_level` that book
    // 3 names.
    if (book->id > 1 &&
        (!books.has(book->id - 1) ||
         !rules.hasHeroBookLevel(game::heroBookExpOf(books), book->id - 1, book->pre_level))) {
        return request.reply(msgno::TPROMOTE_NOT_PRE_LEVEL);
    }
    role.keep("books", books.set(book->id, 0));
    request.reply(msgno::TPROMOTE_ACTIVE_SUC, Value::table({{"tid", book->id}}));
}

void trainBook(Role& role, const Request& request) {
    const int book = whole(request.payload["tid"]);
    Value books = role.kept("books");
    if (!books.has(book)) return request.reply(msgno::GROWTH_NOT_ACTIVE);
    const game::AttributeSources& rules = role.server().shared<Sheets>().sources();
    const int level = rules.getSkyBookLevelByExp(book, books[book].whole());
    // The next level's row serves just to tell whether there is one; cost and gain come from the
    // current level's row below. Asking first means that nothing is spent at the top.
    if (rules.heroBookRow(book, level + 1) == nullptr) {
        return request.reply(msgno::GROWTH_AT_TOP);
    }
    const game::TpromoteRow& row = *rules.heroBookRow(book, level);
    Belongings items(role);
    if (!items.spend({row.needSoul.id}, row.needSoul.count)) {
        return request.reply(msgno::GROWTH_NOT_ITEM);
    }
    const int crit = isLucky(role, row.critProbability) ? row.crit : 0;
    // `crit` counts the extra portions: with `addExp` 10 and `crit` 2, 45 becomes 75. Without luck
    // it is 0 and one portion is added.
    const std::int64_t exp = books[book].whole() + std::int64_t{row.addExp} * (crit + 1);
    role.keep("books", books.set(book, exp));
    items.settle();
    // `exp` is the book's new total, unlike the halo's reply, which names the gain.
    Value news = Value::table({{"tid", book}, {"exp", exp}});
    if (crit > 0) news.set("crit", crit);
    request.reply(msgno::TPROMOTE_UP_SUC, news);
}

/// He has pages for those that he has begun.
void readBooks(Role& role) {
    const game::Tables& tables = role.tables();
    const Value books = usualBooks(tables, role.level());
    role.keep("books", books);
    const game::AttributeSources& rules = role.server().shared<Sheets>().sources();
    Belongings items(role);
    for (const auto& [book, exp] : books.entries()) {
        const int level = rules.getSkyBookLevelByExp(whole(book), exp.whole());
        // The pages are those that the next training of the book would cost; a level without a row
        // brings none.
        if (const auto* row = rules.heroBookRow(whole(book), level)) items.provide({row->needSoul});
    }
    items.keep();
}

}  // namespace

/// A book is begun twelve levels after the one it is meant for, and gains two levels with each.
Value usualBooks(const game::Tables& tables, int level) {
    constexpr int Delay = 12;
    Value books = Value::table();
    // A book has a row for each level, and a later row replaces what an earlier one set. The
    // highest level within reach stays as long as the rows of a book come in rising order.
    for (const game::TpromoteRow* row : tables.TB_tpromote.byId()) {
        const game::HerobookRow* book = tables.TB_herobook.find(row->hero_id);
        // When levelsOfTraining() gives 50, a book with `lv` 30 gets 2 * (50 - 30 - 12) = 16, so
        // rows up to level 16 count. A book whose rows all lie above its limit is not begun.
        if (book != nullptr && row->level <= 2 * (levelsOfTraining(level) - book->lv - Delay)) {
            // Half of the row's `Exp`, rounded down, is taken off: `levelExp` 300 and `Exp` 101
            // give 250.
            books.set(book->id, row->levelExp - row->Exp / 2);
        }
    }
    return books;
}

void addHeroBooks(Features& features) {
    features.atLogin(tellBooks);
    features.atOutfit(readBooks);
    features.inGame(protocolno::ACTIVE_TPROMOTE, activateBook);
    features.inGame(protocolno::TPROMOTE_UP, trainBook);
}

}  // namespace practice

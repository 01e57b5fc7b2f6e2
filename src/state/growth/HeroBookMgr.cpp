/*
 * Keeps the experience of each activated book in `expList` and sends the requests to activate and
 * to train one. The server's list replaces the whole, an activation enters its book at 0, and a
 * training answer stores the new total. Listeners hear of it by events, pushed after `expList` is
 * up to date.
 */
#include "src/state/growth/HeroBookMgr.h"

#include <utility>

#include "engine/base/Services.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void HeroBookMgr::registerMsg() {
    expList.clear();
    mRequests.clear();
    the<GnetMgr>().reg(protocolno::TPROMOTE_QUERY_LIST,
                       callback<&HeroBookMgr::tpromoteQueryList>(this));
}

void HeroBookMgr::tpromoteQueryList(const Value& message) {
    expList = heroBookExpOf(message["p"]);
    the<NotifyMgr>().push(ACTIVATED);
}

void HeroBookMgr::sendActiveTpromote(int bookId) {
    mRequests.sendAlone(protocolno::ACTIVE_TPROMOTE, Value::table({{"tid", bookId}}),
                        callback<&HeroBookMgr::recvActiveTpromote>(this));
}

void HeroBookMgr::recvActiveTpromote(const Value& message) {
    const int book = whole(message["p"]["tid"]);
    // An id of 0 enters no book and pushes no event, though the result is still told below.
    if (whole(message["r"]) == msgno::TPROMOTE_ACTIVE_SUC && book != 0) {
        expList[book] = 0;
        the<NotifyMgr>().push(ACTIVATED, message["p"]);
    }
    tellResult(message);
}

void HeroBookMgr::sendTpromoteUp(int bookId) {
    mRequests.sendAlone(protocolno::TPROMOTE_UP, Value::table({{"tid", bookId}}),
                        callback<&HeroBookMgr::recvTpromoteUp>(this));
}

void HeroBookMgr::recvTpromoteUp(const Value& message) {
    // Only a failure brings a notice here, while a success goes out as `TRAINED`; activation tells
    // both.
    if (whole(message["r"]) != msgno::TPROMOTE_UP_SUC) return tellResult(message);
    const Value& news = message["p"];
    const int book = whole(news["tid"]);
    if (book == 0) return;
    const std::int64_t exp = news["exp"].whole();
    // The server sends the total, not the gain. `std::exchange` stores the new total and hands
    // back the old one, so 120 stored and 200 answered give 80.
    const double gained =
        static_cast<double>(exp) - static_cast<double>(std::exchange(expList[book], exp));
    the<NotifyMgr>().push(
        TRAINED, Value::table({{"addExp", gained}, {"tid", book}, {"crit", news["crit"].whole()}}));
}

}  // namespace game

/*
 * Turns pushes and answers into one shape of message and hands both to Server::send. An answer
 * carries the request's id under "g"; a push has nothing there, and by that isKeptForTown knows
 * which messages it may hold back.
 */
#include "practice/server/Session.h"

#include <utility>

#include "practice/server/Server.h"

namespace practice {

namespace {

Value messageOf(int number, const Value& request, int code, const Value& payload) {
    return Value::table({{"m", number}, {"g", request}, {"r", code}, {"p", payload}});
}

}  // namespace

void Session::push(int message, const Value& payload, int code) {
    mServer.send(*this, messageOf(message, {}, code, payload));
}

bool Session::isKeptForTown(const Value& message) {
    if (!mIsOnHisWay || !role) return false;
    const int number = whole(message["m"]);
    if (number == protocolno::COMMON_FIRST_IN_SCENE) {
        // Falls before the kept messages are sent again, so that none of them can be kept a second
        // time.
        mIsOnHisWay = false;
        later(0, [this] {
            for (Value& kept : std::exchange(mKept, {})) mServer.send(*this, std::move(kept));
        });
    }
    const bool isList = message["g"].isNothing() && mIsOnHisWay &&
                        number != protocolno::COMMON_ENTER_GAME &&
                        mServer.settings().manner.listsAfterTown;
    if (isList) mKept.push_back(message);
    return isList;
}

void Session::later(double seconds, std::function<void()> call) {
    mServer.later(seconds, engine::whileAlive(this, std::move(call)));
}

void Request::reply(int code, const Value& answer) const {
    from.server().send(from, messageOf(message, id, code, answer));
}

}  // namespace practice

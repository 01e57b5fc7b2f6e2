#include "practice/server/Session.h"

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

void Session::later(double seconds, std::function<void()> call) {
    mServer.later(seconds, engine::whileAlive(this, std::move(call)));
}

void Request::reply(int code, const Value& answer) const {
    from.server().send(from, messageOf(message, id, code, answer));
}

}  // namespace practice

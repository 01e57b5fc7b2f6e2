#include "src/net/Requests.h"

#include <algorithm>
#include <utility>

#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"

namespace game {

bool Requests::send(int number, const engine::Value& payload, Answer answer) {
    Pending& pending = mPending[number];
    const bool isSent = engine::the<GnetMgr>().send(number, payload,
                                                    engine::callback<&Pending::onAnswer>(&pending));
    if (isSent) pending.answer = std::move(answer);
    return isSent;
}

bool Requests::sendAndFollow(int number, const engine::Value& payload, Answer follow,
                             Answer answered) {
    return send(number, payload, [follow, answered](const engine::Value& answer) {
        if (msgno::isSuccess(whole(answer["r"]))) follow(answer["p"]);
        answered(answer);
    });
}

Requests::Pending::~Pending() {
    if (engine::Services::has<GnetMgr>()) engine::the<GnetMgr>().unregWithObj(this);
}

void Requests::Pending::onAnswer(const engine::Value& message) {
    // Taken out first: it may ask again, or end whoever asked.
    if (const Answer taken = std::exchange(answer, {})) taken(message);
}

bool Requests::isWaiting() const {
    return std::ranges::any_of(mPending, [](const auto& request) {
        return engine::the<GnetMgr>().isWaiting(&request.second);
    });
}

}  // namespace game

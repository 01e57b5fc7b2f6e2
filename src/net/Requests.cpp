/*
 * Each request that goes out has a `Pending` of its own, by which `GnetMgr` tells callbacks apart,
 * so two with different payloads can be open together. The ways to send differ mainly in which
 * open request counts as the same; `sendUnless` does the rest. An answered entry loses its handler
 * and stays in the list until a later send or `clear` removes it.
 */
#include "src/net/Requests.h"

#include <algorithm>
#include <utility>

#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/results.h"

namespace game {

struct Requests::Pending : engine::Owner {
    Pending(Requests& asked, int message, engine::Value sent, Answer heard)
        : number(message), payload(std::move(sent)), answer(std::move(heard)), requests(asked) {}
    Pending(const Pending&) = delete;
    /// `isWaiting` knows it by its address, which the next one may get.
    ~Pending() override {
        // `GnetMgr` may have ended first; then there is nothing left to unregister from.
        if (engine::Services::has<GnetMgr>()) engine::the<GnetMgr>().unregWithObj(this);
    }

    void onAnswer(const engine::Value& message) {
        // A refusal or an empty success brings no values, so earlier requests keep their handlers.
        const bool isNews = msgno::isSuccess(whole(message["r"])) && message["p"].size() > 0;
        if (isNews) requests.silenceBefore(*this);
        // Taken out first: it may ask again, or end whoever asked.
        const Answer taken = isUnanswered(message) ? answer : std::exchange(answer, {});
        // The call may destroy this object, so the handler runs from a local variable and no
        // member is touched afterwards.
        if (taken) taken(message);
    }
    bool isWaiting() const { return engine::the<GnetMgr>().isWaiting(this); }

    const int number;
    const engine::Value payload;
    Answer answer;
    Requests& requests;
};

// The list is in the order of sending, so the walk ends at the answered one and later requests are
// still heard. If the first of two equal requests was given up and the second brings values, the
// first falls silent.
void Requests::silenceBefore(const Pending& answered) {
    for (const auto& one : mPending) {
        if (one.get() == &answered) return;
        if (one->number == answered.number && one->payload == answered.payload) one->answer = {};
    }
}

bool Requests::send(int number, const engine::Value& payload, Answer answer) {
    const auto isSame = [&](const Pending& one) {
        return one.number == number && one.payload == payload;
    };
    return sendUnless(isSame, number, payload, std::move(answer));
}

bool Requests::sendAlone(int number, const engine::Value& payload, Answer answer) {
    if (engine::the<GnetMgr>().isTooEarlyFor(number)) return false;
    return sendUnless([number](const Pending& one) { return one.number == number; }, number,
                      payload, std::move(answer));
}

// Every entry counts as the same, so any open one blocks.
bool Requests::sendOnly(int number, const engine::Value& payload, Answer answer) {
    return sendUnless([](const Pending&) { return true; }, number, payload, std::move(answer));
}

bool Requests::sendUnless(const IsSame& isSame, int number, const engine::Value& payload,
                          Answer answer) {
    // Entries without a handler have been answered or silenced.
    std::erase_if(mPending, [](const auto& one) { return !one->answer; });
    const auto same = std::ranges::find_if(
        mPending, [&](const auto& one) { return isSame(*one) && one->isWaiting(); });
    // Sending with the callback of the open request makes the line refuse it, and the new `answer`
    // is not stored.
    const auto pending = same != mPending.end()
                             ? *same
                             : std::make_shared<Pending>(*this, number, payload, std::move(answer));
    // The line refuses one that it is still to answer, and tells the player to wait.
    if (!engine::the<GnetMgr>().send(number, payload,
                                     engine::callback<&Pending::onAnswer>(pending.get())))
        return false;
    mPending.push_back(pending);
    return true;
}

bool Requests::sendAndFollow(int number, const engine::Value& payload, Answer follow,
                             Answer answered) {
    return send(number, payload, [follow, answered](const engine::Value& answer) {
        if (msgno::isSuccess(whole(answer["r"]))) follow(answer["p"]);
        answered(answer);
    });
}

// Each missing answer starts a new request with the same handler. The first real answer, even a
// refusal, ends the chain.
void Requests::fetch(int number, const engine::Value& payload, Answer answer) {
    send(number, payload, [=, this](const engine::Value& message) {
        if (!isUnanswered(message)) return answer(message);
        // One that comes after all would be shown twice.
        std::erase_if(mPending, [&](const auto& one) {
            return one->number == number && one->payload == payload;
        });
        fetch(number, payload, answer);
    });
}

// A request that was given up may still be in the list, but does not count.
bool Requests::isWaiting() const {
    return std::ranges::any_of(mPending, &Pending::isWaiting);
}

bool Requests::isWaiting(int number) const {
    return std::ranges::any_of(
        mPending, [number](const auto& one) { return one->number == number && one->isWaiting(); });
}

}  // namespace game

#include "tests/journey/Mischief.h"

#include <iostream>

#include "engine/data/Json.h"

namespace journey {

using engine::Value;

Mischief::Mischief(practice::Server& server, std::uint64_t seed) : mServer(server) {
    mChance.seed(seed);
    server.setCourier([this](const Value& message) { return carry(message); });
}

Mischief::~Mischief() {
    mServer.setCourier({});
}

std::vector<practice::Server::Delivery> Mischief::carry(const Value& message) {
    if (mChance.whole(1, 100) > mShare) return {{message}};
    const double delay = std::pow(mChance.real(), 3) * 15;
    Value changed = message;
    switch (mChance.whole(1, 6)) {
        case 1: note("late", message); return {{message, delay}};
        case 2: note("twice", message); return {{message}, {message, delay}};
        case 3: note("never", message); return {};
        case 4:
            note("refused", message);
            return {{changed.set("r", game::msgno::FAILED).set("p", {})}};
        default: note("spoilt", changed.set("p", spoilt(message["p"]))); return {{changed}};
    }
}

Value Mischief::spoilt(Value value) {
    static const std::vector<Value> Rubbish = {
        {},   0,     -1,   7,  0.5,     2147483647,     -2147483648LL,
        1e15, 1e300, true, "", "../%s", Value::table(), Value::list({1, "x", Value::table()})};
    if (value.size() == 0 || mChance.whole(1, 8) == 1) {
        return Rubbish[mChance.whole(0, std::ssize(Rubbish) - 1)];
    }
    const auto [key, part] = value.entries()[mChance.whole(0, value.size() - 1)];
    return value.set(key, spoilt(part));
}

void Mischief::note(const std::string& trick, const Value& message) {
    constexpr std::size_t Kept = 16;
    constexpr std::size_t Longest = 300;
    ++mTricks;
    mLast.push_back(trick + ": " + game::protocolno::nameOf(game::whole(message["m"])) + " " +
                    engine::writeJson(message["p"]).substr(0, Longest) + "\n");
    if (std::getenv("DIARY") != nullptr) std::cout << mLast.back() << std::flush;
    if (mLast.size() > Kept) mLast.pop_front();
}

std::string Mischief::lastTricks() const {
    std::string lines;
    for (const std::string& line : mLast) lines += line;
    return lines;
}

}  // namespace journey

/*
 * Hooks into the server as its courier and decides for each message what is delivered, and when.
 * An untouched message passes as it is; otherwise one draw picks the trick, and spoilt or
 * otherwise alter a copy of its contents. All chance comes from the one seeded source, so the same
 * seed and the same messages give the same tricks. The latest tricks are kept as text for whoever
 * looks into a failure.
 */
#include "tests/journey/Mischief.h"

#include <cmath>
#include <iostream>
#include <utility>

#include "engine/data/Json.h"

namespace journey {

using engine::Value;

namespace {

/// Whatever is keyed by numbers, be they places or ids.
void collectLists(Value& value, std::vector<Value*>& lists) {
    // The last key stands for all of them: keys 1, 2, 3 make a list, names do not. The pointers
    // lead into the message itself, so that the caller can change a list in place.
    const std::vector<Value::Entry> entries = value.entries();
    if (!entries.empty() && entries.back().first.whole() > 0) lists.push_back(&value);
    for (const auto& [key, part] : entries) {
        if (part.isTable()) collectLists(value.at(key), lists);
    }
}

}  // namespace

Mischief::Mischief(practice::Server& server, std::uint64_t seed) : mServer(server) {
    mChance.seed(seed);
    // The courier refers to this object, so the destructor has to take it off, and the server must
    // outlive both.
    server.setCourier([this](const Value& message) { return carry(message); });
}

Mischief::~Mischief() {
    mServer.setCourier({});
}

std::vector<practice::Server::Delivery> Mischief::carry(const Value& message) {
    // Remembered before any trick and even when none is played, so an earlier message is always a
    // genuine one.
    const Value earlier = std::exchange(mEarlier[message["m"].whole()], message);
    // The draw starts at 1, so a share of 0 touches nothing and 100 touches everything.
    if (mChance.whole(1, 100) > mShare) return {{message}};
    // The cube favours short delays: a draw of 0.5 gives about 1.9, and 0.9 gives about 10.9.
    const double delay = std::pow(mChance.real(), 3) * 15;
    Value changed = message;
    // The draws 8 to 11 all fall to the default, so a changed list is the most frequent trick.
    switch (mChance.whole(1, 11)) {
        case 1: note("late", message); return {{message, delay}};
        case 2: note("twice", message); return {{message}, {message, delay}};
        case 3: note("never", message); return {};
        case 4:
            note("refused", message);
            return {{changed.set("r", game::msgno::FAILED).set("p", {})}};
        case 5:
            if (earlier.isNothing()) return {{message}};
            note("and an earlier one", earlier);
            return {{message}, {earlier, delay}};
        case 6:
        case 7: break;
        default:
            changed.set("p", otherwise(message["p"]));
            // Without a list, or with one that came out the same, the message is spoilt instead,
            // so that the draw is not wasted.
            if (changed == message) break;
            note("otherwise", changed);
            return {{changed}};
    }
    note("spoilt", changed.set("p", spoilt(message["p"])));
    return {{changed}};
}

Value Mischief::spoilt(Value value) {
    static const std::vector<Value> Rubbish = {
        {},   0,     -1,   7,  0.5,     2147483647,     -2147483648LL,
        1e15, 1e300, true, "", "../%s", Value::table(), Value::list({1, "x", Value::table()})};
    // Goes down one random part at a time and replaces a single value on the way. What has no
    // parts is replaced at once, which ends the descent; a table may be replaced whole at any
    // depth.
    if (value.size() == 0 || mChance.whole(1, 8) == 1) {
        return Rubbish[below(Rubbish.size())];
    }
    const auto [key, part] = value.entries()[below(value.size())];
    return value.set(key, spoilt(part));
}

// Needs a count of at least 1, as the highest draw is one less than the count.
std::size_t Mischief::below(std::size_t count) {
    return static_cast<std::size_t>(mChance.whole(0, static_cast<std::int64_t>(count) - 1));
}

Value Mischief::otherwise(Value value) {
    std::vector<Value*> lists;
    collectLists(value, lists);
    if (lists.empty()) return value;
    // Refers into the parameter, which is a copy, so the message of the caller stays as it was.
    Value& list = *lists[below(lists.size())];
    const std::vector<Value::Entry> entries = list.entries();
    const std::size_t some = below(entries.size());
    switch (mChance.whole(1, 3)) {
        case 1:
            // Cuts off everything from the drawn place on; a draw of 0 empties the list.
            for (std::size_t i = some; i < entries.size(); ++i) list.set(entries[i].first, {});
            break;
        case 2: list.append(entries[some].second); break;
        default:
            for (std::size_t i = 0; i < entries.size(); ++i) {
                // The keys stay and the values move round: a, b, c with a draw of 1 becomes b, c,
                // a. A draw of 0 changes nothing, which carry notices.
                list.set(entries[i].first, entries[(i + some) % entries.size()].second);
            }
    }
    return value;
}

void Mischief::note(const std::string& trick, const Value& message) {
    constexpr std::size_t Kept = 16;
    constexpr std::size_t Longest = 300;
    ++mTricks;
    mLast.push_back(trick + ": " + game::protocolno::nameOf(game::whole(message["m"])) + " " +
                    engine::writeJson(message["p"]).substr(0, Longest) + "\n");
    if (std::getenv("DIARY") != nullptr) std::cout << mLast.back() << std::flush;
    // The line is printed before the oldest is dropped; the count of tricks goes on regardless.
    if (mLast.size() > Kept) mLast.pop_front();
}

std::string Mischief::lastTricks() const {
    std::string lines;
    for (const std::string& line : mLast) lines += line;
    return lines;
}

}  // namespace journey

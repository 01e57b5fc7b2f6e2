/*
 * Turns the back office's answers into plain structs. Both readers go through bodyOf, which gives
 * an empty Value for a failed or unreadable answer; that ends as an empty list or as a code that
 * was not exchanged.
 */
#include "src/ui/activities/ActivityList.h"

#include <algorithm>

#include "engine/data/Json.h"
#include "src/base/NumberHelpers.h"

namespace game {

using namespace engine;

namespace {

Value bodyOf(const HttpAnswer& answer) {
    return answer.isGood() ? readJson(answer.body).value_or(Value()) : Value();
}

}  // namespace

std::vector<ActivityListEntry> ActivityListEntry::allOf(const HttpAnswer& answer) {
    const Value list = bodyOf(answer);
    if (list["ok"] != Value("true")) return {};
    std::vector<ActivityListEntry> entries;
    for (const auto& [place, record] : list["result"].entries()) {
        // An entry without an index gets the largest number and so sorts last.
        entries.push_back({.index = whole(record["index"], LargestWhole),
                           .actType = whole(record["actType"]),
                           .actId = whole(record["actId"]),
                           .title = record["title"].text(),
                           .record = record});
    }
    // Stable, so that entries with the same index keep the order in which they came.
    std::ranges::stable_sort(entries, {}, &ActivityListEntry::index);
    return entries;
}

ExchangeCodeReply ExchangeCodeReply::of(const HttpAnswer& answer) {
    const Value body = bodyOf(answer);
    ExchangeCodeReply reply{body["status"] == Value("7"), body["content"].text()};
    // The fallback depends on the outcome, so a request that failed outright still tells the
    // player to try again later.
    if (reply.content.empty()) {
        reply.content = reply.isExchanged ? "兑换成功" : "暂时无法兑换，请稍后再试";
    }
    return reply;
}

}  // namespace game

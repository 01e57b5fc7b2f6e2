#pragma once

#include <string>
#include <vector>

#include "engine/data/Value.h"
#include "engine/net/HttpClient.h"

namespace game {

// What the back office answers to the activity centre. An answer that has failed or can't be read
// is one that says nothing.

struct ActivityListEntry {
    /// The values of `actType`.
    enum Kind { Notice = 1, Table = 2, Code = 3 };

    /// Orders the list.
    int index = 0;
    int actType = 0;
    /// A key of `TB_activity`; 0 as a rule for the other kinds.
    int actId = 0;
    /// On the button of those other kinds.
    std::string title;
    /// As it came, for the texts and awards of a notice.
    engine::Value record;

    /// By their index, those without one last.
    static std::vector<ActivityListEntry> allOf(const engine::HttpAnswer& answer);
};

struct ExchangeCodeReply {
    bool isExchanged = false;
    /// What the player is told; never empty.
    std::string content;

    static ExchangeCodeReply of(const engine::HttpAnswer& answer);
};

}  // namespace game

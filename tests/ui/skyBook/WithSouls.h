/*
 * Builds one table of souls, stores it as the server's truth and pushes it to the client as a list
 * answer, so that both sides agree before a test spends any. Counts are then read back from the
 * client's cache.
 */
#pragma once

#include "src/state/growth/CacheBaiYao.h"
#include "tests/ui/smithy/AtTheSmithy.h"

namespace game {

/// A ready-made hero whose souls a test lays out too.
class WithSouls : public AtTheSmithy {
protected:
    static constexpr int Bearer = 12010001;
    static constexpr int Fox = 12010002;
    static constexpr int Drowned = 12010003;
    /// What `Knife20` becomes.
    static constexpr int Cleaver = 15091001;

    /// Just these.
    void own(const std::map<int, int>& souls) {
        Value owned = Value::table();
        for (const auto& [soul, count] : souls) owned.set(soul, count);
        setTruth("souls", Value::table({{"owned", owned}}));
        push(protocolno::SOUL_QUERY_LIST, Value::table({{"data", owned}}), msgno::SOUL_LIST_SUC);
    }

    static int soulsOf(int soul) { return engine::the<CacheBaiYao>().getBaiYaoCountById(soul); }
    static engine::Color colorOf(const std::string& name) {
        // Throws if the part is not a Text.
        return dynamic_cast<const engine::Text&>(part(name)).textColor();
    }
};

}  // namespace game

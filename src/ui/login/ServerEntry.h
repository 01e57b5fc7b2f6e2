#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Value.h"

namespace game {

/// One game server, as the back office lists it and as the last choice is stored.
struct ServerEntry {
    int id = 0;
    std::string name;
    std::string ip;
    int port = 0;
    /// The whole record: fields that the client does not know travel with it.
    engine::Value record{};

    /// None when `record` has no address to connect to.
    static std::optional<ServerEntry> read(const engine::Value& record);

    /// The back office's list, by id; nothing when `answer` is none.
    static std::optional<std::vector<ServerEntry>> readList(const std::string& answer);
    /// The one with this one's id, which may have moved since; this one where the list has none.
    ServerEntry asIn(const std::vector<ServerEntry>& list) const;

    /// The server chosen last on this device.
    static std::optional<ServerEntry> loadLast();
    static void storeLast(const ServerEntry& entry);
};

}  // namespace game

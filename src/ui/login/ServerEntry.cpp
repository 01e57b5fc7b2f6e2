/*
 * Turns JSON into server entries, for the downloaded list as for the one stored locally, and both
 * pass through read, which rejects a record without a usable address. The raw record is kept in
 * the entry because storeLast writes that, not the fields, and loadLast reads it back.
 */
#include "src/ui/login/ServerEntry.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/file/Storage.h"
#include "src/base/NumberHelpers.h"
#include "src/base/config.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* StorageKey = "lastLogin";
/// Those before it are for testers.
constexpr int FirstRealServer = 10002;

}  // namespace

std::optional<ServerEntry> ServerEntry::read(const Value& record) {
    ServerEntry entry{whole(record["id"]), record["name"].text(), record["ip"].text(),
                      whole(record["port"]), record};
    if (entry.ip.empty() || entry.port <= 0 || entry.port > 65535) return {};
    return entry;
}

std::optional<std::vector<ServerEntry>> ServerEntry::readList(const std::string& answer) {
    const auto records = readJson(answer);
    // An answer that is no table gives nothing; a table whose records are all left out gives an
    // empty list. The server list screen shows its failure notice for the first alone.
    if (!records || !records->isTable()) return {};
    std::vector<ServerEntry> list;
    for (const auto& [key, record] : records->entries()) {
        // The table's key decides here, not the record's id: without test servers, 10001 is left
        // out and 10002 stays.
        if (key.whole() < FirstRealServer && !the<Config>().CONFIG_TEST_SERVER) continue;
        if (const auto entry = read(record)) list.push_back(*entry);
    }
    std::ranges::stable_sort(list, {}, &ServerEntry::id);
    return list;
}

ServerEntry ServerEntry::asIn(const std::vector<ServerEntry>& list) const {
    const auto found = std::ranges::find(list, id, &ServerEntry::id);
    return found == list.end() ? *this : *found;
}

std::optional<ServerEntry> ServerEntry::loadLast() {
    const auto stored = readJson(the<Storage>().text(StorageKey));
    return stored ? read(*stored) : std::nullopt;
}

void ServerEntry::storeLast(const ServerEntry& entry) {
    the<Storage>().set(StorageKey, writeJson(entry.record));
    the<Storage>().flush();
}

}  // namespace game

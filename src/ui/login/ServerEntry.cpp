#include "src/ui/login/ServerEntry.h"

#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/file/Storage.h"
#include "src/base/NumberHelpers.h"

namespace game {

using namespace engine;

namespace {

constexpr const char* StorageKey = "lastLogin";

}  // namespace

std::optional<ServerEntry> ServerEntry::read(const Value& record) {
    ServerEntry entry{whole(record["id"]), record["name"].text(), record["ip"].text(),
                      whole(record["port"]), record};
    if (entry.ip.empty() || entry.port <= 0 || entry.port > 65535) return {};
    return entry;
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

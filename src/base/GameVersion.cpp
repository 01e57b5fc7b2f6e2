/*
 * Reads the version that AssetUpdater has on record; if there is none, the getter itself stores
 * the delivered one under the updater's key and flushes it.
 */
#include "src/base/GameVersion.h"

#include "engine/base/Services.h"
#include "engine/file/Storage.h"
#include "engine/net/AssetUpdater.h"

namespace game {

using namespace engine;

std::string GameVersion::GetCurrentVersion() {
    const std::string stored = AssetUpdater::version();
    if (!stored.empty()) return stored;
    SetCurrentVersion(CURRENT_VERSION);
    return CURRENT_VERSION;
}

void GameVersion::SetCurrentVersion(const std::string& version) {
    the<Storage>().set(AssetUpdater::VersionKey, version);
    the<Storage>().flush();
}

}  // namespace game

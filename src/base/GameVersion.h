#pragma once

#include <string>

namespace game {

/// The version that the resources on this device stand at.
class GameVersion {
public:
    /// What this program was delivered with.
    static constexpr char CURRENT_VERSION[] = "1.3.36154";

    /// The recorded version; the delivered one is recorded when there is none yet.
    static std::string GetCurrentVersion();
    static void SetCurrentVersion(const std::string& version);
};

}  // namespace game

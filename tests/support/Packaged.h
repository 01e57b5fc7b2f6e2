#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "engine/armature/ArmatureData.h"
#include "engine/file/Files.h"
#include "src/tables/Tables.h"

// The game's own tables and figures, read once for all tests of a process, for most of a test's time
// would go into reading them. They never change.

inline std::shared_ptr<const game::Tables> packagedTables() {
    static const auto tables = std::make_shared<const game::Tables>(engine::Files(PACKAGE_FOLDER));
    return tables;
}

class PackagedFigures : public engine::FigureReader {
public:
    using Figures = std::vector<std::shared_ptr<const engine::ArmatureData>>;
    /// A test may have a file of its own below the same path.
    Figures read(std::string_view content, std::string_view path) override {
        static std::mutex guard;
        static std::map<std::pair<std::string, std::size_t>, Figures> known;
        const std::pair key(std::string(path), std::hash<std::string_view>()(content));
        {
            const std::lock_guard lock(guard);
            if (const auto found = known.find(key); found != known.end()) return found->second;
        }
        Figures figures = FigureReader::read(content, path);
        const std::lock_guard lock(guard);
        return known[key] = std::move(figures);
    }
};

/// For the client, in place of what it would read. A test with rows of its own reads them into this
/// copy of the tables.
inline void providePackaged() {
    engine::Services::provide(std::make_unique<game::Tables>(*packagedTables()));
    engine::Services::provide<engine::FigureReader>(std::make_unique<PackagedFigures>());
}

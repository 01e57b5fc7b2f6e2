#pragma once

#include <memory>

#include "engine/file/Files.h"
#include "src/tables/Tables.h"

/// The game's own tables, read once for all tests of a process, for most of a test's time would go
/// into reading them. They never change; a test with rows of its own reads them into a copy.
inline std::shared_ptr<const game::Tables> packagedTables() {
    static const auto tables = std::make_shared<const game::Tables>(engine::Files(PACKAGE_FOLDER));
    return tables;
}

/// The same for the client, in place of those that it would read.
inline void providePackagedTables() {
    engine::Services::provide(std::make_unique<game::Tables>(*packagedTables()));
}

/*
 * Carries tables between JSON and the text form of TableText. convertJsonToTable reads through the
 * engine's Files service, while the others take plain file system paths.
 */
#include "src/base/TableFiles.h"

#include <fstream>

#include "engine/base/Errors.h"
#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/file/Files.h"
#include "src/base/StringHelpers.h"
#include "src/base/TableText.h"

namespace game {

namespace fs = std::filesystem;

std::vector<std::string> dir(const fs::path& folder, DirKind kind) {
    std::vector<std::string> names;
    for (const auto& entry : fs::directory_iterator(folder)) {
        // is_directory() follows links, so a link to a folder counts as a folder; whatever is no
        // folder counts as a file.
        if (kind == DIR_ALL || entry.is_directory() == (kind == DIR_DIRECTIORY)) {
            names.push_back(entry.path().filename());
        }
    }
    return names;
}

engine::Value convertJsonToTable(const std::string& path) {
    return engine::readJson(engine::the<engine::Files>().read(path)).value_or(engine::Value());
}

void encodeATableToJsonAndSaveToPath(const engine::Value& value, const fs::path& path) {
    std::ofstream(path, std::ios::binary) << engine::writeJson(value);
}

void replaceAllJsonToTableString(const fs::path& folder) {
    // The names are gathered before the first file is written, so the new ones do not turn up in
    // the walk.
    for (const std::string& name : dir(folder)) {
        // Upper and lower case differ here: "a.JSON" is passed over.
        if (getExtension(name) != "json") continue;
        const auto table = engine::readJson(engine::readWhole(folder / name));
        engine::check(table.has_value(), name + " is no JSON");
        const fs::path target = folder / (stripExtension(name) + ".table");
        engine::check(engine::writeWhole(target, convertTableToString(*table)),
                      "cannot write " + target.string());
    }
}

}  // namespace game

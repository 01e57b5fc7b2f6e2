#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/data/Value.h"

namespace game {

/// Tables in files, for the tools that prepare them on a desktop.

enum DirKind { DIR_ALL = 0, DIR_FILE = 1, DIR_DIRECTIORY = 2 };
/// The names in a folder, hidden ones included.
std::vector<std::string> dir(const std::filesystem::path& folder, DirKind kind = DIR_ALL);

/// A JSON resource as a table; nothing for a missing or broken file.
engine::Value convertJsonToTable(const std::string& path);
/// Does nothing when the file cannot be written.
void encodeATableToJsonAndSaveToPath(const engine::Value& value, const std::filesystem::path& path);
/// Writes each JSON file of the folder as table text beside it, under the extension "table".
void replaceAllJsonToTableString(const std::filesystem::path& folder);

}  // namespace game

#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/file/Files.h"
#include "practice/server/BackOffice.h"

namespace practice {

namespace {

namespace fs = std::filesystem;

/// In a fixed order, so that the same folder gives the same archive.
std::vector<fs::path> filesBelow(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file() && !entry.is_symlink()) files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

void pack(const fs::path& folder, const fs::path& into) {
    zip_t* const archive = zip_open(into.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    engine::check(archive != nullptr, "cannot write " + into.string());
    bool isWhole = true;
    for (const fs::path& file : filesBelow(folder)) {
        const std::string name = fs::relative(file, folder).generic_string();
        zip_source_t* const content = zip_source_file(archive, file.c_str(), 0, 0);
        if (zip_file_add(archive, name.c_str(), content, ZIP_FL_ENC_UTF_8) < 0) {
            zip_source_free(content);
            isWhole = false;
        }
    }
    if (!isWhole || zip_close(archive) != 0) {
        zip_discard(archive);
        throw engine::Error("cannot pack " + folder.string());
    }
}

}  // namespace

Package packFolder(const fs::path& folder) {
    engine::check(fs::is_directory(folder), folder.string() + " is no folder");
    const fs::path file =
        fs::temp_directory_path() / ("practice-package-" + std::to_string(getpid()));
    pack(folder, file);
    // A path may end in a slash, or be a mere dot.
    const fs::path whole = fs::absolute(folder / "").lexically_normal();
    Package package{whole.parent_path().filename(), engine::readWhole(file)};
    fs::remove(file);
    return package;
}

}  // namespace practice

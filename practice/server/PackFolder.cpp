/*
 * Turns a folder into a zip archive in memory, with the folder's name as its version. The name and
 * the files are checked first, so a refused folder leaves no temporary file; then the archive is
 * written to the temporary folder, read back and removed.
 */
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/file/Files.h"
#include "engine/net/AssetUpdater.h"
#include "engine/net/Package.h"
#include "practice/server/BackOffice.h"

namespace practice {

namespace {

namespace fs = std::filesystem;

/// As they are named in the archive, and in a fixed order, so that the same folder gives the same.
std::vector<std::string> filesBelow(const fs::path& folder) {
    std::vector<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        // is_regular_file() follows links, so a link to a file has to be ruled out separately.
        if (!entry.is_regular_file() || entry.is_symlink()) continue;
        files.push_back(fs::relative(entry.path(), folder).generic_string());
    }
    std::ranges::sort(files);
    return files;
}

bool isResource(const std::string& name) {
    return name.starts_with("res/") || name.starts_with("data/");
}

void pack(const fs::path& folder, const std::vector<std::string>& files, const fs::path& into) {
    zip_t* const archive = zip_open(into.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    engine::check(archive != nullptr, "cannot write " + into.string());
    bool isWhole = true;
    for (const std::string& name : files) {
        zip_source_t* const content = zip_source_file(archive, (folder / name).c_str(), 0, 0);
        // The archive owns the source once it is added; after a failure it still belongs to the
        // caller, who must free it.
        if (zip_file_add(archive, name.c_str(), content, ZIP_FL_ENC_UTF_8) < 0) {
            zip_source_free(content);
            isWhole = false;
        }
    }
    // libzip reads the files and writes the archive only in zip_close(). When that fails the
    // archive stays open, so it is discarded in both cases.
    if (!isWhole || zip_close(archive) != 0) {
        zip_discard(archive);
        throw engine::Error("cannot pack " + folder.string());
    }
}

}  // namespace

Package packFolder(const fs::path& folder) {
    engine::check(fs::is_directory(folder), folder.string() + " is no folder");
    // A path may end in a slash, or be a mere dot.
    const fs::path whole = fs::absolute(folder / "").lexically_normal();
    // The added slash makes the folder itself the parent path: "updates/1.2" and "updates/1.2/"
    // both give "1.2", and so does "." inside that folder.
    const std::string version = whole.parent_path().filename();
    engine::check(engine::AssetUpdater::isVersion(version),
                  "the name of " + folder.string() +
                      R"( is no version, which is made of letters, digits, ".", "-" and "_")");
    const std::vector<std::string> files = filesBelow(folder);
    // One such file is enough; others may lie beside it.
    engine::check(std::ranges::any_of(files, isResource),
                  folder.string() + " has no file below res/ or data/");
    for (const std::string& name : files) {
        engine::check(engine::isPackageEntry(name),
                      "clients refuse the file name " + (folder / name).string());
    }
    const fs::path file =
        fs::temp_directory_path() / ("practice-package-" + std::to_string(getpid()));
    pack(folder, files, file);
    Package package{version, engine::readWhole(file)};
    fs::remove(file);
    return package;
}

}  // namespace practice

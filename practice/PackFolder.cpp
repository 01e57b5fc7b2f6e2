/*
 * Packs a folder into a zip archive in memory with libzip and returns its bytes. The archive is
 * written into a growing buffer, which has to outlive the closing of the archive because the
 * result is read back from it.
 */
#include <zip.h>

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/base/Errors.h"
#include "practice/BackOffice.h"

namespace practice {

namespace {

namespace fs = std::filesystem;

struct FreeSource {
    void operator()(zip_source_t* source) const { zip_source_free(source); }
};
using Source = std::unique_ptr<zip_source_t, FreeSource>;

/// In a fixed order, so that the same folder gives the same archive.
std::vector<fs::path> filesBelow(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        // A link to a file also counts as a regular file, so links are ruled out separately.
        if (entry.is_regular_file() && !entry.is_symlink()) files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

std::string contentOf(zip_source_t* source) {
    zip_stat_t about{};
    engine::check(zip_source_stat(source, &about) == 0 && zip_source_open(source) == 0,
                  "cannot read the archive back");
    std::string content(about.size, '\0');
    const zip_int64_t count = zip_source_read(source, content.data(), content.size());
    zip_source_close(source);
    engine::check(count == static_cast<zip_int64_t>(content.size()), "the archive is cut short");
    return content;
}

}  // namespace

std::string packFolder(const fs::path& folder) {
    engine::check(fs::is_directory(folder), folder.string() + " is no folder");
    zip_error_t error;
    zip_error_init(&error);
    const Source source(zip_source_buffer_create(nullptr, 0, 0, &error));
    // The archive owns the source only if opening succeeds; after a failure the smart pointer
    // still frees it.
    zip_t* const archive = zip_open_from_source(source.get(), ZIP_TRUNCATE, &error);
    engine::check(archive != nullptr, "cannot make an archive");
    // The archive gives its source back when it closes; this keeps it for us.
    zip_source_keep(source.get());
    for (const fs::path& file : filesBelow(folder)) {
        // Names are relative to the folder and use forward slashes, such as "pictures/a.png".
        const std::string name = fs::relative(file, folder).generic_string();
        zip_source_t* const content = zip_source_file(archive, file.c_str(), 0, 0);
        if (zip_file_add(archive, name.c_str(), content, ZIP_FL_ENC_UTF_8) < 0) {
            // Adding a file hands its source to the archive only on success, so here it must be
            // freed by hand.
            zip_source_free(content);
            zip_discard(archive);
            throw engine::Error("cannot pack " + file.string());
        }
    }
    // The files are read and compressed only now, so one that can't be read may fail here. A
    // failed close leaves the archive open, and it has to be discarded.
    if (zip_close(archive) != 0) {
        zip_discard(archive);
        throw engine::Error("cannot pack " + folder.string());
    }
    return contentOf(source.get());
}

}  // namespace practice

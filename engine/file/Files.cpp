/*
 * Turns relative resource paths into files of the download folder or the package, and reads and
 * writes whole files. `read`, `isDownloaded` and `fallBack` go through `find`, so they agree on
 * which file counts. `fallBack` notes a path whose downloaded file `find` then passes over, until
 * `renew` forgets all such paths. The notes are shared between threads and guarded by a mutex.
 */
#include "engine/file/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <mutex>
#include <set>

#include "engine/base/Log.h"

namespace engine {
namespace {

constexpr char DownloadFolder[] = "download";
constexpr std::streamoff LargestFile = 256 << 20;

// One call may take fewer bytes than it is offered, so the rest is offered again until nothing is
// left.
bool writeAll(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = ::write(file, content.data(), content.size());
        if (written < 0) return false;
        content.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

}  // namespace

/// Files are also read in the background.
struct Files::GivenWay {
    std::mutex mutex;
    // `std::less<>` allows a lookup by string_view without making a string.
    std::set<std::string, std::less<>> paths;
};

Files::Files(std::filesystem::path package, std::filesystem::path writable)
    : mPackage(std::move(package)),
      mWritable(std::move(writable)),
      mGivenWay(std::make_shared<GivenWay>()) {}

std::filesystem::path Files::find(std::string_view path) const {
    if (!isSafe(path)) {
        log::complain("refused path: " + std::string(path));
        return {};
    }
    if (log::isDebug()) log::debug("looks for " + std::string(path));
    std::error_code ignored;
    std::filesystem::path file = mWritable / DownloadFolder / path;
    // With no writable folder, `file` would be relative to the working directory, hence the first
    // test. The error code keeps a failing lookup from throwing; it then counts as no file.
    if (!mWritable.empty() && std::filesystem::is_regular_file(file, ignored) &&
        !hasGivenWay(path)) {
        return file;
    }
    file = mPackage / path;
    if (std::filesystem::is_regular_file(file, ignored)) return file;
    return {};
}

std::string Files::read(std::string_view path) const {
    const std::filesystem::path found = find(path);
    return found.empty() ? std::string() : readWhole(found);
}

std::string Files::readPackaged(std::string_view path) const {
    return isSafe(path) ? readWhole(mPackage / path) : std::string();
}

bool Files::isDownloaded(std::string_view path) const {
    const std::filesystem::path found = find(path);
    return !found.empty() && found != mPackage / path;
}

bool Files::fallBack(std::string_view path) {
    std::error_code ignored;
    // A path that has given way no longer counts as downloaded, so a second call returns false. A
    // caller that starts over after each true, as `TextureCache::get` does, therefore comes to an
    // end.
    if (!isDownloaded(path) || !std::filesystem::is_regular_file(mPackage / path, ignored)) {
        return false;
    }
    log::complain("the downloaded " + std::string(path) +
                  " is unusable; the packaged one is taken");
    // Locked only now, because `isDownloaded` ends in `hasGivenWay`, which takes the same mutex,
    // and that one cannot be locked twice by a thread.
    const std::lock_guard lock(mGivenWay->mutex);
    mGivenWay->paths.emplace(path);
    return true;
}

void Files::renew() {
    const std::lock_guard lock(mGivenWay->mutex);
    mGivenWay->paths.clear();
}

bool Files::hasGivenWay(std::string_view path) const {
    const std::lock_guard lock(mGivenWay->mutex);
    return mGivenWay->paths.contains(path);
}

std::filesystem::path Files::createDownloadDir() const {
    const std::filesystem::path folder = mWritable / DownloadFolder;
    std::error_code failure;
    std::filesystem::create_directories(folder, failure);
    if (failure) log::complain("cannot make " + folder.string() + ": " + failure.message());
    return folder;
}

bool Files::isSafe(std::string_view path) {
    if (path.empty() || path.front() == '/' || path.find('\\') != std::string_view::npos ||
        path.find('\0') != std::string_view::npos) {
        return false;
    }
    const std::filesystem::path parts(path);
    // Whole parts are compared: "a/../b" is refused, "a..b" is not.
    return std::none_of(parts.begin(), parts.end(), [](const auto& part) { return part == ".."; });
}

std::string readWhole(const std::filesystem::path& file) {
    // Opened at the end, so that the position tells the size.
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    const std::streamoff size = stream ? std::streamoff(stream.tellg()) : -1;
    if (size < 0 || size > LargestFile) return {};
    std::string content(static_cast<std::size_t>(size), '\0');
    stream.seekg(0).read(content.data(), static_cast<std::streamsize>(content.size()));
    // A file that became shorter since it was measured fails the read and gives an empty text, not
    // one padded with zeros.
    return stream ? content : std::string();
}

bool writeWhole(const std::filesystem::path& file, std::string_view content) {
    // The same folder means the same file system, where a rename replaces the old file in one
    // step.
    std::filesystem::path beside = file;
    beside += ".new";
    const int opened = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (opened < 0) return false;
    // Without the sync a power cut could leave the new name with nothing in it.
    const bool isWritten = writeAll(opened, content) && ::fsync(opened) == 0;
    ::close(opened);
    std::error_code failure;
    // Only content that was written in full and synced may take the place of the old.
    if (isWritten) std::filesystem::rename(beside, file, failure);
    if (!isWritten || failure) {
        std::error_code ignored;
        std::filesystem::remove(beside, ignored);
        return false;
    }
    return true;
}

}  // namespace engine

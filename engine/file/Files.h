#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Finds and reads resources. A relative path such as "res/ui/UIBag.json" is looked for first in
/// the download folder, then in the package. Absolute paths and ".." are refused: ids from outside
/// become parts of paths.
class Files {
public:
    /// `package`: what came with the program. `writable`: a folder of the program's own; without
    /// one nothing is downloaded.
    explicit Files(std::filesystem::path package, std::filesystem::path writable = {});

    /// The file that is opened for `path`; empty when there is none.
    std::filesystem::path find(std::string_view path) const;
    bool exists(std::string_view path) const { return !find(path).empty(); }
    /// The whole file; empty when missing, unreadable or larger than any resource is.
    std::string read(std::string_view path) const;
    /// The file as it came with the program, whatever has been downloaded since.
    std::string readPackaged(std::string_view path) const;
    /// Whether `read` gives a downloaded file.
    bool isDownloaded(std::string_view path) const;
    /// For whoever can make no sense of a file: a downloaded one gives way to the packaged one
    /// until the next update or start. True if so, and reading once more is worth it.
    bool fallBack(std::string_view path);
    /// New files have arrived: what has given way counts again.
    void renew();

    /// The folder that downloaded resources go to, made when missing.
    std::filesystem::path createDownloadDir() const;
    const std::filesystem::path& writable() const { return mWritable; }

    /// Whether `path` stays inside the folder it is looked up in.
    static bool isSafe(std::string_view path);

private:
    struct GivenWay;

    bool hasGivenWay(std::string_view path) const;

    std::filesystem::path mPackage;
    std::filesystem::path mWritable;
    std::shared_ptr<GivenWay> mGivenWay;
};

/// The content of a file anywhere on the machine; empty when missing or unreadable.
std::string readWhole(const std::filesystem::path& file);

/// Writes beside `file` and moves it into place, so that a cut leaves the old content or the new.
/// After a false, `errno` says why.
bool writeWhole(const std::filesystem::path& file, std::string_view content);

}  // namespace engine

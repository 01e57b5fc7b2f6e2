#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

/// A folder of a test's own, empty at first, which goes with this object. Many tests run at once.
class TempFolder {
public:
    TempFolder() {
        std::string path = std::filesystem::temp_directory_path() / "test-XXXXXX";
        if (mkdtemp(path.data()) == nullptr) std::abort();
        mPath = path;
    }
    ~TempFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(mPath, ignored);
    }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    operator const std::filesystem::path&() const { return mPath; }
    std::filesystem::path operator/(const std::string& name) const { return mPath / name; }

    /// Writes a file and makes the folders it stands in.
    void write(const std::string& name, const std::string& content) const {
        std::filesystem::create_directories((mPath / name).parent_path());
        std::ofstream(mPath / name, std::ios::binary) << content;
    }

private:
    std::filesystem::path mPath;
};

#include <cstdlib>
#include <filesystem>
#include <string>

namespace {

/// Every test runs in a process of its own, many at once. This gives each of them its own folder for
/// temporary files, so that two that write the same name do not meet.
class TempFolder {
public:
    TempFolder() : mPath((std::filesystem::temp_directory_path() / "test-XXXXXX").string()) {
        if (mkdtemp(mPath.data()) == nullptr) std::abort();
        setenv("TMPDIR", mPath.c_str(), 1);
    }
    ~TempFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(mPath, ignored);
    }

private:
    std::string mPath;
};

const TempFolder folder;

}  // namespace

#include <cstdio>
#include <filesystem>

#include "engine/file/Files.h"

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size);

/// Feeds a reader with each file of a folder, for compilers and runs without a fuzzer.
int main(int count, char** words) {
    int fed = 0;
    for (const auto& seed : std::filesystem::directory_iterator(count > 1 ? words[1] : ".")) {
        std::printf("%s\n", seed.path().filename().c_str());
        std::fflush(stdout);
        const std::string content = engine::readWhole(seed.path());
        LLVMFuzzerTestOneInput(content.data(), content.size());
        ++fed;
    }
    return fed > 0 ? 0 : 1;
}

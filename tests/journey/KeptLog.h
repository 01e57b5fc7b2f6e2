#pragma once

#include <cstdio>
#include <cstdlib>
#include <string>
#include <utility>

namespace journey {

/// Keeps what is logged while it lives. What the sanitizers say still gets out.
class KeptLog {
public:
    KeptLog() : mUsual(std::exchange(stderr, open_memstream(&mText, &mLength))) {}
    ~KeptLog() {
        std::fclose(std::exchange(stderr, mUsual));
        std::free(mText);
    }
    std::string text() const {
        std::fflush(stderr);
        return mText;
    }

private:
    char* mText = nullptr;
    std::size_t mLength = 0;
    std::FILE* const mUsual;
};

}  // namespace journey

#pragma once

#include <cstdio>
#include <cstdlib>
#include <string>
#include <utility>

#include "engine/base/Log.h"

/// Takes in what is logged while it lives, debug output too unless that is left out. What the
/// sanitizers say still gets out.
class HeardLog {
public:
    enum Kind { WithDebug, WithoutDebug };

    explicit HeardLog(Kind kind = WithDebug)
        : mUsual(std::exchange(stderr, open_memstream(&mText, &mLength))) {
        if (kind == WithDebug) engine::log::setDebug(true);
    }
    ~HeardLog() {
        engine::log::setDebug(mWasDebug);
        std::fclose(std::exchange(stderr, mUsual));
        std::free(mText);
    }
    /// What was logged so far.
    std::string text() const {
        std::fflush(stderr);
        return mText;
    }

private:
    char* mText = nullptr;
    std::size_t mLength = 0;
    std::FILE* const mUsual;
    const bool mWasDebug = engine::log::isDebug();
};

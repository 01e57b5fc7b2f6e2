#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/base/Log.h"

/// Takes in all that is logged while it lives, debug output too.
class HeardLog {
public:
    HeardLog() {
        engine::log::setDebug(true);
        testing::internal::CaptureStderr();
    }
    /// What was logged so far. Asked once, at the end.
    std::string text() const {
        engine::log::setDebug(false);
        return testing::internal::GetCapturedStderr();
    }
};

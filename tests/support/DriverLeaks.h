#pragma once

#ifdef SANITIZED
#include <sanitizer/lsan_interface.h>
#endif

/// For tests that open a window: the graphics driver keeps a few bytes for itself, and while this
/// lives the sanitizers do not count what is never given back.
struct DriverLeaks {
#ifdef SANITIZED
    const __lsan::ScopedDisabler forgiving;
#endif
};

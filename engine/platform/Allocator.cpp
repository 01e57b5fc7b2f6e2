/*
 * Tells glibc's malloc to keep freed blocks for reuse and hands them back on request; elsewhere
 * both functions do nothing.
 */
#include "engine/platform/Allocator.h"

#include <malloc.h>

namespace engine {

#ifdef __GLIBC__

void keepFreedMemory() {
    constexpr int LargestKept = 8 << 20;
    mallopt(M_MMAP_THRESHOLD, LargestKept);
    mallopt(M_TRIM_THRESHOLD, 2 * LargestKept);
    mallopt(M_ARENA_MAX, 1);
}

void returnFreedMemory() {
    malloc_trim(0);
}

#else

void keepFreedMemory() {}
void returnFreedMemory() {}

#endif

}  // namespace engine

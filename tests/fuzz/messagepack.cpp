#include "engine/data/MessagePack.h"

#include <cstdlib>

#include "engine/base/Errors.h"

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    std::string packed;
    try {
        packed = engine::packMessage(engine::unpackMessage({data, size}));
    } catch (const engine::Error&) {
        return 0;
    }
    // What was read once is written as it is read again.
    if (engine::packMessage(engine::unpackMessage(packed)) != packed) std::abort();
    return 0;
}

#include "engine/data/Json.h"

#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    const auto read = engine::readJson({data, size});
    if (!read) return 0;
    const std::string written = engine::writeJson(*read);
    const auto again = engine::readJson(written);
    if (!again || engine::writeJson(*again) != written) std::abort();
    return 0;
}

#include "engine/data/Json.h"

#include <cstdlib>

static std::string rewritten(const std::string& text) {
    const auto read = engine::readJson(text);
    if (!read) std::abort();
    return engine::writeJson(*read);
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    const auto read = engine::readJson({data, size});
    if (!read) return 0;
    // A list with a gap becomes an object, whose keys stand in another order once they are texts.
    const std::string settled = rewritten(engine::writeJson(*read));
    if (rewritten(settled) != settled) std::abort();
    return 0;
}

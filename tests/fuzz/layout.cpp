#include <memory>

#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/file/Files.h"
#include "engine/layout/Layouts.h"

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    using engine::Files;
    using engine::Services;
    if (!Services::has<Files>()) Services::provide<Files>(std::make_unique<Files>("none", "none"));
    if (const auto layout = engine::readJson({data, size})) engine::buildWidgets(*layout, "fuzzed");
    return 0;
}

/*
 * Reads the bytes as JSON, builds widgets from them and draws a clone of the result. Input that
 * gives no layout or no widgets ends quietly.
 */
#include <memory>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/draw/BatchRenderer.h"
#include "engine/file/Files.h"
#include "engine/layout/LayoutBuilder.h"

// What can be built can also be copied and drawn.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    using engine::Files;
    using engine::Services;
    // The services outlast one call, so only the first input has to provide them.
    if (!Services::has<Files>()) {
        Services::provide<Files>(std::make_unique<Files>("none", "none"));
        Services::provide<engine::Clock>(std::make_unique<engine::SystemClock>());
    }
    const auto layout = engine::readJson({data, size});
    const auto built = layout ? engine::buildWidgets(*layout, "fuzzed") : nullptr;
    if (built) engine::BatchRenderer().frame(*built->clone());
    return 0;
}

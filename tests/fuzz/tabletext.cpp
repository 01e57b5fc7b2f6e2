/*
 * Reads the bytes as a table, writes it as text and reads that again, where engine::Error is
 * tolerated.
 */
#include "src/base/TableText.h"

#include "engine/base/Errors.h"

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    try {
        const std::string written =
            game::convertTableToString(game::convertStringToTable({data, size}));
        game::convertStringToTable(written);
    } catch (const engine::Error&) {
    }
    return 0;
}

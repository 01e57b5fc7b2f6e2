/*
 * Cuts a text at each "#" into coloured runs and adds them to a rich text block.
 */
#include "src/ui/common/ColouredText.h"

#include "engine/base/Parsing.h"
#include "src/base/StringHelpers.h"

namespace game {

using namespace engine;

std::vector<ColouredRun> colouredRunsOf(const std::string& text) {
    constexpr std::size_t MarkLength = 8;
    std::vector<ColouredRun> runs;
    for (std::string run : split(text, "#")) {
        // "0xffcc66先问" loses its eight leading characters and keeps the colour. If colorOf finds
        // none, the run stays whole, in the default colour.
        const auto color = run.starts_with("0x") ? colorOf(run.substr(2, 6)) : std::nullopt;
        if (color) run.erase(0, MarkLength);
        if (!run.empty()) runs.push_back({run, color.value_or(Color{})});
    }
    return runs;
}

void addColouredText(RichText& block, const std::string& text, float size) {
    for (const ColouredRun& run : colouredRunsOf(text))
        block.addText(run.text, run.color, 255, size);
}

std::shared_ptr<RichText> createRichTextByString(const std::string& text, float size) {
    const auto line = make<RichText>();
    addColouredText(*line, text, size);
    return line;
}

}  // namespace game

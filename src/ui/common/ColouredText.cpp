#include "src/ui/common/ColouredText.h"

#include <charconv>
#include <optional>

#include "src/base/StringHelpers.h"

namespace game {

using namespace engine;

namespace {

constexpr std::size_t ColourMarkLength = 8;

std::optional<Color> colourBefore(const std::string& run) {
    if (!run.starts_with("0x") || run.size() < ColourMarkLength) return std::nullopt;
    const char* end = run.data() + ColourMarkLength;
    unsigned rgb = 0;
    if (std::from_chars(run.data() + 2, end, rgb, 16).ptr != end) return std::nullopt;
    const auto part = [rgb](int shift) { return static_cast<std::uint8_t>(rgb >> shift); };
    return Color{part(16), part(8), part(0)};
}

}  // namespace

void addColouredText(RichText& block, const std::string& text, float size) {
    for (const std::string& run : split(text, "#")) {
        const std::optional<Color> colour = colourBefore(run);
        block.addText(colour ? run.substr(ColourMarkLength) : run, colour.value_or(Color{}), 255,
                      size);
    }
}

std::shared_ptr<RichText> createRichTextByString(const std::string& text, float size) {
    const auto line = make<RichText>();
    addColouredText(*line, text, size);
    return line;
}

}  // namespace game

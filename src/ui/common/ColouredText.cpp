#include "src/ui/common/ColouredText.h"

namespace game {

using namespace engine;

void addColouredText(RichText& block, const std::string& text, float size) {
    for (const MarkedPiece& run : cutMarkedText(text))
        block.addText(run.text, run.color, 255, size);
}

std::shared_ptr<RichText> createRichTextByString(const std::string& text, float size) {
    const auto line = make<RichText>();
    addColouredText(*line, text, size);
    return line;
}

}  // namespace game

/*
 * Draws a text as a row of equal cells cut from one picture, without a font. Each byte of the text
 * is turned into a cell number counted from the first character, and that number into a column and
 * a row of the picture.
 */
#include "engine/widget/DigitLabel.h"

#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"

namespace engine {

DigitLabel::DigitLabel(const std::string& text, const std::string& picture, Size cell, char first)
    : mText(text), mCell(cell), mFirst(first) {
    if (!picture.empty()) mTexture = the<TextureCache>().get(picture);
}

void DigitLabel::setText(const std::string& text) {
    mText = text;
}

// One cell for each byte, the same step that draw() takes, so size and drawing agree. An empty
// text has no height either.
Size DigitLabel::contentSize() const {
    return {mCell.width * static_cast<float>(mText.size()), mText.empty() ? 0 : mCell.height};
}

void DigitLabel::draw(Renderer& renderer) {
    // The cell size divides below, so cells under 1 are turned away first.
    if (!mTexture || mCell.width < 1 || mCell.height < 1) return;
    const int columns = static_cast<int>(mTexture->size().width / mCell.width);
    const int rows = static_cast<int>(mTexture->size().height / mCell.height);
    float x = 0;
    for (const char c : mText) {
        // Unsigned, so that bytes above 127 do not turn negative. With '0' as first and 5 columns,
        // '7' gives index 7, thus column 2 in row 1.
        const int index = static_cast<unsigned char>(c) - static_cast<unsigned char>(mFirst);
        if (index >= 0 && index < columns * rows) {
            const float column = static_cast<float>(index % columns);
            const float row = static_cast<float>(index / columns);
            renderer.picture(mTexture,
                             {column * mCell.width, row * mCell.height, mCell.width, mCell.height},
                             {x, 0, mCell.width, mCell.height});
        }
        x += mCell.width;
    }
}

void DigitLabel::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& label = static_cast<const DigitLabel&>(other);
    mText = label.mText;
    mTexture = label.mTexture;
    mCell = label.mCell;
    mFirst = label.mFirst;
}

}  // namespace engine

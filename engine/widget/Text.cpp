/*
 * Shows text that is laid out late: setters that change its shape only mark the layout as stale,
 * and block() does the work once drawing or a question about the size needs it. Colours, outline
 * and shadow are handed over at drawing, so changing them costs no new layout. mBlock matches the
 * text only while mLaidOut is true, so read it through block().
 */
#include "engine/widget/Text.h"

#include <cmath>

namespace engine {
namespace {

constexpr float SmallestFitted = 12;
constexpr float LargestFitted = 96;

}  // namespace

Text::Text(const std::string& text, float size, Face face) : mText(text) {
    mLook.fontSize = size;
    mLook.face = face;
}

void Text::setText(const std::string& text) {
    if (text == mText) return;
    mText = text;
    mLaidOut = false;
}

void Text::setFontSize(float size) {
    mLook.fontSize = size;
    mLaidOut = false;
}

void Text::setFace(Face face) {
    mLook.face = face;
    mLaidOut = false;
}

void Text::setBox(Size box) {
    mLook.box = box;
    mLaidOut = false;
}

void Text::setMaxWidth(float width) {
    if (width == mLook.maxWidth) return;
    mLook.maxWidth = width;
    mLaidOut = false;
}

void Text::setFitWidth(float width) {
    mLook.fitWidth = width;
    mLaidOut = false;
}

void Text::setAlign(HorizontalAlign horizontal, VerticalAlign vertical) {
    mLook.horizontal = horizontal;
    mLook.vertical = vertical;
    mLaidOut = false;
}

void Text::setTextColor(Color color, int opacity) {
    mLook.color = color;
    mLook.opacity = opacity;
}

void Text::setOutline(float pixels, Color color, int opacity) {
    mLook.outline = pixels;
    mLook.outlineColor = color;
    mLook.outlineOpacity = opacity;
}

void Text::setShadow(Point offset, int opacity, float blur) {
    mLook.shadowOffset = offset;
    mLook.shadowOpacity = opacity;
    mLook.shadowBlur = blur;
}

TextBlock& Text::block() const {
    if (!mLaidOut) {
        // A box width wins over the maximum width.
        const bool hasBox = mLook.box.width > 0;
        const auto layOut = [&](float size) {
            mBlock.layOut(mText, mLook.face, size, hasBox ? mLook.box.width : mLook.maxWidth,
                          mLook.horizontal, hasBox);
        };
        layOut(mLook.fontSize);
        // Text that is too wide is laid out again, one unit smaller each time. From size 20 the
        // tries are 19, 18 and so on down to 12; from size 120 the next try is 96. What is still
        // too wide at 12 stays so.
        for (float size = std::fmin(mLook.fontSize - 1, LargestFitted);
             mLook.fitWidth > 0 && mBlock.size().width > mLook.fitWidth && size >= SmallestFitted;
             --size) {
            layOut(size);
        }
        mLaidOut = true;
    }
    return mBlock;
}

// Each side falls back to the text by itself: a box of 200 by 0 around text 30 high gives 200 by
// 30.
Size Text::contentSize() const {
    const Size text = block().size();
    return {mLook.box.width > 0 ? mLook.box.width : text.width,
            mLook.box.height > 0 ? mLook.box.height : text.height};
}

void Text::draw(Renderer& renderer) {
    TextBlock& block = this->block();
    const float room = contentSize().height - block.size().height;
    const float part = shareBefore(mLook.vertical);
    const Point place{0, std::round(room * part)};
    if (mLook.shadowOpacity > 0) {
        block.draw(renderer, place + mLook.shadowOffset, {0, 0, 0}, mLook.shadowOpacity / 255.0f,
                   {mLook.outline, mLook.shadowBlur});
    }
    // A black outline as opaque as the letters is drawn in one call with them. Any other outline
    // needs its own pass, before the letters so that they lie on top.
    const bool black = mLook.outline > 0 && mLook.outlineColor == Color{0, 0, 0} &&
                       mLook.outlineOpacity == mLook.opacity;
    if (mLook.outline > 0 && !black) {
        block.draw(renderer, place, mLook.outlineColor, mLook.outlineOpacity / 255.0f,
                   {mLook.outline, 0});
    }
    block.draw(renderer, place, mLook.color, mLook.opacity / 255.0f,
               black ? GlyphEdge{mLook.outline, 0, true} : GlyphEdge{});
}

void Text::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& text = static_cast<const Text&>(other);
    mText = text.mText;
    mLook = text.mLook;
    // The block is not copied, so it must be laid out anew from the text and look taken over.
    mLaidOut = false;
}

}  // namespace engine

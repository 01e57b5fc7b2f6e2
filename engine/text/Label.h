#pragma once

#include "engine/draw/Renderer.h"
#include "engine/scene/Node.h"
#include "engine/text/Font.h"

namespace engine {

enum class HorizontalAlign { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

/// What every node that shows text answers to.
class TextNode {
public:
    virtual ~TextNode() = default;
    virtual void setText(const std::string& text) = 0;
    virtual const std::string& text() const = 0;
};

/// Text as it stands, never read as markup. Wraps inside its box when one is set, between Chinese
/// characters and inside long words as well; "\n" breaks the line. The content size is right as soon
/// as a call has returned.
class Label : public Node, public TextNode {
public:
    explicit Label(const std::string& text = "", float size = 20, Face face = Face::Text);

    void setText(const std::string& text) override;
    const std::string& text() const override { return mText; }
    void setFontSize(float size);
    float fontSize() const { return mFontSize; }
    void setFace(Face face);
    /// Width 0 never wraps; height 0 grows with the text.
    void setBox(Size box);
    void setAlign(HorizontalAlign horizontal, VerticalAlign vertical = VerticalAlign::Top);
    /// The text's own colour, on top of which the node's tint works.
    void setTextColor(Color color, int opacity = 255);
    Color textColor() const { return mTextColor; }
    void setOutline(float pixels, Color color = {0, 0, 0}, int opacity = 255);
    void setShadow(Point offset, int opacity, float blur = 0);

    Size contentSize() const override;
    void draw(Renderer& renderer) override;

private:
    void layOut() const;

    std::string mText;
    float mFontSize;
    Face mFace;
    Size mBox;
    HorizontalAlign mHorizontal = HorizontalAlign::Left;
    VerticalAlign mVertical = VerticalAlign::Top;
    Color mTextColor;
    int mTextOpacity = 255;
    float mOutline = 0;
    Color mOutlineColor{0, 0, 0};
    int mOutlineOpacity = 255;
    Point mShadowOffset;
    int mShadowOpacity = 0;
    float mShadowBlur = 0;
    struct Laid;
    mutable std::shared_ptr<const Laid> mLaid;
};

/// Digits cut from a picture whose cells follow in character order, row by row, from `first` on.
/// Characters that the picture does not hold draw nothing.
class DigitLabel : public Node, public TextNode {
public:
    DigitLabel(const std::string& text, const std::string& picture, Size cell, char first);
    void setText(const std::string& text) override;
    const std::string& text() const override { return mText; }
    void draw(Renderer& renderer) override;

private:
    std::string mText;
    std::shared_ptr<Texture> mTexture;
    Size mCell;
    char mFirst;
};

}  // namespace engine

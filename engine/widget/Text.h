#pragma once

#include "engine/text/TextBlock.h"
#include "engine/widget/Widget.h"

namespace engine {

/// What every node that shows text answers to.
class TextNode {
public:
    virtual ~TextNode() = default;
    virtual void setText(const std::string& text) = 0;
    virtual const std::string& text() const = 0;
};

/// Text as it stands, never read as markup. Wraps inside its box when one is set, between Chinese
/// characters and inside long words as well; "\n" breaks the line. The content size is right as
/// soon as a call has returned.
class Text : public Widget, public TextNode {
public:
    explicit Text(const std::string& text = "", float size = 20, Face face = Face::Text);

    void setText(const std::string& text) override;
    const std::string& text() const override { return mText; }
    std::string shownText() const override { return mText; }
    void setFontSize(float size);
    float fontSize() const { return mLook.fontSize; }
    void setFace(Face face);
    /// Width 0 never wraps; height 0 grows with the text. A box is as large as it is told, whatever
    /// it holds.
    void setBox(Size box);
    /// Wraps at this width too, but the widget stays as narrow as its text.
    void setMaxWidth(float width);
    /// What would get wider than this is written in smaller letters, for names and numbers.
    void setFitWidth(float width);
    void setAlign(HorizontalAlign horizontal, VerticalAlign vertical = VerticalAlign::Top);
    /// The text's own colour, on top of which the node's tint works.
    void setTextColor(Color color, int opacity = 255);
    Color textColor() const { return mLook.color; }
    void setOutline(float pixels, Color color = {0, 0, 0}, int opacity = 255);
    void setShadow(Point offset, int opacity, float blur = 0);

    Size contentSize() const override;
    void setContentSize(Size size) override { setBox(size); }
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<Text>(); }

private:
    struct Look {
        float fontSize = 20;
        Face face = Face::Text;
        Size box;
        float maxWidth = 0;
        float fitWidth = 0;
        HorizontalAlign horizontal = HorizontalAlign::Left;
        VerticalAlign vertical = VerticalAlign::Top;
        Color color;
        int opacity = 255;
        float outline = 0;
        Color outlineColor{0, 0, 0};
        int outlineOpacity = 255;
        Point shadowOffset;
        int shadowOpacity = 0;
        float shadowBlur = 0;
    };
    TextBlock& block() const;

    std::string mText;
    Look mLook;
    mutable TextBlock mBlock;
    mutable bool mLaidOut = false;
};

}  // namespace engine

#pragma once

#include "engine/text/Label.h"
#include "engine/widget/Widget.h"

namespace engine {

/// The text of a layout. What it is told goes to a `Label` inside it.
class Text : public Widget, public TextNode {
public:
    explicit Text(const std::string& text = "", float size = 20, Face face = Face::Text);

    void setText(const std::string& text) override;
    const std::string& text() const override;
    void setFontSize(float size);
    float fontSize() const;
    void setFace(Face face);
    void setTextColor(Color color);
    Color textColor() const;
    void setAlign(HorizontalAlign horizontal, VerticalAlign vertical = VerticalAlign::Top);
    void setOutline(float pixels, Color color = {0, 0, 0}, int opacity = 255);
    /// A fixed box to wrap in; width 0 makes the widget as large as its text.
    void setBox(Size box);
    Label& label() { return *mLabel; }

    Size contentSize() const override;
    void setContentSize(Size size) override { setBox(size); }

protected:
    std::shared_ptr<Widget> copyAlone() const override;

private:
    Label* mLabel;
};

}  // namespace engine

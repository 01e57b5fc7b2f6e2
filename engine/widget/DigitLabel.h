#pragma once

#include "engine/draw/Texture.h"
#include "engine/widget/Text.h"

namespace engine {

/// Digits cut from a picture whose cells follow in character order, row by row, from `first` on.
/// Characters that the picture does not hold leave their cell empty.
class DigitLabel : public Widget, public TextNode {
public:
    explicit DigitLabel(const std::string& text = "", const std::string& picture = "",
                        Size cell = {}, char first = '0');
    void setText(const std::string& text) override;
    const std::string& text() const override { return mText; }
    std::string shownText() const override { return mText; }
    Size contentSize() const override;
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<DigitLabel>(); }

private:
    std::string mText;
    std::shared_ptr<Texture> mTexture;
    Size mCell;
    char mFirst;
};

}  // namespace engine

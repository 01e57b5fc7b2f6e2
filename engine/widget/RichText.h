#pragma once

#include <vector>

#include "engine/widget/Text.h"

namespace engine {

/// Texts, pictures and nodes joined without gaps from left to right: in one line as wide as its
/// content, wrapped at a width and growing, or in a box of fixed size. What shares a line stands in
/// its middle.
class RichText : public Widget {
public:
    RichText();

    void addText(const std::string& text, Color color = {}, int opacity = 255, float size = 20,
                 Face face = Face::Text);
    void addNode(std::shared_ptr<Node> node);
    std::string shownText() const override;
    /// Width 0 keeps one line; height 0 grows with the content.
    void setBox(Size box);
    /// A black edge round all letters, for texts on pictures.
    void setOutline(float pixels) { mOutline = pixels; }
    void setContentSize(Size size) override { setBox(size); }
    Size contentSize() const override;
    void draw(Renderer& renderer) override;
    void takeLook(const Widget& other) override;
    void takeContents(const Widget&) override {}

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<RichText>(); }

private:
    /// A text, or else a node.
    struct Piece {
        std::u32string characters;
        Color color;
        int opacity = 255;
        float size = 20;
        Face face = Face::Text;
        std::shared_ptr<Node> node = nullptr;
    };
    /// The part of a text piece that stands in one line.
    struct Run {
        TextBlock block;
        Point place;
        Color color;
        int opacity;
    };
    void layOut();

    std::vector<Piece> mPieces;
    Size mBox;
    float mOutline = 0;
    std::vector<Run> mRuns;
    Size mTaken;
};

}  // namespace engine

#pragma once

#include <vector>

#include "engine/text/Label.h"

namespace engine {

/// Texts, pictures and nodes joined without gaps from left to right: in one line as wide as its
/// content, wrapped at a width and growing, or in a box of fixed size.
class RichText : public Node {
public:
    RichText();

    void addText(const std::string& text, Color color = {}, int opacity = 255, float size = 20,
                 Face face = Face::Text);
    void addPicture(const std::string& path, Color color = {}, int opacity = 255);
    void addNode(std::shared_ptr<Node> node);
    void clear();
    /// Width 0 keeps one line; height 0 grows with the content.
    void setBox(Size box);
    Size contentSize() const override;

private:
    struct Piece;
    void layOut() const;

    std::vector<std::shared_ptr<Piece>> mPieces;
    Size mBox;
    mutable bool mLaidOut = false;
};

/// One piece of colour-marked text.
struct MarkedPiece {
    std::string text;
    Color color;
};

/// Cuts `text` at "#". A piece that begins with "0x" and six hexadecimal digits has that colour, any
/// other is white. For fixed texts only: names of players go in after the cutting.
std::vector<MarkedPiece> cutMarkedText(const std::string& text);

}  // namespace engine

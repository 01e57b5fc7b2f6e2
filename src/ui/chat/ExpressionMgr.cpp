/*
 * Turns chat pieces into nodes of a rich text, in their given order. Both ways in share
 * `updateRichText`, which only appends: calling it twice with the same pieces shows them twice.
 */
#include "src/ui/chat/ExpressionMgr.h"

#include "src/base/NodeHelpers.h"

namespace game::ExpressionMgr {

using namespace engine;

std::shared_ptr<RichText> getRichText(const std::vector<ChatPiece>& pieces, Size size,
                                      const Look& look) {
    const auto text = make<RichText>();
    text->setBox(size);
    updateRichText(*text, pieces, look);
    return text;
}

void updateRichText(RichText& text, const std::vector<ChatPiece>& pieces, const Look& look) {
    for (const ChatPiece& piece : pieces) {
        // An image path makes the piece an expression, and its text is then not drawn. `fontSize`
        // and `color` act on words, `imageScale` on pictures.
        if (piece.img.empty()) {
            text.addNode(createText(piece.text, look));
        } else {
            text.addNode(createExpression(piece.img, look.imageScale));
        }
    }
}

std::shared_ptr<Text> createText(const std::string& text, const Look& look) {
    return createLabel(text, look.fontSize, look.color);
}

std::shared_ptr<Picture> createExpression(const std::string& path, float scale) {
    const auto face = createImage(path);
    face->setScale(scale);
    return face;
}

}  // namespace game::ExpressionMgr

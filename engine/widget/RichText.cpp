/*
 * Keeps a list of pieces, texts or nodes, and sets them into lines again after every change of
 * pieces or box. `layOut` splits the texts into runs, one per line they touch, and gives runs and
 * nodes their places. `draw` then paints just the runs, as the nodes are children of this widget.
 */
#include "engine/widget/RichText.h"

#include <algorithm>
#include <cmath>

#include "engine/text/LineBreaks.h"
#include "engine/text/Utf8.h"

namespace engine {

RichText::RichText() = default;

void RichText::addText(const std::string& text, Color color, int opacity, float size, Face face) {
    mPieces.push_back({decodeUtf8(text), color, opacity, size, face});
    layOut();
}

void RichText::addNode(std::shared_ptr<Node> node) {
    Piece piece;
    piece.node = node;
    mPieces.push_back(std::move(piece));
    addChild(std::move(node));
    layOut();
}

std::string RichText::shownText() const {
    std::string all;
    for (const Piece& piece : mPieces) all += encodeUtf8(piece.characters);
    return all;
}

void RichText::setBox(Size box) {
    mBox = box;
    layOut();
}

Size RichText::contentSize() const {
    // A side without a fixed length reports what the last layout took up.
    return {mBox.width > 0 ? mBox.width : mTaken.width,
            mBox.height > 0 ? mBox.height : mTaken.height};
}

// Works in two passes. Lines are filled from the top with heights measured downwards from 0, and
// only when the total height is known are all members moved to coordinates that count from the
// bottom.
void RichText::layOut() {
    // What stands in the line so far: a run of text by its number, or a node.
    struct Member {
        // An index and not a pointer, since `mRuns` may move its elements while it grows.
        std::size_t run;
        Node* node;
        float x;
        Size size;
    };
    std::vector<Member> line;
    std::vector<std::pair<Member, float>> placed;
    mRuns.clear();
    mTaken = {};
    float x = 0;
    const auto endLine = [&](float emptyHeight) {
        float height = emptyHeight;
        for (const Member& member : line) height = std::max(height, member.size.height);
        mTaken.width = std::max(mTaken.width, x);
        mTaken.height += height;
        for (const Member& member : line)
            placed.emplace_back(member,
                                std::round((height - member.size.height) / 2) - mTaken.height);
        line.clear();
        x = 0;
    };

    for (const Piece& piece : mPieces) {
        if (piece.node) {
            const Size own = piece.node->contentSize();
            const Size size{own.width * std::abs(piece.node->scaleX()),
                            own.height * std::abs(piece.node->scaleY())};
            // A node wider than the box still gets a line, as an empty line is never ended for it.
            if (mBox.width > 0 && x + size.width > mBox.width && !line.empty()) endLine(0);
            line.push_back({0, piece.node.get(), x, size});
            x += size.width;
            continue;
        }
        const std::u32string_view text = piece.characters;
        for (std::size_t at = 0; at < text.size();) {
            // 0 stands for no limit, so a full line must offer a little more than 0 or it would
            // count as endless.
            const float room = mBox.width > 0 ? std::max(0.1f, mBox.width - x) : 0;
            const std::size_t end =
                findLineEnd(text, at, piece.face, piece.size, room, line.empty());
            // Nothing may fit behind what already stands in the line. Then `end` equals `at`, the
            // line ends, and the text goes on in an empty one.
            if (end > at) {
                Run run{{}, {}, piece.color, piece.opacity};
                run.block.layOut(text.substr(at, end - at), piece.face, piece.size);
                line.push_back({mRuns.size(), nullptr, x, run.block.size()});
                x += run.block.size().width;
                mRuns.push_back(std::move(run));
            }
            // The line height of the text keeps a blank line from collapsing to nothing. A piece
            // that runs out leaves its line open for the next piece.
            if (end < text.size()) endLine(lineHeight(piece.size));
            at = end < text.size() ? skipBreak(text, end) : end;
        }
    }
    if (!line.empty()) endLine(0);

    const float top = contentSize().height;
    for (const auto& [member, y] : placed) {
        const Point corner{member.x, top + y};
        if (member.node == nullptr) {
            mRuns[member.run].place = corner;
            continue;
        }
        const Point anchor = member.node->anchor();
        member.node->setPosition(
            corner + Point{anchor.x * member.size.width, anchor.y * member.size.height});
    }
}

void RichText::draw(Renderer& renderer) {
    const GlyphEdge edge = mOutline > 0 ? GlyphEdge{mOutline, 0, true} : GlyphEdge{};
    for (Run& run : mRuns)
        run.block.draw(renderer, run.place, run.color, run.opacity / 255.0f, edge);
}

void RichText::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& text = static_cast<const RichText&>(other);
    mBox = text.mBox;
    mOutline = text.mOutline;
    // `takeContents` copies nothing, so the child widgets are cloned here in their order among the
    // texts. Nodes that are not widgets are left out.
    for (const Piece& piece : text.mPieces) {
        if (!piece.node) {
            mPieces.push_back(piece);
        } else if (const auto* widget = dynamic_cast<const Widget*>(piece.node.get())) {
            addNode(widget->clone());
        }
    }
    layOut();
}

}  // namespace engine

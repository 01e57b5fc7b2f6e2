#pragma once

#include <string>

#include "engine/data/Value.h"
#include "engine/widget/Widget.h"

namespace game {

// What a notice of the back office is made of. Its texts are shown as they stand, never as markup.

/// Of "#FF8000"; white for whatever is no such colour.
engine::Color getColor(std::string_view text);

/// A text that breaks its lines only where it says so.
class ActivenoticeItem : public engine::Widget {
public:
    ActivenoticeItem(const std::string& text, std::string_view colour, float size);
};

/// Below a dividing line: what has to be done on the left, and what it brings on the right, in
/// rows of four icons and lines of text. They are stacked from the bottom, texts first.
class ActiveAwardItemT : public engine::Widget {
public:
    /// {awardLimit, awardStr: [{awardType, itemId, itemCount, awardText, textColor} ...]}
    explicit ActiveAwardItemT(const engine::Value& block);

private:
    void addAt(engine::Point lowerLeft, std::shared_ptr<engine::Node> part);
};

}  // namespace game

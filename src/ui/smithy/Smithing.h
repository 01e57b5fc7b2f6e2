#pragma once

#include <vector>

#include "src/ui/common/lines/Lines.h"

namespace game {

// What all smiths' screens look and sound like.

/// The hammer and its sparks. "action1" is a blow that takes, at its event "lighting"; "action2"
/// one that cracks, at "glass"; "action3" the gleam of what has turned out well; "action4" quick
/// blows.
constexpr const char* HammerFigure = "26000016";

/// The piece leaps and rings out, or shudders with a dull sound.
void showOutcome(engine::Node& piece, bool isGood);

/// In the place of all that `holder` holds: what is so now and, behind an arrow, what it would
/// become. Without `next` there is no arrow.
void showChange(engine::Node& holder, const std::vector<TipLine>& now,
                const std::vector<TipLine>& next = {}, float size = 22);

/// The label takes the item's name, in the colour of its quality.
void showItemName(const engine::Node* root, std::string_view label, int itemId);

/// Empties `holder` and draws that piece of equipment into it.
void showPiece(engine::Widget& holder, int itemId, int strengthen = 0, int step = 0);

}  // namespace game

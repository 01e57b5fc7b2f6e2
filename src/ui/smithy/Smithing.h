#pragma once

#include <optional>
#include <string>
#include <vector>

#include "src/rules/items/ItemRecord.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

// What all smiths' screens look and sound like.

/// The hammer and its sparks. "action1" is a blow that takes, at its event "lighting"; "action2"
/// one that cracks, at "glass"; "action3" the gleam of what has turned out well; "action4" quick
/// blows, the first at "lighting".
constexpr const char* HammerFigure = "26000016";

/// The hammer on the piece.
constexpr int BlowSound = 26030007;

/// The piece leaps and rings out, or shudders with a dull sound.
void showOutcome(engine::Node& piece, bool isGood);

/// In the place of all that `holder` holds: what is so now and, behind an arrow, what it would
/// become. What stays the same has no arrow.
void showChange(engine::Node& holder, const std::vector<TipLine>& now,
                const std::vector<TipLine>& next = {}, float size = 22);

/// The same for several lines, one below the other from the top of `area`.
struct Change {
    std::vector<TipLine> now;
    std::vector<TipLine> next{};
    float size = 22;
};
void showChanges(engine::Node& area, const std::vector<Change>& lines);

/// The caption in gold and its value; nothing without a caption.
std::vector<TipLine> captioned(const std::string& caption, const std::string& value,
                               engine::Color color = colors::White);
/// "+7" and "3阶".
std::string levelText(int strengthened);
std::string stepText(int step);
/// Also when it is beyond what its kind can have, since designers may lower that.
bool isStrengthenedFully(const ItemRecord& piece);

/// Of items that serve alike: how many the bag holds together, and the first of which it holds any.
int countInBag(const std::vector<int>& itemIds);
std::optional<int> firstInBag(const std::vector<int>& itemIds);
/// "剩[3]", in red when none is left.
void showLeft(engine::Text& label, int count);

/// A white notice of what went well or why nothing is done.
void tellAtLength(const std::string& notice);
/// How long the notice of finished work stays.
constexpr double DoneTip = 2;

/// Empties `holder` and draws that piece of equipment into it.
void showPiece(engine::Widget& holder, int itemId, int strengthen = 0, int step = 0);

}  // namespace game

#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "src/base/NodeHelpers.h"
#include "src/base/Tips.h"
#include "src/rules/items/Currency.h"
#include "src/tables/Tables.h"

namespace game {

// Filling the parts of a layout or of a row. One that lacks the part is an error.

/// Keeps its colour unless told one.
engine::Text* setText(const engine::Node* root, std::string_view name, const std::string& text,
                      std::optional<engine::Color> color = {});
engine::Text* setText(const engine::Node* root, std::string_view name, std::int64_t number,
                      std::optional<engine::Color> color = {});
/// An empty path keeps the layout's picture.
engine::Picture* setPicture(const engine::Node* root, std::string_view name,
                            const std::string& path);

// Placing

engine::Node* addCentred(engine::Node& holder, std::shared_ptr<engine::Node> node, int z = 0);
/// Moves `node` so that it begins where its sibling `before` ends.
void placeAfter(engine::Node& node, const engine::Node& before, float gap = 0);
/// Empties `holder` and lays these into it from its left edge, in the middle of its height.
void fillRow(engine::Node& holder, const std::vector<std::shared_ptr<engine::Widget>>& parts,
             float gap = 10);

// Lines of several colours

std::shared_ptr<engine::RichText> makeLine(const std::vector<TipLine>& runs, float size = 20);
/// In the place of all that `holder` holds, from its left edge.
void showLine(engine::Node& holder, const std::vector<TipLine>& runs, float size = 20);

/// "3/5": what is held in green when it suffices and in red when not, the rest in white.
std::vector<TipLine> heldOfNeeded(std::int64_t held, std::int64_t needed);
/// The same in one label, which takes the colour as a whole.
void showHeldOfNeeded(engine::Text& label, std::int64_t held, std::int64_t needed);

/// An attribute as it is and as the next level has it; texts end in "%" where that applies.
struct AttributeStep {
    std::string name;
    std::string value;
    /// None at the top, and where the next level does not name it or changes nothing.
    std::optional<std::string> next;

    /// The name in gold, the value in white, the next one in green.
    std::vector<TipLine> runs() const;
};
/// One for each attribute that either names, in the order in which they first do. What a list names
/// twice is added up; an attribute that no table knows is left out, unless there is a name
/// for the `unknown`.
std::vector<AttributeStep> attributeSteps(const std::vector<AttributeValue>& now,
                                          const std::vector<AttributeValue>& next = {},
                                          const std::string& unknown = "");

/// Fills a `price` of the layout pieces, by the name of its amount: the sign before it, and the
/// amount in red when the role has less.
void showPrice(const engine::Node* root, std::string_view name, Currency currency,
               std::int64_t amount);

/// Puts the red mark that asks for attention on a button's upper right corner, or takes it off.
void setBadge(engine::Widget& button, bool isOn, const std::string& name = "badge");

/// The place in a ranking: `medal` shows for the first three, `number` for all others.
void showRank(engine::Picture& medal, engine::Text& number, int place);

}  // namespace game

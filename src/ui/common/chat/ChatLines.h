#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/widget/Widget.h"
#include "src/state/social/ChatMessage.h"

namespace game {

// A line of chat as widgets: the channel, who speaks, and the words with their expressions. What
// players wrote is drawn as it stands, never read as markup.

using ChatRows = std::vector<std::shared_ptr<engine::Widget>>;

/// All in one row that is as wide as it needs and held by its middle.
std::shared_ptr<engine::Widget> getMarqueeWidget(const ChatMessage& line);

/// In small letters for a narrow strip: one row, or two.
ChatRows getMsgWidgets(const ChatMessage& line);

/// The rows of the chat screen, as many as it takes. `nameTapped` hears of a tap on the name of
/// another player, with the label that shows it. A line of the player's own is paler until it has
/// been said; below one that was not delivered stands an offer to write it again.
ChatRows packChatMsg(const ChatMessage& line, std::function<void(engine::Widget& name)> nameTapped,
                     std::function<void()> writeAgain = {});

struct WrappedText {
    std::string message;
    /// What did not fit, behind two blanks; else empty.
    std::string lastStr;
};
/// Cuts `text` where it would make a row wider than `width`, of which `used` is taken. Characters
/// and marks stay whole.
WrappedText addNewLine(float used, const std::string& text, float width, float fontSize);

}  // namespace game

#pragma once

#include <optional>
#include <string>

namespace game {

/// The line that the player has typed and picked and not yet sent. It is only ever cut between
/// whole characters and whole marks.
class ChatDraft {
public:
    const std::string& text() const { return mText; }
    /// All of it, or its end when it is too long for the box.
    std::string tail() const;
    /// Why it cannot be sent, in the player's words.
    std::optional<std::string> fault() const;

    /// What stands in the box, as far as a line may go.
    void take(const std::string& typed);
    /// Appends the mark of the expression with these two digits; false when there are enough.
    bool pick(const std::string& digits);
    void deleteLast();

private:
    std::string mText;
    int mPicked = 0;
};

}  // namespace game

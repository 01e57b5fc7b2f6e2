#pragma once

#include <string_view>

#include "engine/data/Value.h"

namespace game {

/// Whether the server did what was asked. If not, the player is told why, where the code has a
/// text. Nearly every handler of an answer begins with it.
bool isCallbackSuccess(const engine::Value& message);
/// Tells the player why the server has not done it; nothing when it has. For those who go on either
/// way.
void tellRefusal(const engine::Value& message);

/// Whether no answer has come, which the player has been told. A text of one's own for a refusal
/// would be untrue: the server may have done it.
bool isUnanswered(const engine::Value& message);

/// Tells the player what the code means, when it has a text.
void printErrorCode(int code);
/// The same in white, good or bad, as the forge and the hero book do.
void tellResult(const engine::Value& message);

/// Gives `isTooEarly`, and then the player is told that the step before is not over.
bool tellToWaitIf(bool isTooEarly);

/// Whether a push carries good news. If not, the player reads why, and the debug output says
/// `complaint` and the code.
bool isPushGood(const engine::Value& message, std::string_view complaint);

}  // namespace game

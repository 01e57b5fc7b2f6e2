/*
 * Reads the result code in the field "r" of a server message, looks up its text in msgno and shows
 * it as a tip if there is one. The functions differ in which codes they speak of, in colour and
 * duration, and in whether they also return a verdict or write to the debug output.
 */
#include "src/net/results.h"

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/msgno.h"

using engine::the;
using engine::Value;

namespace game {

bool isCallbackSuccess(const Value& message) {
    tellRefusal(message);
    return msgno::isSuccess(whole(message["r"]));
}

void tellRefusal(const Value& message) {
    const int code = whole(message["r"]);
    // Success codes have texts too; without this choice a success would appear in red.
    const std::string text = msgno::isSuccess(code) ? "" : msgno::get_content(code);
    if (!text.empty()) the<Tips>().showRoleTips({{text, colors::Red}});
}

bool isUnanswered(const Value& message) {
    return whole(message["r"]) == msgno::NO_ANSWER;
}

void printErrorCode(int code) {
    const std::string text = msgno::get_content(code);
    engine::log::debug("printErrorCode: " + std::to_string(code) + ", " +
                       (text.empty() ? "nil" : text));
    if (!text.empty()) the<Tips>().showRoleTips({{text, colors::Red}}, LongTip);
}

void tellResult(const Value& message) {
    constexpr double Seconds = 2;
    const std::string text = msgno::get_content(whole(message["r"]));
    if (!text.empty()) the<Tips>().showRoleTips({{text}}, Seconds);
}

bool tellToWaitIf(bool isTooEarly) {
    if (isTooEarly) the<Tips>().showRoleTips({{"上一步还没完成，请稍候"}});
    return isTooEarly;
}

bool isPushGood(const Value& message, std::string_view complaint) {
    // A refusal has already been shown to the player by this call, so only the log is left to
    // write.
    if (isCallbackSuccess(message)) return true;
    engine::log::debug(std::string(complaint) + " " + message["r"].text());
    return false;
}

}  // namespace game

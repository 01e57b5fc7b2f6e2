/*
 * Looks up the text for the code in an answer's `r` and shows it for two seconds, or nothing if it
 * is empty.
 */
#include "src/state/growth/ResultNotice.h"

#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/msgno.h"

namespace game {

void tellResult(const engine::Value& message) {
    constexpr double Seconds = 2;
    const std::string text = msgno::get_content(whole(message["r"]));
    if (!text.empty()) engine::the<Tips>().showRoleTips({{text}}, Seconds);
}

}  // namespace game

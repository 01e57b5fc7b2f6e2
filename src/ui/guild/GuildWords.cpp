/*
 * Shows the guild screens' notices, checks the code of a server's answer and trims names that
 * players wrote.
 */
#include "src/ui/guild/GuildWords.h"

#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/net/results.h"
#include "src/rules/growth/GuildRules.h"
#include "src/state/social/ChatText.h"
#include "src/ui/common/Notices.h"

namespace game {

void showGuildTip(const std::string& text) {
    showRedNotice(text, 2);
}

bool isAnsweredWith(const engine::Value& answer, int code, const std::string& failure) {
    const int result = whole(answer["r"]);
    if (result == code) return true;
    // No answer means no refusal either, so `failure` is not shown.
    if (isUnanswered(answer)) return false;
    showGuildTip(failure);
    // The reason follows as a second notice, for negative codes with a text.
    if (const std::string why = msgno::get_content(result); result < 0 && !why.empty()) {
        showGuildTip(why);
    }
    return false;
}

std::string nameIn(const engine::Value& name) {
    return tamed(name.text(), LongestGuildName);
}

}  // namespace game

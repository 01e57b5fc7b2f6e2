#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/social/Mail.h"

// Nobody sits at the practice server's help desk. A report is answered a little later with the
// letter for its kind, also when the role has left meanwhile.

namespace practice {

namespace {

void takeReport(Role& role, const Request& request) {
    constexpr int ProblemTypes = 4;
    constexpr int SecondsToAnswer = 10;
    const auto type = game::wholeIn(request.payload["type"], 1, ProblemTypes);
    if (!type || request.payload["text"].text().empty()) {
        return request.reply(msgno::FAILED);
    }
    const game::Time due = role.now() + SecondsToAnswer;
    role.keep("reports", role.kept("reports").set(*type, due));
    request.reply(msgno::SUCCESS);
}

void answerReports(Role& role) {
    constexpr int LetterOfFirstType = 21;
    const Value waiting = role.kept("reports");
    for (const auto& [type, due] : waiting.entries()) {
        if (due.whole() > role.now()) continue;
        role.keep("reports", role.kept("reports").set(type, {}));
        sendMail(role, LetterOfFirstType + whole(type) - 1, {});
    }
}

}  // namespace

void addHelpDesk(Features& features) {
    features.inGame(protocolno::GM_SERVICE, takeReport);
    features.everySecond(answerReports);
}

}  // namespace practice

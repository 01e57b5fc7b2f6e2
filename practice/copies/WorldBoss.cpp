#include <algorithm>

#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/base/TimeHelpers.h"

namespace practice {

namespace {

enum Status { NotYet = -1, Over = 0, UnderWay = 1, AboutToBegin = 2 };

constexpr std::int64_t Notice = 600;

/// When a boss comes today and how long that is from now, by the clock at UTC+8.
Value statusOf(const game::WorldbossRow& boss, std::int64_t secondOfDay) {
    const auto secondsUntil = [secondOfDay](const game::ClockTime& time) {
        return time.hour * 3600 + time.minute * 60 - secondOfDay;
    };
    const std::int64_t wait = secondsUntil(boss.optime);
    const int status = wait > Notice                   ? NotYet
                       : wait > 0                      ? AboutToBegin
                       : secondsUntil(boss.edtime) > 0 ? UnderWay
                                                       : Over;
    return Value::table({{"status", status}, {"diff_time", std::max<std::int64_t>(wait, 0)}});
}

void tellBosses(Session& session, const Request& request) {
    const std::int64_t secondOfDay = session.server().calendar().secondOfDay();
    Value bosses = Value::table();
    for (const game::WorldbossRow* boss : session.server().tables().TB_worldboss.inOrder()) {
        bosses.set(boss->id, statusOf(*boss, secondOfDay));
    }
    session.reply(request, msgno::SUCCESS, bosses);
}

}  // namespace

void addWorldBosses(Features& features) {
    features.inGame(protocolno::CHECK_WORLDBOSSS_INFO, tellBosses);
}

}  // namespace practice

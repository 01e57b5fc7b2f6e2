/*
 * Answers a client's heartbeat with SUCCESS, for which no role is needed.
 */
#include "practice/server/Features.h"

namespace practice {

void addHeartbeat(Features& features) {
    features.on(protocolno::COMMON_DO_HEART,
                [](Session&, const Request& request) { request.reply(msgno::SUCCESS); });
}

}  // namespace practice

#include "practice/server/Features.h"

namespace practice {

void addHeartbeat(Features& features) {
    features.on(protocolno::COMMON_DO_HEART, [](Session& session, const Request& request) {
        session.reply(request, msgno::SUCCESS);
    });
}

}  // namespace practice

#pragma once

#include "practice/server/Server.h"

namespace game {

/// Tells a role what it is and has only so many seconds after the scene that it stands in:
///
///     server->setCourier(lateNews(3));
inline practice::Server::Courier lateNews(double seconds) {
    return [seconds](const engine::Value& message) -> std::vector<practice::Server::Delivery> {
        const bool isOfScene = protocolno::nameOf(whole(message["m"])).starts_with("COMMON_");
        return {{message, message["g"].isNothing() && !isOfScene ? seconds : 0}};
    };
}

}  // namespace game

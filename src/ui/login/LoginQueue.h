#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Hears the server's words on the queue, whether a queue screen is open or not.
class LoginQueue : public engine::Owner {
public:
    void registerMsg();
    void listSeatCallback(const engine::Value& message);
    void admitCallback(const engine::Value& message);
};

}  // namespace game

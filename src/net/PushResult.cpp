/*
 * Lets a success pass and, for any other result, writes the complaint with its code.
 */
#include "src/net/PushResult.h"

#include "engine/base/Log.h"
#include "src/net/results.h"

namespace game {

bool isPushGood(const engine::Value& message, std::string_view complaint) {
    if (isCallbackSuccess(message)) return true;
    engine::log::debug(std::string(complaint) + " " + message["r"].text());
    return false;
}

}  // namespace game

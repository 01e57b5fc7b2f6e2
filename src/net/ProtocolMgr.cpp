/*
 * Runs the stored registration functions in the order they were added.
 */
#include "src/net/ProtocolMgr.h"

#include "engine/base/Log.h"

namespace game {

void ProtocolMgr::init() {
    engine::log::debug("ProtocolMgr:init");
    for (const auto& registerMsg : mModules) registerMsg();
}

}  // namespace game

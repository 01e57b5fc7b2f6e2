#pragma once

#include "engine/base/Services.h"

namespace game {

/// One of those above who answer questions and take orders from below, such as the heads-up display
/// or the cut-scenes. A program without that one does well too. What has happened is told with an
/// event instead, see `NotifyMgr`.
///
///     if (auto* hud = follower<MenuHud>()) hud->openIcon(key);
template <class Follower>
Follower* follower() {
    return engine::Services::has<Follower>() ? &engine::the<Follower>() : nullptr;
}

}  // namespace game

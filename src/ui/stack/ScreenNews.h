#pragma once

#include "engine/base/Callback.h"

namespace game {

struct NotifyEvent;

/// Opens the screens that the server's word calls for. The caches tell what has come, and here
/// stands which screen shows it; one that is open follows the news itself.
class ScreenNews : public engine::Owner {
public:
    /// From now on.
    void init();

private:
    void openAnew(const NotifyEvent& news);
    void openOnce(const NotifyEvent& news);
    void openHere(const NotifyEvent& news);
    void onFloorPassed(const NotifyEvent& result);
    void onFloorTimeOver(const NotifyEvent& result);
};

}  // namespace game

#pragma once

#include <memory>

namespace engine {

/// Something that moves by itself while it is in the running scene, hidden or paused or not:
/// figures and particles. It begins in `onEnter` and ends in `onExit`; the Director calls `advance`
/// once a step between the actions and the updates of nodes.
class Animated {
public:
    Animated() = default;
    Animated(const Animated&) = delete;
    Animated& operator=(const Animated&) = delete;
    virtual ~Animated() { endAnimation(); }

protected:
    /// Goes on by `seconds`, time scale included. May call game code that removes this object.
    virtual void advance(double seconds) = 0;
    void beginAnimation();
    void endAnimation();

private:
    friend class Director;
    struct Entry;
    std::shared_ptr<Entry> mEntry;
};

}  // namespace engine

/*
 * Counts the tickets that are out, so that `finish` can sleep until the last copy of each has
 * gone.
 */
#include "engine/base/Background.h"

#include <condition_variable>
#include <mutex>

namespace engine {

struct Background::Count {
    std::mutex guard;
    std::condition_variable fallen;
    int tickets = 0;
};

Background::Background() : mCount(std::make_shared<Count>()) {}

Background::Ticket Background::begin() {
    const std::lock_guard lock(mCount->guard);
    ++mCount->tickets;
    // The deleter runs for a null pointer too, and holds the count itself, so a ticket may end
    // after its `Background`.
    return {nullptr, [count = mCount](void*) {
                const std::lock_guard lock(count->guard);
                --count->tickets;
                count->fallen.notify_all();
            }};
}

// A thread that holds a ticket itself would wait here forever.
void Background::finish() {
    std::unique_lock lock(mCount->guard);
    mCount->fallen.wait(lock, [this] { return mCount->tickets == 0; });
}

}  // namespace engine

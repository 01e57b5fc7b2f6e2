/*
 * Adds up time for repeating calls and makes those that are due. A call goes in through schedule,
 * and step runs it inside the error trap once its interval is over. unschedule only marks an entry
 * as ended, so a callback may end itself or others amid the walk. Ids rise with every entry, and
 * find relies on that order.
 */
#include "engine/scene/Scheduler.h"

#include <algorithm>
#include <utility>

#include "engine/base/Errors.h"

namespace engine {
namespace {

// Sums of steps miss whole seconds by their rounding.
constexpr double TimerTolerance = 1e-5;

}  // namespace

Scheduler::Id Scheduler::schedule(std::function<void(double)> callback, double interval) {
    auto entry = std::make_shared<Entry>();
    entry->id = ++mLastId;
    entry->callback = std::move(callback);
    entry->interval = std::max(interval, 0.0);
    mEntries.add(std::move(entry));
    return mLastId;
}

Scheduler::Id Scheduler::once(std::function<void()> callback, double delay) {
    const Id id = mLastId + 1;
    return schedule(
        [this, id, callback = std::move(callback)](double) {
            // Ended first, so that an error in the callback can't make it run again.
            unschedule(id);
            callback();
        },
        delay);
}

Scheduler::Entry* Scheduler::find(Id id) const {
    const auto& all = mEntries.all();
    const auto found =
        std::lower_bound(all.begin(), all.end(), id,
                         [](const auto& entry, Id wanted) { return entry->id < wanted; });
    return found != all.end() && (*found)->id == id ? found->get() : nullptr;
}

std::size_t Scheduler::count() const {
    return std::ranges::count_if(mEntries.all(), [](const auto& entry) { return !entry->ended; });
}

void Scheduler::unschedule(Id id) {
    if (Entry* entry = find(id)) entry->ended = true;
}

void Scheduler::step(double seconds) {
    mEntries.walk([seconds](Entry& entry) {
        entry.sinceCall += seconds;
        entry.waited += seconds;
        if (entry.waited < entry.interval - TimerTolerance) return;
        // What is left over counts for the next call; intervals shorter than a step keep nothing.
        entry.waited -= entry.interval;
        // With an interval of 1 and steps of 0.4 the third step calls at 1.2 and keeps 0.2; with
        // an interval of 0.1 the 0.3 left over are dropped.
        if (entry.waited >= entry.interval) entry.waited = 0;
        const double since = std::exchange(entry.sinceCall, 0);
        the<ErrorTrap>().run("timer", [&] { entry.callback(since); });
    });
}

void Timer::start(std::function<void(double)> callback, double interval) {
    stop();
    mId = the<Scheduler>().schedule(std::move(callback), interval);
}

void Timer::stop() {
    // A Timer may go after the Scheduler has gone.
    if (mId != 0 && Services::has<Scheduler>()) the<Scheduler>().unschedule(mId);
    mId = 0;
}

}  // namespace engine
